/*
 * Checks a grid of buttons spread over pages that turn by a call, a drag or a swipe. The whole
 * grid moves: page n, counted from 0, is shown at -800 * n across or 450 * n down the window. The
 * helper is the grid's delegate and records presses, drag steps and finished moves, which the
 * tests compare after running the clock past the move. Much of it concerns who owns a touch: a
 * cell, the dragging finger, a resting thumb or a move under way.
 */
#include "engine/scene/Scene.h"
#include "tests/support/Stage.h"
#include "widgets/SlidingMenuGrid.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr Size kCell{80.0f, 80.0f};
constexpr Vec2 kSpacing{100.0f, 100.0f};
// Outside every cell of a page, since the first column starts at x = 160 and the lower row at y =
// 135. A touch here can only drag.
constexpr Vec2 kBesideCells{40.0f, 20.0f}; // of the 800 x 450 window
constexpr float kAfterMove = 0.35f;        // seconds

/// A grid of 5 x 2 cells a page that writes down what it tells and what is pressed.
class Grid : public GameSlidingMenuDelegate {
public:
	explicit Grid(int items, bool vertical = false) {
		SlidingMenuGrid::MenuItems cells;
		for (int i = 0; i < items; ++i) {
			// Cells and grid both keep this object's address, so a Grid has to stay where it was
			// built.
			auto cell = makeRef<MenuItem>([this](MenuItem* sender) { pressed.push_back(sender->tag()); });
			cell->setContentSize(kCell);
			cell->setTag(i);
			cells.push_back(cell);
		}
		grid = SlidingMenuGrid::createWithArray(cells, 5, 2, {400.0f, 225.0f}, kSpacing, vertical);
		grid->setDelegate(this);
		auto scene = Scene::create();
		scene->addChild(grid);
		Director::get().runScene(scene);
	}
	~Grid() { grid->setDelegate(nullptr); } // the scene outlives it

	void touchMovedWithTouchAndEvent(const Touch* /*touch*/, const TouchEvent* /*event*/) override {
		++dragSteps;
	}
	void TouchEndedWithPoint(const Touch* touch, const TouchEvent* event, Vec2 point) override {
		// The grid passes no touch or event with the target, so a delegate has to work from the
		// point alone.
		EXPECT_TRUE(!touch && !event);
		targets.push_back(point);
	}
	void scrollDidFinishedWithCurrentPage(int page) override { pages.push_back(page); }

	// Cells are the children of the grid's first child, in the order they were given. An index
	// past the end throws.
	Node* cell(std::size_t index) const { return grid->children().front()->children().at(index).get(); }

	Ref<SlidingMenuGrid> grid;
	std::vector<int> pressed;
	std::vector<Vec2> targets;
	std::vector<int> pages;
	int dragSteps = 0;
};

} // namespace

TEST(SlidingGrid, LaysPagesOut) {
	Stage stage;
	const Grid across(21);
	// Five columns 100 apart around x = 400 start at 400 - 2 * 100 = 200, and two rows around y =
	// 225 lie at 275 and 175. Cell 20 opens the third page, two window widths further on.
	EXPECT_EQ(across.cell(0)->position(), Vec2(200.0f, 275.0f));
	EXPECT_EQ(across.cell(9)->position(), Vec2(600.0f, 175.0f));
	EXPECT_EQ(across.cell(20)->position(), Vec2(200.0f + 2 * 800.0f, 275.0f));
	const Grid down(21, true);
	EXPECT_EQ(down.cell(20)->position(), Vec2(200.0f, 275.0f - 2 * 450.0f));
}

// gotoPage() counts from 1 and getCurrentPage() from 0. Pages outside the range go to the nearest
// one: 21 items fill three pages, so 99 shows index 2 and -3 shows index 0. Without items there is
// still page 0.
TEST(SlidingGrid, GoesToPagesThatExist) {
	struct Case {
		int items, page, shown;
	};
	constexpr Case kCases[] = {{0, 1, 0},  {0, 5, 0},  {0, -1, 0}, {1, 2, 0},   {10, 2, 0},  {11, 2, 1},
	                           {20, 3, 1}, {21, 3, 2}, {21, 0, 0}, {21, -3, 0}, {21, 99, 2}, {114, 12, 11}};
	Stage stage;
	for (const Case& c : kCases) {
		Grid grid(c.items);
		grid.grid->gotoPage(c.page);
		stage.run(kAfterMove);
		EXPECT_EQ(grid.grid->getCurrentPage(), c.shown) << c.items << " items, page " << c.page;
		EXPECT_EQ(grid.grid->position(), Vec2(-800.0f * static_cast<float>(c.shown), 0.0f));
		// A move is reported exactly once, even when it ends on the page it started from.
		EXPECT_EQ(grid.pages, std::vector<int>{c.shown});
	}
}

TEST(SlidingGrid, DragTurnsThePageBeyondTheDeadZone) {
	struct Case {
		bool vertical;
		int startPage; // from 1
		Vec2 drag;
		int shown; // from 0
		Vec2 settled;
	};
	// Ten units across turn nothing and leave the grid where the finger left it, at -10, while
	// 10.5 turn the page. A longer drag past the first or last page springs back. Across, only the
	// sideways part counts. Down the window a drag upwards goes on to the next page, since later
	// pages lie lower.
	constexpr Case kCases[] = {
		{false, 1, {-10.5f, 0.0f}, 1, {-800.0f, 0.0f}}, {false, 1, {-10.0f, 0.0f}, 0, {-10.0f, 0.0f}},
		{false, 1, {8.0f, 0.0f}, 0, {8.0f, 0.0f}},      {false, 1, {200.0f, 0.0f}, 0, {0.0f, 0.0f}},
		{false, 2, {200.0f, 0.0f}, 0, {0.0f, 0.0f}},    {false, 3, {-200.0f, 0.0f}, 2, {-1600.0f, 0.0f}},
		{false, 1, {0.0f, 300.0f}, 0, {0.0f, 0.0f}},    {true, 1, {0.0f, 150.0f}, 1, {0.0f, 450.0f}},
		{true, 1, {0.0f, -15.0f}, 0, {0.0f, 0.0f}},     {true, 3, {0.0f, -15.0f}, 1, {0.0f, 450.0f}},
	};
	Stage stage;
	for (const Case& c : kCases) {
		Grid grid(21, c.vertical);
		grid.grid->gotoPage(c.startPage);
		stage.run(kAfterMove);
		stage.press(kBesideCells);
		// The grid stands still on this step, yet the delegate hears of it. The next step moves by
		// the whole way since the press, so nothing of the drag is lost.
		stage.drag(kBesideCells + c.drag * 0.5f);
		EXPECT_EQ(grid.grid->position(), grid.grid->GetPositionOfCurrentPage())
			<< "the first step only takes hold";
		stage.drag(kBesideCells + c.drag);
		EXPECT_EQ(grid.dragSteps, 2);
		stage.lift(kBesideCells + c.drag);
		stage.run(kAfterMove);
		EXPECT_EQ(grid.grid->getCurrentPage(), c.shown) << c.drag.x << ", " << c.drag.y;
		EXPECT_NEAR(grid.grid->position().distanceTo(c.settled), 0.0f, 0.01f) << c.drag.x << ", " << c.drag.y;
		EXPECT_TRUE(grid.pressed.empty());
	}
}

TEST(SlidingGrid, SinglePageSpringsBack) {
	Stage stage;
	Grid grid(10);
	stage.swipe({kBesideCells, kBesideCells + Vec2(200.0f, 0.0f)});
	stage.run(kAfterMove);
	EXPECT_EQ(grid.grid->position(), Vec2());
	EXPECT_EQ(grid.pages, std::vector<int>{0});
}

TEST(SlidingGrid, TapPressesACellAndASwipeFromThereStays) {
	Stage stage;
	Grid grid(21);
	stage.tap(grid.cell(3));
	EXPECT_EQ(grid.pressed, std::vector<int>{3});
	const Vec2 cell = grid.cell(1)->position();
	// A touch that starts on a cell belongs to that cell: leaving it cancels the press but does
	// not drag the page.
	stage.swipe({cell, cell + Vec2(250.0f, -200.0f)});
	EXPECT_EQ(grid.pressed, std::vector<int>{3});
	EXPECT_EQ(grid.grid->position(), Vec2());
}

TEST(SlidingGrid, FollowsOneFingerAtATime) {
	Stage stage;
	Grid grid(21);
	stage.press(kBesideCells, 1);
	stage.drag(kBesideCells + Vec2(-20.0f, 0.0f), 1);
	stage.drag(kBesideCells + Vec2(-30.0f, 0.0f), 1);

	// Another finger neither drags nor presses.
	stage.press(grid.cell(0)->position(), 2);
	stage.lift(grid.cell(0)->position(), 2);
	stage.press(kBesideCells, 3);
	stage.drag(kBesideCells + Vec2(300.0f, 0.0f), 3);
	stage.lift(kBesideCells + Vec2(300.0f, 0.0f), 3);
	// Only the first finger's 30 units count, not the 300 of the third. They are beyond the dead
	// zone, so lifting that finger turns the page.
	EXPECT_EQ(grid.grid->position(), Vec2(-30.0f, 0.0f));
	EXPECT_TRUE(grid.pressed.empty());

	stage.lift(kBesideCells + Vec2(-30.0f, 0.0f), 1);
	stage.run(kAfterMove);
	EXPECT_EQ(grid.grid->getCurrentPage(), 1);
}

TEST(SlidingGrid, AThumbThatRestsIsInNobodysWay) {
	constexpr Vec2 kFirstCell{200.0f, 275.0f};
	const struct {
		const char* name;
		std::vector<Vec2> way;
	} thumbs[] = {
		{"beside the cells", {kBesideCells}},
		{"on a cell", {kFirstCell}},
		{"trembling", {kBesideCells, kBesideCells + Vec2(4.0f, 0.0f), kBesideCells}},
		{"creeping", {kBesideCells, kBesideCells + Vec2(8.0f, 0.0f), kBesideCells + Vec2(16.0f, 0.0f)}}};
	Stage stage;
	for (const auto& [name, way] : thumbs) {
		SCOPED_TRACE(name);
		Grid grid(21);
		// The thumb is finger 1. The taps and swipes below give no number and so come from another
		// finger.
		stage.press(way.front(), 1);
		for (const Vec2 place : way)
			stage.drag(place, 1);
		// After a second at rest the thumb no longer holds the grid, and the small move that
		// follows must not win it back.
		stage.run(1.0f);
		stage.drag(way.back() + Vec2(1.0f, 0.0f), 1); // it never lies quite still
		stage.tap(grid.cell(3));
		EXPECT_EQ(grid.pressed, std::vector<int>{3});
		// The creeping thumb may have pulled the grid a little aside. This tap has to send it home
		// before the swipe.
		stage.tap(kBesideCells);
		stage.run(kAfterMove);
		EXPECT_EQ(grid.grid->position(), Vec2());
		stage.swipe({kBesideCells, kBesideCells + Vec2(-200.0f, 0.0f)});
		stage.run(kAfterMove);
		// The late lift must not turn the page back or press the cell under the thumb.
		stage.lift(way.back(), 1);
		stage.run(kAfterMove);
		EXPECT_EQ(grid.grid->position(), Vec2(-800.0f, 0.0f));
		EXPECT_EQ(grid.pressed, std::vector<int>{3});
	}
}

TEST(SlidingGrid, AThumbThatHasCreptDoesNotHoldAPageThatAnArrowTurns) {
	Stage stage;
	Grid grid(21);
	stage.press(kBesideCells);
	for (const float way : {8.0f, 16.0f})
		stage.drag(kBesideCells + Vec2(way, 0.0f));
	grid.grid->gotoPage(2);
	// The thumb is still down when the arrow starts the move. This step must neither stop the move
	// nor jump to its end, and as no time has passed the grid is still near its start.
	stage.drag(kBesideCells + Vec2(17.0f, 0.0f));
	EXPECT_GT(grid.grid->position().x, -400.0f) << "the page glides in";
	stage.lift(kBesideCells + Vec2(17.0f, 0.0f));
	stage.run(kAfterMove);
	EXPECT_EQ(grid.grid->position(), Vec2(-800.0f, 0.0f));
}

TEST(SlidingGrid, PressesNothingThatAPageBringsUnderAFinger) {
	Stage stage;
	Grid grid(21);
	const Vec2 place = grid.cell(3)->position();
	stage.press(place);
	grid.grid->gotoPage(2);
	stage.run(kAfterMove);
	// Cell 13 now lies where cell 3 was, ten cells to a page. The lift must press neither of them.
	stage.lift(place);
	EXPECT_TRUE(grid.pressed.empty());
}

TEST(SlidingGrid, CancelledDragGoesBackToItsPage) {
	Stage stage;
	Grid grid(21);
	stage.press(kBesideCells);
	stage.drag(kBesideCells + Vec2(-100.0f, 0.0f));
	stage.drag(kBesideCells + Vec2(-200.0f, 0.0f));
	// Without the cancelling, 200 units would have turned the page. The tap at the end shows that
	// no finger is left holding the grid.
	EventDispatcher::get().touchCancelled(0);
	stage.run(kAfterMove);
	EXPECT_EQ(grid.grid->getCurrentPage(), 0);
	EXPECT_EQ(grid.grid->position(), Vec2());
	EXPECT_TRUE(grid.pressed.empty());
	stage.tap(grid.cell(2));
	EXPECT_EQ(grid.pressed, std::vector<int>{2});
}

TEST(SlidingGrid, AnotherMoveTakesOverFromARunningOne) {
	Stage stage;
	Grid grid(40);
	grid.grid->gotoPage(4);
	stage.run(0.1f);
	grid.grid->gotoPage(2);
	stage.run(kAfterMove);
	// If the first move went on as well, the grid would end at or drift towards -2400.
	EXPECT_EQ(grid.grid->position(), Vec2(-800.0f, 0.0f));

	grid.grid->gotoPage(4);
	stage.run(0.1f);
	stage.press(kBesideCells);
	stage.drag(kBesideCells + Vec2(5.0f, 0.0f));
	stage.drag(kBesideCells + Vec2(50.0f, 0.0f));
	stage.run(kAfterMove);
	// The grid is held 50 units from the fourth page's place, -3 * 800 = -2400, though the glide
	// there was cut short. Running the clock must not move it on.
	EXPECT_EQ(grid.grid->position(), Vec2(-2400.0f + 50.0f, 0.0f)) << "the finger holds the grid";
}

TEST(SlidingGrid, DisabledCellIsNeverPressed) {
	Stage stage;
	Grid grid(10);
	static_cast<MenuItem*>(grid.cell(0))->setEnabled(false);
	stage.tap(grid.cell(0));
	EXPECT_TRUE(grid.pressed.empty());
}

TEST(SlidingGrid, PlacesPageLabels) {
	struct Case {
		bool vertical;
		int page;
		bool above;
		Vec2 place;
	};
	// A caption sits 110 above or below the page's centre: 225 + 110 = 335. Page 3 is centred at
	// 400 + 2 * 800 = 2000, and page 9 of three falls back to it. Down the window page 2 gives 225
	// - 450 + 110 = -115.
	constexpr Case kCases[] = {{false, 1, true, {400.0f, 335.0f}},
	                           {false, 3, false, {2000.0f, 115.0f}},
	                           {false, 9, true, {2000.0f, 335.0f}},
	                           {true, 2, true, {400.0f, -115.0f}}};
	Stage stage;
	for (const Case& c : kCases) {
		const Grid grid(21, c.vertical);
		auto caption = Node::create();
		caption->setContentSize({50.0f, 20.0f});
		grid.grid->setPageLabel(c.page, caption, c.above);
		EXPECT_EQ(caption->position(), c.place);
	}
}
