// Whole letters, from the fly-in to the next one, traced by a finger that the system reports.

#include "engine/ui/ListView.h"
#include "menus/GameLevelSelectScene.h"
#include "tests/support/Pupil.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

#include <set>

using namespace engine;

namespace {

constexpr std::size_t kLetters = 53; // of Burmese
constexpr std::size_t kCategories = 3;

struct Way {
	const char* name;
	bool blindMode;
	bool leftToRight;
};
// GoogleTest finds this by the type of its argument and names a failing case with it; otherwise it
// would print the bytes of the struct.
void PrintTo(const Way& way, std::ostream* out) {
	*out << way.name;
}

class Letters : public testing::TestWithParam<Way> {
protected:
	void SetUp() override {
		// The pupil is a member and so exists before this runs, while the screens that depend on
		// the direction are opened only later, in the test.
		LocalizationManager::getInstance()->languages.front()->isLeftToRight = GetParam().leftToRight;
		// The mode can only be flipped here, so it is compared first; flipping it regardless would
		// spoil a mode that is already right.
		if (GameManager::getInstance()->isBlindModeEnabled() != GetParam().blindMode)
			GameManager::getInstance()->toggleBlindMode();
	}

	void openCategory(std::size_t category) {
		// Hidden and empty lists are passed over, so that the index below counts in the list the
		// child sees.
		const auto* categories = find<ListView>(
			pupil.screen(), [](ListView* list) { return list->isVisible() && !list->items().empty(); });
		pupil.open(categories->items()[category].get());
	}

	/// The arrow to the next letter stands at the side towards which the language is read.
	MenuItem* nextArrow() const {
		// Comparing the side with the direction serves both cases: read from left to right the
		// arrow must lie right of the middle, otherwise not. The last letter has no such arrow,
		// and the null then ends the test's loop.
		const float middle = Director::get().visibleRect().centre().x;
		return find<MenuItem>(pupil.screen(), [&](MenuItem* item) {
			const Vec2 place = middleOf(item);
			return isWithinReach(item) && place.y < 100.0f && (place.x > middle) == GetParam().leftToRight;
		});
	}

	/// From the screen's opening to the success show.
	void traceLetter() {
		const LetterModal* letter = GameManager::getInstance()->getSelectedLetterModal();
		SCOPED_TRACE(letter->alias);
		// Sounds of the letter before would otherwise end the wait at once.
		pupil.stage.sounds.clear();
		ASSERT_TRUE(pupil.waitForSound("start_tracing_magical_effect.mp3"));
		pupil.stage.run(1.6f); // the letter has been said by then

		const int strokes = static_cast<int>(pupil.strokes().size());
		// With blind mode on, the letter is traced twice before the show, otherwise once.
		const int levels = GetParam().blindMode ? 2 : 1;
		for (int level = 1; level <= levels; ++level) {
			// Cleared for each level, so that a letter of three strokes has to give three sounds
			// in each, not six in the second.
			pupil.stage.sounds.clear();
			pupil.traceLetter();
			EXPECT_EQ(pupil.stage.countOfSound("tracing_section_reached.mp3"), strokes);
			if (level < levels)
				pupil.stage.run(2.1f);
		}
		ASSERT_TRUE(pupil.waitForSound("fireworks.mp3"));
		// The sounds were last cleared before the final level, so the saying of the letter at the
		// start does not count here.
		EXPECT_EQ(pupil.stage.countOfSound(letter->sound), 1) << "the show says the letter once";
		pupil.stage.run(0.5f);
	}

	Pupil pupil;
};

} // namespace

TEST_P(Letters, AreTracedOneAfterTheOther) {
	std::set<std::string> traced;
	for (std::size_t category = 0; category < kCategories; ++category) {
		openCategory(category);
		ASSERT_TRUE(pupil.shown<GameLevelSelectScene>());
		pupil.open(
			find<MenuItem>(pupil.shown<SlidingMenuGrid>(), [](MenuItem* item) { return item->tag() == 0; }));
		while (true) {
			ASSERT_TRUE(pupil.shown<LetterTracingScene>());
			traceLetter();
			// A fatal failure in the helper leaves only the helper, so the test has to stop by
			// itself.
			if (HasFatalFailure())
				return;
			const LetterModal* letter = GameManager::getInstance()->getSelectedLetterModal();
			traced.insert(letter->alias);
			// The reference keeps the button alive while opening it replaces the screen it belongs
			// to.
			const Ref<MenuItem> next = nextArrow();
			if (!next)
				break;
			pupil.open(next.get());
			ASSERT_NE(GameManager::getInstance()->getSelectedLetterModal(), letter);
		}
		// Two steps lead back to the categories, first to the choice of letters and then home,
		// where the next round looks for the list.
		pupil.open(pupil.backButton());
		pupil.open(pupil.button("btn_home.png"));
	}
	// The set counts an alias once, so a letter met twice cannot make up for one that was left
	// out.
	EXPECT_EQ(traced.size(), kLetters);
}

INSTANTIATE_TEST_SUITE_P(Ways, Letters,
                         testing::Values(Way{"guided_and_blind", true, true}, Way{"guided_only", false, true},
                                         Way{"right_to_left", false, false}),
                         [](const auto& way) { return std::string(way.param.name); });
