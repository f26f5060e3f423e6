// The tracing screen's buttons, and letters that lack something.

#include "menus/GameLevelSelectScene.h"
#include "tests/support/Pupil.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr int kVowels = 0;
constexpr int kNumbers = 2;

class TracingMenuTest : public testing::Test {
protected:
	LetterTracingScene* tracing() const { return pupil.shown<LetterTracingScene>(); }
	std::string letter() const { return GameManager::getInstance()->getSelectedLetterModal()->letter; }
	int level() const { return GameManager::getInstance()->getUserCurrentLevel(); }
	MenuItem* neighbour(const std::string& text) const {
		// Compares the whole text and skips items out of reach, so a hidden neighbour gives null
		// just like one that does not exist. The tests use the result as a yes or no.
		return find<LabelMenuItem>(pupil.screen(), [&](LabelMenuItem* item) {
			return item->label()->text() == text && isWithinReach(item);
		});
	}
	/// Brings the previous and the next letter in.
	void showNeighbours() {
		// The same button shows and hides them, so a second call on the same screen takes them
		// away again.
		pupil.tap(pupil.button("btn_menu.png"));
		pupil.stage.run(0.2f);
	}

	/// Whether a finger can reach all dots of the letter.
	bool isLetterOnScreen() const {
		auto* holder = find<TracingLetterSpriteHolder>(
			pupil.screen(), [](TracingLetterSpriteHolder* letter) { return letter->isVisible(); });
		const Rect screen = Director::get().visibleRect();
		// The dots are in the letter's own space and have to be converted first. A letter without
		// lines passes, so callers have to know whether it has any.
		for (const auto& line : holder->getAllLineSegmentedPointsForCurrentLetterDravel())
			for (const auto& dot : line->traceDots)
				if (!screen.contains(holder->toWorldSpace(dot->point)))
					return false;
		return true;
	}

	/// Whether more of a button's dark arrow lies to the right of its middle.
	bool headIsOnTheRight(Vec2 middle) {
		constexpr int kReach = 34; // pixels, within the button
		// Each dark pixel in a square of 69 by 69 counts +1 right of the middle and -1 elsewhere.
		// With 700 on the right and 500 on the left the balance is 200, so the head, the heavier
		// part, is on the right.
		const std::vector<std::uint8_t> pixels = pupil.stage.draw();
		const Vec2 centre = Director::get().worldToFrame(middle);
		int balance = 0;
		for (int y = -kReach; y <= kReach; ++y)
			for (int x = -kReach; x <= kReach; ++x) {
				const auto row = static_cast<std::size_t>(centre.y + static_cast<float>(y));
				const auto column = static_cast<std::size_t>(centre.x + static_cast<float>(x));
				// The first byte of a pixel is red; below 100 it belongs to the dark arrow.
				const bool isDark = pixels[(row * 1600 + column) * 4] < 100;
				balance += isDark ? (x > 0 ? 1 : -1) : 0;
			}
		return balance > 0;
	}

	/// Opens a neighbour; whether its page comes from the left, as in a book that is leafed back.
	bool leafsBackTo(const std::string& text) {
		// The picture is taken while the page is still moving. Coming from the left, it already
		// covers the left edge; coming from the right, it has not got there yet.
		pupil.tap(neighbour(text));
		pupil.stage.run(0.3f);
		// Column 20 in row 450, halfway down the picture, where a page from the left arrives
		// first.
		const std::size_t atTheLeftEdge = (450 * 1600 + 20) * 4;
		const bool isPaper = pupil.stage.draw()[atTheLeftEdge] > 180; // in front of the night
		// Lets the page arrive, so that the next press meets a screen at rest.
		pupil.stage.run(1.0f);
		return isPaper;
	}

	Pupil pupil;
};

} // namespace

TEST_F(TracingMenuTest, LeadsToTheNeighboursThatThereAre) {
	pupil.openLetter(kVowels, 0);
	pupil.stage.run(0.1f);
	showNeighbours();
	EXPECT_TRUE(neighbour("အာ"));
	// The manager names the first letter as its own previous one, but the screen must not offer a
	// way from a letter to itself.
	EXPECT_FALSE(neighbour("အ"));
	showNeighbours();
	EXPECT_FALSE(neighbour("အာ")) << "the same button hides them";
	showNeighbours();
	EXPECT_FALSE(leafsBackTo("အာ"));
	EXPECT_EQ(letter(), "အာ");
	EXPECT_EQ(level(), 1);
	showNeighbours();
	EXPECT_TRUE(neighbour("အိ"));
	EXPECT_TRUE(leafsBackTo("အ"));
	EXPECT_EQ(letter(), "အ");

	// Index 11 is the last vowel, so only the letter before it may be offered.
	pupil.openLetter(kVowels, 11);
	pupil.stage.run(0.1f);
	showNeighbours();
	EXPECT_TRUE(neighbour("အံ"));
	EXPECT_FALSE(neighbour("အို"));
}

TEST_F(TracingMenuTest, APressedArrowSinksAndPointsWhereItDid) {
	pupil.openLetter(kVowels, 5);
	pupil.stage.run(0.1f);
	showNeighbours();
	const auto frame = [](const char* name) { return SpriteFrameCache::get().frame(name); };
	for (const bool onTheRight : {false, true}) {
		// Finds one arrow for each side of the middle. The back button shares the picture and is
		// kept out by its height.
		const auto* arrow = find<SpriteMenuItem>(pupil.screen(), [&](SpriteMenuItem* item) {
			const Vec2 place = middleOf(item);
			return static_cast<Sprite*>(item->normalImage())->frame() == frame("btn_back_home.png") &&
			       place.y < 200.0f && (place.x > 400.0f) == onTheRight;
		});
		ASSERT_TRUE(arrow);
		EXPECT_EQ(headIsOnTheRight(middleOf(arrow)), onTheRight);
		// The finger stays down, because the pressed picture is shown only until it is lifted.
		pupil.stage.press(middleOf(arrow));
		// The item holds a picture for each state as a child, and the visible one is the state it
		// is in.
		const auto* shown = find<Sprite>(
			pupil.screen(), [&](Sprite* sprite) { return sprite->parent() == arrow && sprite->isVisible(); });
		EXPECT_EQ(shown->frame(), frame("btn_back_home_press.png"));
		// The pressed picture has to be mirrored like the normal one, or the arrow would turn
		// round under the finger.
		EXPECT_EQ(headIsOnTheRight(middleOf(arrow)), onTheRight);
		pupil.stage.drag({400.0f, 225.0f}); // away, so that no letter opens
		pupil.stage.lift({400.0f, 225.0f});
	}
}

TEST_F(TracingMenuTest, LettersThatLookAlikeAreToldApart) {
	auto* languages = LocalizationManager::getInstance();
	// The three letters share their text and differ only in alias and image, so a search by text
	// would stop at the first one every time.
	Files::get().write(
		pupil.stage.writableFolder() + "my.json",
		R"({"language_categories":{"a":"A"},"a":[{"letter":"x","alias":"my_က","sprite":"my_က.png"},
						   {"letter":"x","alias":"my_ခ","sprite":"my_ခ.png"},
						   {"letter":"x","alias":"my_ဂ","sprite":"my_ဂ.png"}]})");
	languages->updateJsonDocuemtForSelectedLangauge("my");
	pupil.openLetter(0, 1);
	pupil.stage.run(0.1f);
	// Starts at 1 and goes to 2, back to 1 and on to 0, so the middle letter is left in both
	// directions and entered from above.
	for (const int next : {2, 1, 0}) {
		showNeighbours();
		const bool forwards = next > level();
		// The texts are equal here, so the neighbour is chosen by its side of the middle, at 400.
		MenuItem* item = find<LabelMenuItem>(pupil.screen(), [&](LabelMenuItem* text) {
			return (text->toWorldSpace({}).x > 400.0f) == forwards;
		});
		ASSERT_TRUE(item);
		pupil.open(item);
		EXPECT_EQ(level(), next);
	}
}

TEST_F(TracingMenuTest, TwoPressesOpenOneScreen) {
	// Both fingers are down before either is lifted, and the first to lift decides. In round 0
	// that is the neighbour, which leads to level 4; in round 1 it is the replay button, which
	// stays at 3.
	for (int order = 0; order < 2; ++order) {
		pupil.openLetter(kVowels, 3);
		pupil.stage.run(0.1f);
		showNeighbours();
		// Places are kept instead of buttons, because the later taps fall on them while the screen
		// is already changing.
		const Vec2 next = middleOf(neighbour("အု"));
		const Vec2 again = middleOf(pupil.button("btn_replay.png"));
		pupil.stage.sounds.clear();
		pupil.press(next, 0);
		pupil.press(again, 1);
		// Finger 0 pressed the neighbour and finger 1 the replay button, so the number lifted goes
		// with the place in both rounds.
		pupil.lift(order ? again : next, order);
		pupil.lift(order ? next : again, 1 - order);
		// Further taps during the change must not open a second page, which the single page sound
		// below confirms.
		for (int press = 0; press < 4; ++press)
			pupil.tap(press % 2 ? again : next);
		pupil.stage.run(1.0f);
		EXPECT_EQ(pupil.stage.countOfSound("page_turn.mp3"), 1);
		EXPECT_EQ(level(), order ? 3 : 4);
		EXPECT_EQ(letter(), order ? "အီ" : "အု");
	}
}

TEST_F(TracingMenuTest, BlindModeIsSwitchedBetweenTwoScreens) {
	pupil.openLetter(kVowels, 2);
	pupil.stage.run(0.1f);
	// Blind mode is on at first, so the first press turns it off and the second on again.
	for (const bool blind : {false, true}) {
		MenuItem* toggle = find<ToggleMenuItem>(pupil.screen());
		pupil.open(toggle);
		EXPECT_EQ(GameManager::getInstance()->isBlindModeEnabled(), blind);
		ASSERT_TRUE(tracing());
		const std::string caption = blind ? "Blind Mode - ON" : "Blind Mode - OFF";
		// The toggle is searched for anew, since the one that was pressed belonged to the screen
		// before.
		EXPECT_TRUE(labelWith(find<ToggleMenuItem>(pupil.screen())->selectedItem(), caption));
		EXPECT_TRUE(pupil.button(blind ? "btn_blind_mode_on.png" : "btn_blind_mode_off.png"));
		EXPECT_EQ(letter(), "အိ");
		EXPECT_TRUE(labelWith(pupil.button("btn_sound_on.png"), "i")) << "how it is read";
	}
}

TEST_F(TracingMenuTest, AStoredLevelOutsideTheCategoryChangesNothing) {
	// One below the range, the first one past the twelve vowels, and one far beyond, where
	// unchecked use as an index would leave the list.
	for (const int stored : {-1, 12, 2000000000}) {
		pupil.openLetter(kVowels, 5);
		pupil.stage.run(0.1f);
		// Stored only once the screen is open, so that the replay button is what meets the bad
		// value.
		GameManager::getInstance()->saveUserCurrentLevel(stored);
		pupil.open(pupil.button("btn_replay.png"));
		ASSERT_TRUE(tracing());
		EXPECT_EQ(letter(), "အူ");
		EXPECT_TRUE(labelWith(pupil.button("btn_replay.png"), "အူ"));
		showNeighbours();
		pupil.open(neighbour("အေ"));
		// The letter shown stands at 5, so its next one is 6: the place is found from the letter
		// and not from the stored number.
		EXPECT_EQ(level(), 6);
	}
}

TEST_F(TracingMenuTest, AccentsOfAReadingAreClearOfItsButton) {
	auto letter = makeRef<LetterModal>();
	letter->letter = letter->alias = "my_က";
	letter->sprite = "my_က.png";
	letter->pronounciation = "bốn";
	pupil.openLetter(letter);
	pupil.stage.run(0.3f);
	const Label* reading = labelWith(pupil.screen(), "bốn");
	// The ink is measured rather than the label's box, because the accents stacked on the vowel
	// decide how high the text reaches.
	const float top = reading->toWorldSpace({0.0f, reading->inkRect().maxY()}).y;
	// The origin of the button is its lower edge, and the reading stands below it; half a unit is
	// allowed for rounding.
	EXPECT_LT(top, pupil.button("btn_sound_on.png")->toWorldSpace({}).y + 0.5f);
}

TEST_F(TracingMenuTest, TheLetterStandsWithinTheArrowThatStartsItAnew) {
	constexpr float kInnerEdge = 0.33f; // of the arrow, in picture widths from the middle
	constexpr float kTip = 0.76f;       // the lower end of its head, in picture heights
	const std::pair<int, int> letters[] = {{kVowels, 2}, {kVowels, 5}, {kVowels, 11}, {kNumbers, 6}};
	for (const auto& [category, index] : letters) { // with a mark above, below, and both; a tall one
		pupil.openLetter(category, index);
		const Label* text = labelWith(pupil.button("btn_replay.png"), letter());
		const Node* picture = text->parent();
		const Rect ink = text->inkRect();
		// The corners are brought into the picture's space, so the limits hold at whatever scale
		// the button is drawn. In a picture 100 wide, no corner may be 33 units or more from the
		// centre.
		for (const Vec2 corner : {ink.origin, Vec2(ink.minX(), ink.maxY()), Vec2(ink.maxX(), ink.minY()),
		                          Vec2(ink.maxX(), ink.maxY())})
			EXPECT_LT(
				picture->toNodeSpace(text->toWorldSpace(corner)).distanceTo(picture->contentSize().centre()),
				kInnerEdge * picture->contentSize().width)
				<< letter();
		// The arrow's head reaches into the circle from above, so the text also has to end below
		// its tip: under 76 in a picture 100 high.
		EXPECT_LT(picture->toNodeSpace(text->toWorldSpace({0.0f, ink.maxY()})).y,
		          kTip * picture->contentSize().height)
			<< letter();
	}
}

TEST_F(TracingMenuTest, ALetterThatLacksSomethingLeavesTheScreenUsable) {
	const struct {
		const char *what, *language, *alias, *sprite, *sound;
		bool isTraced;
	} cases[] = {
		{"strokes", "ru", "none", "my_က.png", "my_ka.mp3", false},
		{"an image", "my", "my_အော", "none.png", "my_ka.mp3", true},
		{"a sound", "my", "my_က", "my_က.png", "", true},
		{"everything", "ru", "", "", "", false},
	};
	for (const auto& lacking : cases) {
		SCOPED_TRACE(lacking.what);
		// Strokes are looked up by language and alias together, so the language has to be set
		// before the letter opens.
		GameManager::getInstance()->saveCurrentlyLearningLangaugeCode(lacking.language);
		auto letter = makeRef<LetterModal>();
		letter->letter = letter->alias = lacking.alias;
		letter->sprite = lacking.sprite;
		letter->sound = lacking.sound;
		letter->pronounciation = "ka";
		pupil.stage.log.clear();
		pupil.openLetter(letter);
		// Long enough for the letter to fly in and draw itself, so that a missing start sound
		// means it was never going to come.
		pupil.stage.run(12.0f);
		EXPECT_EQ(pupil.stage.hasLogged("has no strokes to trace"), !lacking.isTraced);
		EXPECT_EQ(pupil.stage.countOfSound("start_tracing_magical_effect.mp3"), lacking.isTraced ? 1 : 0);
		// Without strokes there are no dots to look for, so the place is checked only for letters
		// that can be traced.
		EXPECT_TRUE(!lacking.isTraced || isLetterOnScreen());
		// One unbroken touch: the first point presses and the others drag, through rows from 10 to
		// 430 and columns from 150 to 625. Comparing floats with == is exact here, as the loops
		// start from these very values.
		for (float y = 10.0f; y < 440.0f; y += 20.0f) // a finger that scribbles
			for (float x = 150.0f; x < 650.0f; x += 25.0f)
				y == 10.0f && x == 150.0f ? pupil.press({x, y}) : pupil.drag({x, y});
		pupil.lift({150.0f, 430.0f});
		pupil.stage.run(3.0f);
		// Passing over the whole letter without following its strokes must not count as tracing
		// it.
		EXPECT_EQ(pupil.stage.countOfSound("fireworks.mp3"), 0);
		pupil.stage.sounds.clear();
		MenuItem* speaker = pupil.button("btn_sound_on.png");
		EXPECT_TRUE(labelWith(speaker, "ka")) << "it shows how the letter is read";
		pupil.tap(speaker);
		// std::string() makes this a comparison of the text; two bare char pointers would be
		// compared by address.
		EXPECT_EQ(pupil.stage.countOfSound("my_ka.mp3"), lacking.sound == std::string() ? 0 : 1);
		// Whatever the letter lacks, the way back still has to work.
		pupil.open(pupil.backButton());
		EXPECT_TRUE(pupil.shown<GameLevelSelectScene>());
	}
}
