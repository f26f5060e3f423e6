/*
 * Checks how the grid cuts its area into slots and how it scales, centres, finds and releases the
 * widgets in them. Row 0 is the top row while y grows upwards, so the first row has the higher y.
 * Slots follow from rows, columns, gap and content size, and a change to any of these fits the
 * widgets anew. The grid is used by itself here, without a scene or a running clock.
 */
#include "tests/support/Stage.h"
#include "widgets/GridView.h"

#include <gtest/gtest.h>

using namespace engine;
using gridview::GridView;
using gridview::Position;

namespace {

Ref<GridView> gridOf(unsigned int rows, unsigned int cols, float gap, Size size) {
	auto grid = GridView::create(rows, cols, gap);
	grid->setContentSize(size);
	return grid;
}

Ref<Widget> widgetOf(float width, float height) {
	auto widget = makeRef<Widget>();
	widget->setContentSize({width, height});
	return widget;
}

} // namespace

TEST(GridView, DividesItselfIntoSlots) {
	struct Case {
		unsigned int rows, cols;
		float gap;
		Size size;
		Position position;
		Rect area;
	};
	// The gaps come off first and the rest is divided and rounded: (320 - 2 * 10) / 3 = 100. With
	// a gap of 5, (300 - 5) / 2 = 147.5 becomes 148, so the second column starts at 148 + 5 = 153.
	// A third of 100 becomes 33, and the third column starts at 66.
	const Case cases[] = {
		{2, 3, 10, {320, 210}, {0, 0}, {0, 110, 100, 100}},
		{2, 3, 10, {320, 210}, {1, 2}, {220, 0, 100, 100}},
		{2, 2, 5, {300, 200}, {0, 0}, {0, 103, 148, 98}},
		{2, 2, 5, {300, 200}, {0, 1}, {153, 103, 148, 98}},
		{2, 2, 5, {300, 200}, {1, 1}, {153, 0, 148, 98}},
		{1, 3, 0, {100, 50}, {0, 2}, {66, 0, 33, 50}},
		{0, 0, 5, {100, 50}, {0, 0}, {0, 0, 0, 0}},
	};
	for (const Case& c : cases) {
		const auto grid = gridOf(c.rows, c.cols, c.gap, c.size);
		const Rect area = grid->get_slot_area(c.position);
		EXPECT_EQ(area.size, c.area.size) << c.rows << " x " << c.cols;
		// Without rows only the empty size is promised, not where the area lies.
		if (c.rows > 0) {
			EXPECT_EQ(area.origin, c.area.origin) << c.rows << " x " << c.cols;
		}
	}
}

TEST(GridView, FitsItsComponents) {
	const auto grid = gridOf(2, 3, 10, {320, 210});
	const auto wide = widgetOf(50, 25);
	grid->set_component({0, 1}, wide.get());
	// The slot is 100 x 100 and the smaller ratio wins: 100 / 50 = 2 against 100 / 25 = 4. The
	// widget sits at the slot's centre, 110 + 50 = 160 both ways.
	EXPECT_FLOAT_EQ(wide->scaleX(), 2.0f);
	EXPECT_EQ(wide->position(), Vec2(160, 160));
	grid->setContentSize({170, 110});
	EXPECT_FLOAT_EQ(wide->scaleX(), 1.0f);
	// Without gaps a slot is 170 / 3 wide, rounded to 57.
	grid->set_gap(0);
	EXPECT_FLOAT_EQ(wide->scaleX(), 57.0f / 50.0f);
	const auto empty = widgetOf(0, 0);
	grid->set_component({0, 0}, empty.get());
	EXPECT_FLOAT_EQ(empty->scaleX(), 1.0f) << "nothing to scale";
}

TEST(GridView, FindsSlotsAndComponents) {
	const auto grid = gridOf(2, 2, 0, {200, 200});
	const auto widget = widgetOf(100, 50);
	grid->set_component({0, 1}, widget.get());
	EXPECT_EQ(grid->get_slot(Vec2(100, 100)), Position(0, 0)) << "a shared corner belongs to the upper left";
	EXPECT_EQ(grid->get_slot(Vec2(150, 50)), Position(1, 1));
	EXPECT_FALSE(grid->get_slot(Vec2(201, 50)));
	// An empty predicate matches no slot and must not be called.
	EXPECT_FALSE(grid->get_slot(GridView::PositionPredicate()));
	EXPECT_EQ(grid->get_component(Vec2(150, 150)), widget.get());
	// The widget is 50 high and centred in a slot from y = 100 to 200, so it covers 125 to 175.
	// The point 190 is in the slot but misses it.
	EXPECT_EQ(grid->get_component(Vec2(150, 190)), nullptr) << "beside the component";
	EXPECT_EQ(grid->get_component(Vec2(50, 50)), nullptr);
	EXPECT_EQ(grid->get_component(Position(2, 0)), nullptr);
	EXPECT_FALSE(gridOf(2, 2, 10, {210, 210})->get_slot(Vec2(105, 50))) << "in the gap";
	EXPECT_FALSE(Position(Position::kNone, 0));

	int slots = 0;
	int filled = 0;
	// Empty slots are visited too, with a null component.
	grid->Iterate([&](Position, Widget* component) {
		++slots;
		filled += component != nullptr;
	});
	EXPECT_EQ(slots, 4);
	EXPECT_EQ(filled, 1);
}

TEST(GridView, ChangesItsDimensions) {
	const auto grid = gridOf(3, 3, 0, {300, 300});
	for (const Position& position : grid->positions())
		grid->set_component(position, widgetOf(10, 10).get());
	Widget* const kept = grid->get_component(Position(1, 1));
	grid->set_dimension(2, 2);
	// Shrinking from nine slots to four drops the five widgets outside, and the kept one grows to
	// its new slot of 150, a scale of 15.
	EXPECT_EQ(grid->children().size(), 4u);
	EXPECT_EQ(grid->get_component(Position(1, 1)), kept);
	EXPECT_FLOAT_EQ(kept->scaleX(), 15.0f);
	grid->set_dimension(4, 5);
	EXPECT_EQ(grid->get_component(Position(1, 1)), kept);
	EXPECT_EQ(grid->get_component(Position(3, 4)), nullptr);
	// Zero rows mean no slots, even with two columns, so every widget goes.
	grid->set_dimension(0, 2);
	EXPECT_TRUE(grid->children().empty());
}

TEST(GridView, HoldsAWidgetInOneSlot) {
	const auto grid = gridOf(2, 2, 0, {200, 200});
	const auto first = widgetOf(10, 10);
	const auto second = widgetOf(10, 10);
	grid->set_component({0, 0}, first.get());
	grid->set_component({0, 0}, second.get());
	EXPECT_EQ(first->parent(), nullptr);
	// Placing a widget that already has a slot moves it, and the old slot becomes empty.
	grid->set_component({1, 1}, second.get());
	EXPECT_EQ(grid->get_component(Position(0, 0)), nullptr);
	EXPECT_EQ(grid->get_component(Position(1, 1)), second.get());
	grid->set_component({7, 7}, first.get());
	EXPECT_EQ(first->parent(), nullptr) << "there is no such slot";
	// Null clears a slot.
	grid->set_component({1, 1}, nullptr);
	EXPECT_TRUE(grid->children().empty());
	grid->set_component({0, 1}, first.get());
	grid->RemoveAllComponents();
	EXPECT_EQ(first->parent(), nullptr);
	EXPECT_EQ(grid->get_component(Position(0, 1)), nullptr);
}
