/*
 * Plays with the letter grid through simulated fingers: pages, opened letters, right-to-left
 * order, two fingers at once and cancelled touches. The helper class puts a pack with a given
 * number of letters in place, reaches the grid through the home screen's play button, and reads
 * page, dots and opened letter back from the running scene. Its swipes and arrow taps let enough
 * game time pass for a page to move, so the checks after them see the grid at rest.
 */
#include "engine/input/EventDispatcher.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "menus/HomeControls.h"
#include "tests/support/Game.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kPageMove = 0.35f; // seconds

/// The letter grid of a category with so many letters.
class LetterGrid : public Game {
public:
	explicit LetterGrid(int letters, bool leftToRight = true) {
		// front() needs at least one language, so this relies on the Game base having been built
		// first. The direction is set before show() creates any scene.
		LocalizationManager::getInstance()->languages.front()->isLeftToRight = leftToRight;
		show(letters);
	}

	void show(int letters) {
		usePack({letters});
		Director::get().runScene(GameHomeAutomatedScene::createScene());
		open(button(menus::kButtonPlay));
	}

	int page() const { return shown<SlidingMenuGrid>()->getCurrentPage(); }
	// One child is the filled marker and not a place of its own, so four children mean three dots.
	int dots() const { return static_cast<int>(shown<PageControl>()->children().size()) - 1; }
	/// The place of the dot that is filled, from 0.
	int filledDot() const {
		const auto& dots = shown<PageControl>()->children();
		// The filled marker is the last child and lies exactly on one of the places. The search
		// meets that place before the marker, so its index is the page. If no place matched, the
		// marker would match itself and the result would equal dots().
		const auto isUnderTheFilledOne = [&](const Ref<Node>& dot) {
			return dot->position() == dots.back()->position();
		};
		return static_cast<int>(std::ranges::find_if(dots, isUnderTheFilledOne) - dots.begin());
	}
	/// The finger's way leads through the gap between the rows.
	void swipe(float way) {
		const Vec2 middle = Director::get().visibleRect().centre();
		// A way of -200 starts 100 right of the middle and ends 100 left of it, so the sign gives
		// the direction.
		stage.swipe({middle - Vec2(way * 0.5f, 0.0f), middle + Vec2(way * 0.5f, 0.0f)});
		stage.run(kPageMove);
	}
	void turn(const char* arrow) {
		stage.tap(button(arrow));
		stage.run(kPageMove);
	}
	std::string openedLetter() const {
		// The tracing scene must be up before the selected letter is read, or a selection from
		// earlier could pass for an opened letter.
		return shown<LetterTracingScene>() ? GameManager::getInstance()->getSelectedLetterModal()->letter
		                                   : "";
	}
};

} // namespace

TEST(LetterGrid, HasPagesForAnyNumberOfLetters) {
	// A page takes ten letters, and an empty category still has one page: 10 letters need 1, 11
	// need 2, 114 need 12.
	const struct { int letters, pages; } cases[] = {{0, 1}, {1, 1}, {10, 1}, {11, 2}, {20, 2}, {114, 12}};
	LetterGrid grid(0);
	for (const auto& [letters, pages] : cases) {
		SCOPED_TRACE(letters);
		grid.show(letters);
		ASSERT_TRUE(grid.shown<GameLevelSelectScene>());
		EXPECT_EQ(grid.dots(), pages);
		EXPECT_EQ(grid.shown<PageControl>()->isVisible(), pages > 1);
		// There is nothing before the first page, so this tap must leave the grid where it is.
		grid.turn("btn_backward.png");
		EXPECT_EQ(grid.page(), 0);
		for (int page = 1; page <= pages; ++page) {
			// The last tap is one more than there are pages to turn. With 11 letters the first
			// leads to page 1, and the second must stay there.
			grid.turn("btn_forward.png");
			EXPECT_EQ(grid.page(), std::min(page, pages - 1));
		}
		if (letters == 0)
			continue;
		// Letters are numbered from 0, so the last of 114 is "113". It is on the page where the
		// loop above ended.
		const std::string last = std::to_string(letters - 1);
		grid.open(labelWith(grid.screen(), last));
		EXPECT_EQ(grid.openedLetter(), last);
	}
}

TEST(LetterGrid, TurnsItsPagesBySwipesAndArrowsInAnyOrder) {
	LetterGrid grid(25);
	const auto expectPage = [&](int page) {
		EXPECT_EQ(grid.page(), page);
		EXPECT_EQ(grid.filledDot(), page);
		EXPECT_TRUE(grid.stage.log.back() == "Page control page changed " + std::to_string(page));
		// Pages are 800 wide and the grid moves to the left, so page 2 is at -1600.
		EXPECT_EQ(grid.shown<SlidingMenuGrid>()->position(), Vec2(-800.0f * static_cast<float>(page), 0.0f));
	};
	grid.swipe(-200.0f);
	expectPage(1);
	grid.turn("btn_forward.png");
	expectPage(2);
	// 25 letters fill pages 0 to 2, so this swipe goes past the end and must change nothing. The
	// last swipe to the right does the same at the start.
	grid.swipe(-200.0f);
	expectPage(2);
	grid.turn("btn_backward.png");
	expectPage(1);
	grid.swipe(200.0f);
	expectPage(0);
	grid.swipe(200.0f);
	expectPage(0);

	// A letter opens while its page is still on the move.
	grid.stage.tap(grid.button("btn_forward.png"));
	// This is short of the 0.35 s that a page is given to move, and letter 12 is on the page that
	// is coming in.
	grid.stage.run(0.2f);
	grid.open(labelWith(grid.screen(), "12"));
	EXPECT_EQ(grid.openedLetter(), "12");
}

TEST(LetterGrid, MarksTheLetterThatWasOpenedLast) {
	LetterGrid grid(25);
	const auto isMarked = [&](const char* letter) {
		const Label* label = labelWith(grid.screen(), letter);
		const auto* moon = dynamic_cast<Sprite*>(label->parent());
		const bool isBlue = moon->frame() == SpriteFrameCache::get().frame("grid_blue_moon.png");
		// White text and the blue moon must go together: either one without the other fails.
		EXPECT_EQ(label->textColour() == kWhite, isBlue) << letter << " can't be read";
		return isBlue;
	};
	// Before any letter has been opened, the mark is on the first one.
	EXPECT_TRUE(isMarked("0"));
	grid.open(labelWith(grid.screen(), "3"));
	grid.open(grid.button("btn_back_home.png"));
	EXPECT_TRUE(isMarked("3"));
	EXPECT_FALSE(isMarked("0"));
	grid.show(2); // has no such letter
	EXPECT_FALSE(isMarked("0") || isMarked("1"));
}

TEST(LetterGrid, ReadsFromTheRightWhereTheLanguageDoes) {
	LetterGrid grid(25, false);
	const auto placeOf = [&](const char* letter) { return middleOf(labelWith(grid.screen(), letter)).x; };
	EXPECT_GT(placeOf("0"), placeOf("1"));
	// Letter 10 is the first of the second page. A negative x puts it beyond the left edge of the
	// screen.
	EXPECT_LT(placeOf("10"), 0.0f) << "the next page lies to the left";

	const Vec2 gap = Director::get().visibleRect().centre();
	const float before = placeOf("0");
	grid.stage.press(gap);
	for (const float way : {20.0f, 40.0f}) // the first step only takes hold
		grid.stage.drag(gap + Vec2(way, 0.0f));
	// The moons have moved the full 40 from where the finger went down, not just the 20 since the
	// first step.
	EXPECT_FLOAT_EQ(placeOf("0"), before + 40.0f) << "the moons follow the finger";
	// Here a way to the right leads to the next page, the reverse of a left-to-right grid. The
	// page is read without running the stage, so it must change as soon as the finger is lifted.
	grid.stage.lift(gap + Vec2(40.0f, 0.0f));
	EXPECT_EQ(grid.page(), 1);
	grid.swipe(200.0f);
	EXPECT_EQ(grid.page(), 2);
	grid.swipe(-200.0f);
	grid.swipe(-200.0f);
	EXPECT_EQ(grid.page(), 0);
	grid.open(labelWith(grid.screen(), "0"));
	EXPECT_EQ(grid.openedLetter(), "0");
}

TEST(LetterGrid, TheFirstOfTwoFingersWins) {
	LetterGrid grid(25);
	Stage& stage = grid.stage;
	const Vec2 gap = Director::get().visibleRect().centre();
	// Both places are read only once, so the drag in the first part has to leave the grid on its
	// first page for them to hold in the second.
	const Vec2 letter = middleOf(labelWith(grid.screen(), "3"));
	const Vec2 home = middleOf(grid.button("btn_home.png"));

	// While one finger drags the grid, another can't press a letter.
	stage.press(gap, 0);
	stage.drag(gap + Vec2(20.0f, 0.0f), 0);
	stage.press(letter, 1);
	stage.lift(letter, 1);
	stage.lift(gap, 0);
	EXPECT_FALSE(Director::get().isInTransition());

	// Two choices: the one that is lifted first leaves, and the other finger does nothing after that.
	stage.press(home, 0);
	stage.press(letter, 1);
	stage.lift(letter, 1);
	stage.lift(home, 0);
	stage.run(1.2f);
	EXPECT_EQ(grid.openedLetter(), "3");
}

TEST(LetterGrid, TouchesThatTheSystemTakesAwayChooseNothing) {
	LetterGrid grid(25);
	const Node* letter = labelWith(grid.screen(), "3");
	const Vec2 gap = Director::get().visibleRect().centre();
	grid.stage.press(middleOf(letter));
	EventDispatcher::get().cancelAllTouches();
	grid.stage.press(gap);
	grid.stage.drag(gap - Vec2(50.0f, 0.0f));
	// 150 is far more than the 40 that turns a page in the right-to-left test, yet after the
	// cancel both page and position must be back at the start.
	grid.stage.drag(gap - Vec2(150.0f, 0.0f));
	EventDispatcher::get().cancelAllTouches();
	grid.stage.run(1.2f);
	EXPECT_TRUE(grid.shown<GameLevelSelectScene>());
	EXPECT_EQ(grid.page(), 0);
	EXPECT_EQ(grid.shown<SlidingMenuGrid>()->position(), Vec2());
	// The same label must still open its letter, so a cancelled touch may not block the ones that
	// follow.
	grid.open(letter);
	EXPECT_EQ(grid.openedLetter(), "3");
}
