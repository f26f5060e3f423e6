/*
 * Checks the path from a letter key to the dots a finger follows: a language code chooses a
 * writing system, the system gives strokes, and each stroke becomes a line whose dots hang as
 * sprites on the letter. Most checks reduce a letter to its dots per line, since that list
 * identifies a shape without comparing points. The managers are singletons, so what one test sets
 * stays for the next; tests that select a letter of their own deselect it before it goes. The last
 * test covers the previous and next letter within a loaded category.
 */
#include "app/GameManager.h"
#include "app/LocalizationManager.h"
#include "engine/files/Files.h"
#include "letters/LetterShapes.h"
#include "letters/burmese/LettersPointsBurmese.h"
#include "letters/english/LettersPointsEnglish.h"
#include "letters/italian/LettersPointsItalian.h"
#include "tests/support/Stage.h"
#include "tracing/LettersManagerSingleton.h"

#include <gtest/gtest.h>

using engine::Ref;
using engine::Sprite;
using Lines = LettersManagerSingleton::Lines;

namespace {

// Keeps the order of the lines, so a single comparison covers the number of strokes, their order
// and their lengths.
std::vector<std::size_t> dotCounts(const Lines& lines) {
	std::vector<std::size_t> counts;
	for (const auto& line : lines)
		counts.push_back(line->traceDots.size());
	return counts;
}

/// What the shapes of a language make of a letter key.
std::vector<std::size_t> dotCountsIn(const std::string& languageCode, const std::string& letterKey) {
	// The manager gets this letter as a bare pointer, so the reference has to live until the
	// selection is cleared below.
	const auto letter = engine::makeRef<LetterModal>();
	letter->alias = letterKey;
	GameManager::getInstance()->setSelectedLetterModal(letter.get());
	GameManager::getInstance()->saveCurrentlyLearningLangaugeCode(languageCode);
	auto* manager = LettersManagerSingleton::getInstance();
	// The lookup is a setting of a singleton and another test may have put its own there, so it is
	// set anew before each query.
	manager->setLetterShapes(letters::linesInLanguage);
	const Ref<Sprite> sprite = Sprite::create();
	const auto counts = dotCounts(manager->getAllLinesArrayForCurrentSelectedLetter(sprite.get()));
	// The letter goes with this function, so the selection must not point to it any longer.
	GameManager::getInstance()->setSelectedLetterModal(nullptr);
	return counts;
}

const std::vector<std::size_t> kCapitalA = {104, 104, 46};
const std::vector<std::size_t> kNumeral1 = {131};

} // namespace

TEST(LetterManager, AttachesSmallHiddenDotsToTheLetter) {
	Stage stage;
	const Ref<Sprite> sprite = Sprite::create();
	const Lines lines =
		LettersPointsEnglish::getInstance()->getTracingLinesArrayForLetter("c_i", sprite.get());
	ASSERT_EQ(dotCounts(lines), (std::vector<std::size_t>{44, 50, 1}));
	// 95 children are one for each dot (44 + 50 + 1); the other 20 come in shares of 9, 10 and 1
	// for the three lines.
	EXPECT_EQ(sprite->children().size(), 44u + 50u + 1u + 9u + 10u + 1u);
	for (const auto& dot : sprite->children()) {
		EXPECT_FALSE(dot->isVisible());
		EXPECT_EQ(dot->scaleX(), 0.1f);
	}
	for (std::size_t i = 0; i < lines.size(); ++i) {
		EXPECT_EQ(lines[i]->getThisLineSequenceIndex(), static_cast<int>(i));
		// Only the third line, at index 2, consists of one dot, and the flag has to say so for
		// that line alone.
		EXPECT_EQ(lines[i]->singleDotLine, i == 2);
		// The returned list is the sole owner: a higher count would mean that something else still
		// holds the line.
		EXPECT_EQ(lines[i]->referenceCount(), 1);
	}
	// The second line has 50 dots counted from 0, so its last one carries index 49.
	const auto& last = lines[1]->traceDots.back();
	EXPECT_EQ(last->index, 49);
	EXPECT_EQ(last->point, engine::Vec2(126.84f, 119.14f));
	EXPECT_EQ(last->dotSprite->position(), last->point);
}

TEST(LetterManager, BuildersDrawTheLetterOfTheirName) {
	Stage stage;
	const Ref<Sprite> sprite = Sprite::create();
	auto* english = LettersPointsEnglish::getInstance();
	EXPECT_EQ(dotCounts(english->getAllPointsArrayForEnglishLetter_A(sprite.get())), kCapitalA);
	EXPECT_EQ(dotCounts(english->getAllPointsArrayForNumber_1(sprite.get())), kNumeral1);
	EXPECT_EQ(dotCounts(english->getAllPointsArrayForEnglishLetterCursive_a(sprite.get())),
	          (std::vector<std::size_t>{57, 51, 38, 49}));
	EXPECT_EQ(
		dotCounts(LettersPointsBurmese::getInstance()->getAllPointsArrayForLetterBurmese_my_အ(sprite.get())),
		(std::vector<std::size_t>{286, 184, 79}));
}

TEST(LetterManager, AsksTheClassOfTheLanguage) {
	Stage stage;
	// The key means what the language's class makes of it: in Burmese, "A" gives the 131 dots of
	// the numeral 1, not the 104, 104 and 46 of the Latin capital.
	EXPECT_EQ(dotCountsIn("my", "A"), kNumeral1);
	// Codes are compared with their case, so "MY" does not reach Burmese but falls back to Tamil,
	// as the unknown "xx" does.
	for (const char* code : {"", "MY", "xx"}) {
		EXPECT_EQ(dotCountsIn(code, "1"), dotCountsIn("ta", "1")) << code;
		EXPECT_EQ(&letters::writingSystemOf(code), &letters::tamil) << code;
	}
}

TEST(LetterManager, EachLanguageReachesItsOwnShapes) {
	Stage stage;
	const struct {
		const char* code;
		const letters::WritingSystem& shapes;
	} languages[] = {
		{"am", letters::amharic},   {"ar", letters::arabic},       {"baybayin", letters::baybayin},
		{"bn", letters::bangla},    {"bo", letters::tibetan},      {"da", letters::danish},
		{"de", letters::german},    {"drawing", letters::drawing}, {"el", letters::greek},
		{"es", letters::spanish},   {"fi", letters::finnish},      {"fr", letters::french},
		{"gu", letters::gujarati},  {"he", letters::hebrew},       {"hi", letters::hindi},
		{"hu", letters::hungarian}, {"ja", letters::japanese},     {"kn", letters::kannada},
		{"ko", letters::korean},    {"ml", letters::malayalam},    {"my", letters::burmese},
		{"no", letters::norwegian}, {"pa", letters::punjabi},      {"pl", letters::polish},
		{"ro", letters::romanian},  {"ru", letters::russian},      {"si", letters::sinhala},
		{"sk", letters::slovak},    {"sv", letters::swedish},      {"ta", letters::tamil},
		{"te", letters::telugu},    {"th", letters::thai},         {"vi", letters::vietnamese},
		{"en", letters::english},   {"pt", letters::english},      {"it", letters::english},
		{"id", letters::english},   {"ms", letters::english},      {"ca", letters::english},
	};
	// Expanding the list of systems with this macro collects the codes of every record, so a
	// language added there without a line above makes the sizes differ.
	std::vector<std::string_view> codes;
#define WRITING_SYSTEM(record, letterClass, ...) codes.insert(codes.end(), {__VA_ARGS__});
#include "letters/systems.inc"
#undef WRITING_SYSTEM
	EXPECT_EQ(codes.size(), std::size(languages)) << "each language needs its line in this test";
	for (const auto& [code, shapes] : languages) {
		EXPECT_EQ(&letters::writingSystemOf(code), &shapes) << code << "'s letter images have other strokes";
		// Letters lent by English have the same strokes wherever they are used and could not tell
		// two languages apart. The first letter from elsewhere is taken instead, so each system
		// needs at least one.
		const auto letter = std::ranges::find_if(
			shapes.letters, [](const letters::Letter& each) { return each.lender != &letters::english; });
		std::vector<std::size_t> expected;
		for (const auto& stroke : letters::pointsOf(*letter).tracePoints)
			expected.push_back(stroke.size());
		EXPECT_EQ(dotCountsIn(code, std::string(letter->key)), expected) << code;
	}
}

TEST(LetterManager, ItalianShapesAreNone) {
	// No line is built, so there is nothing to attach and no sprite is needed.
	EXPECT_TRUE(LettersPointsItalian::getInstance()->getTracingLinesArrayForLetter("A", nullptr).empty());
}

TEST(LetterManager, MakesNothingOfALetterWithoutStrokes) {
	Stage stage;
	const Ref<Sprite> sprite = Sprite::create();
	EXPECT_TRUE(LettersManagerSingleton::getInstance()
	                ->generateAllLinePathForPointArray({}, {}, sprite.get())
	                .empty());
	EXPECT_TRUE(sprite->children().empty());
}

TEST(LetterManager, NeighboursEndWithTheCategory) {
	Stage stage;
	engine::Files::get().setSearchFolders({"Localizations"});
	auto* manager = LettersManagerSingleton::getInstance();
	auto* languages = LocalizationManager::getInstance();
	languages->setCurrentLanguageSelectedCategory("vowels");
	languages->loadLettersModalForCurrentlySelectedCategory();
	const auto category = languages->getLettersModalForCurrentlySelectedCategory();
	// The checks below read the second letter and the last but one, which needs two letters at
	// least.
	ASSERT_GE(category.size(), 2u);
	// Taken before the neighbours are asked for and compared afterwards, to show that asking
	// leaves no reference behind.
	const int references = category.front()->referenceCount();

	GameManager::getInstance()->setSelectedLetterModal(category.front().get());
	// At either end the letter is its own neighbour: the list neither wraps around nor runs out.
	EXPECT_EQ(manager->getLetterTracingPagePreviousLetter(), category.front()->letter);
	EXPECT_EQ(manager->getLetterTracingPageNextLetter(), category[1]->letter);
	GameManager::getInstance()->setSelectedLetterModal(category.back().get());
	EXPECT_EQ(manager->getLetterTracingPagePreviousLetter(), category[category.size() - 2]->letter);
	EXPECT_EQ(manager->getLetterTracingPageNextLetter(), category.back()->letter);
	EXPECT_EQ(category.front()->referenceCount(), references);

	// This letter is in no place of the category, so it must not be given the neighbours of some
	// other letter.
	const auto stranger = engine::makeRef<LetterModal>();
	stranger->letter = "no such letter";
	GameManager::getInstance()->setSelectedLetterModal(stranger.get());
	EXPECT_EQ(manager->getLetterTracingPagePreviousLetter(), "");
	EXPECT_EQ(manager->getLetterTracingPageNextLetter(), "");
	GameManager::getInstance()->setSelectedLetterModal(nullptr);
}
