/*
 * Drives a horizontal list with simulated fingers and checks its events, its scroll offset and its
 * pixels. The item callback records each event with the item's tag, and a listener on the
 * background counts the touches that the list lets through. The offset is 0 at the start and falls
 * as the list scrolls on: ten items of 100 units in a list 400 wide end at -600. Tests call fill()
 * first, then press, drag and lift through the stage, letting time run where the list moves by
 * itself.
 */
#include "engine/scene/Layer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kItemWidth = 100.0f;
// The list spans x 200 to 600 and y 185 to 265, so the first item covers 200 to 300 and has its
// centre at 250.
constexpr Vec2 kFirstItem{250.0f, 225.0f}; // in a list of 400 x 80 in the middle of the screen

/// A list of plain items that writes down its events, with a listener behind it.
class List : public testing::Test {
protected:
	List() {
		list->setBounces(true);
		list->setContentSize({400.0f, 80.0f});
		list->setPosition(400.0f, 225.0f);
		// The selected item is read without a null check, so an event must come while the item is
		// still selected. The tests expect event 0 for a press and 1 for a completed tap.
		list->setItemCallback([this](ListView* sender, ListView::ItemEvent event) {
			events.emplace_back(static_cast<int>(event), sender->selectedItem()->tag());
		});
		auto behind = makeRef<TouchListener>();
		behind->began = [this](const Touch&, const TouchEvent&) {
			++touchesBehind;
			return false;
		};
		auto scene = Scene::create();
		const Ref<ColourLayer> background = ColourLayer::create({24, 44, 92});
		EventDispatcher::get().addListener(behind, background.get());
		// Added before the list, so that it lies behind it.
		scene->addChild(background);
		scene->addChild(list);
		Director::get().runScene(scene);
	}

	// Appends to what is there and counts the tags from 0 again, so a test that refills the list
	// removes the old items first.
	void fill(int count) {
		for (int i = 0; i < count; ++i) {
			auto item = Layout::create();
			item->setContentSize({kItemWidth, 60.0f});
			item->setTouchEnabled(true);
			item->setTag(i);
			auto text = Text::create(std::to_string(i), "Arial", 40.0f);
			text->setPosition(item->contentSize().centre());
			item->addChild(text);
			list->addItem(item);
		}
		// Gives the items their places at once, so that a test can touch them without letting a
		// frame pass.
		list->layOutItems();
	}

	using Events = std::vector<std::pair<int, int>>; // what, and the item's tag
	Stage stage;
	Ref<ListView> list = ListView::create();
	Events events;
	int touchesBehind = 0;
};

} // namespace

TEST_F(List, TapSelects) {
	fill(10);
	stage.press(kFirstItem + Vec2(kItemWidth, 0.0f));
	EXPECT_TRUE(list->isTouched());
	EXPECT_EQ(events, (Events{{0, 1}}));
	// A finger that wanders by 5 and 3 units still taps: the second event comes and the offset
	// stays exactly 0.
	stage.drag(kFirstItem + Vec2(kItemWidth + 5.0f, 3.0f));
	stage.lift(kFirstItem + Vec2(kItemWidth + 5.0f, 3.0f));
	EXPECT_EQ(events, (Events{{0, 1}, {1, 1}}));
	EXPECT_FALSE(list->isTouched());
	EXPECT_EQ(list->scrollOffset(), 0.0f);
}

TEST_F(List, DragScrollsAndNeverSelects) {
	fill(10);
	stage.swipe({kFirstItem, kFirstItem + Vec2(-80.0f, 0.0f)}, 0.2f);
	const float lifted = list->scrollOffset();
	// The bound is below the 80 units of the swipe, as a small movement doesn't scroll yet.
	EXPECT_LT(lifted, -60.0f);
	stage.run(0.3f);
	EXPECT_LT(list->scrollOffset(), lifted - 20.0f) << "it runs on";
	stage.run(5.0f);
	const float rested = list->scrollOffset();
	stage.run(1.0f);
	EXPECT_EQ(list->scrollOffset(), rested);

	// There and back is no tap, nor is a finger that slips off the list.
	stage.swipe({kFirstItem, kFirstItem + Vec2(50.0f, 0.0f), kFirstItem});
	stage.swipe({kFirstItem, kFirstItem + Vec2(0.0f, 150.0f)});
	// The events of all three swipes are still in the list; each may be a press, but none a tap.
	for (const auto& [event, item] : events)
		EXPECT_EQ(event, 0) << item;
}

TEST_F(List, SpringsBackFromBeyondItsEnds) {
	fill(10);
	for (const float direction : {1.0f, -1.0f}) {
		// Five swipes of 190 units make 950, more than the 600 between the two ends, so the finger
		// pulls beyond the end whatever the offset was before.
		for (int i = 0; i < 5; ++i)
			stage.swipe({Vec2(400.0f, 225.0f), Vec2(400.0f + 190.0f * direction, 225.0f)}, 0.1f);
		stage.run(3.0f);
		EXPECT_EQ(list->scrollOffset(), direction > 0.0f ? 0.0f : 400.0f - 10.0f * kItemWidth);
	}
	// The last round left the list at its far end. Without bouncing, a pull of 100 units more
	// mustn't move it even while the finger is down.
	list->setBounces(false);
	stage.press({400.0f, 225.0f});
	stage.drag({300.0f, 225.0f});
	EXPECT_EQ(list->scrollOffset(), 400.0f - 10.0f * kItemWidth);
	stage.lift({300.0f, 225.0f});
}

TEST_F(List, AFingerThatRestsGivesWayToTheNext) {
	fill(10);
	const Vec2 secondItem = kFirstItem + Vec2(kItemWidth, 0.0f);
	stage.press(kFirstItem, 1);
	stage.press(secondItem, 2);
	// The second finger has taken over, so the first neither scrolls by dragging nor selects by
	// lifting. Neither of them reaches the background.
	stage.drag(kFirstItem + Vec2(-50.0f, 0.0f), 1);
	EXPECT_EQ(list->scrollOffset(), 0.0f);
	stage.lift(secondItem, 2);
	stage.lift(kFirstItem, 1);
	EXPECT_EQ(events, (Events{{0, 0}, {0, 1}, {1, 1}}));
	EXPECT_EQ(touchesBehind, 0);
}

TEST_F(List, CancelledTouchSelectsNothing) {
	fill(10);
	stage.press(kFirstItem);
	EventDispatcher::get().touchCancelled(0);
	EXPECT_FALSE(list->isTouched());
	EXPECT_EQ(events, (Events{{0, 0}}));
	stage.tap(kFirstItem);
	// One event from the cancelled press and two from the tap.
	EXPECT_EQ(events.size(), 3u);
}

TEST_F(List, TakesTouchesInsideItself) {
	fill(10);
	// The three taps miss the list by 10 units on the left, 10 on the right and 5 at the top, and
	// the background gets each of them.
	stage.tap(Vec2(190.0f, 225.0f));
	stage.tap(Vec2(610.0f, 225.0f)); // where the fifth item would be
	stage.tap(Vec2(400.0f, 270.0f));
	EXPECT_TRUE(events.empty());
	EXPECT_EQ(touchesBehind, 3);

	stage.tap(kFirstItem);
	EXPECT_EQ(touchesBehind, 3);
	EXPECT_EQ(events, (Events{{0, 0}, {1, 0}}));

	list->setVisible(false);
	stage.tap(kFirstItem);
	EXPECT_EQ(events.size(), 2u);
}

TEST_F(List, MayBeRebuiltByItsOwnEvents) {
	fill(3);
	list->setItemCallback([this](ListView* sender, ListView::ItemEvent event) {
		events.emplace_back(static_cast<int>(event), sender->selectedItem()->tag());
		// The tag has to be read before this, since the list has no selected item once its items
		// are gone. The lift that follows then finds nothing to report.
		sender->removeAllItems();
		fill(2);
	});
	stage.tap({400.0f, 225.0f});
	EXPECT_EQ(events, (Events{{0, 1}})) << "the item that was pressed is gone";
	EXPECT_EQ(list->selectedItem(), nullptr);
	EXPECT_EQ(list->items().size(), 2u);
}

TEST_F(List, ScrollsToAnItem) {
	// The order matters: -1 is tried at -300, which is neither end, so a jump to either would
	// show. Item 9 would need -900 but stops at -600, where the last item touches the right edge.
	constexpr std::pair<int, float> kOffsets[] = {
		{3, -300.0f}, {-1, -300.0f}, {9, -600.0f}, {10, -600.0f}, {0, 0.0f}};
	fill(10);
	for (const auto& [index, offset] : kOffsets) {
		list->scrollToItem(index);
		stage.run(1.1f);
		EXPECT_FLOAT_EQ(list->scrollOffset(), offset) << index;
	}
}

TEST_F(List, BeginsAnewWhenItIsFilledAnew) {
	fill(10);
	list->scrollToItem(5, 0.0f);
	// Starts a gradual scroll that is still under way when the items go; it mustn't move the new
	// ones.
	list->scrollToItem(8);
	list->removeAllItems();
	fill(10);
	stage.run(1.5f);
	EXPECT_EQ(list->scrollOffset(), 0.0f);
}

TEST_F(List, FadesWhereMoreFollowsAndShowsHowMuch) {
	fill(10);
	// A white cover gives each item a known red of 255, against 24 for the background.
	for (const Ref<Widget>& item : list->items()) {
		auto white = ColourLayer::create(kWhite);
		white->setContentSize({kItemWidth, 60.0f});
		item->addChild(white);
	}
	list->setEdgeFade(20.0f);
	list->setScrollBar({7.0f, 3.0f});
	std::vector<std::uint8_t> pixels;
	const auto red = [&](Vec2 point) { // of the picture, at two pixels a unit
		// Rows count from the top and y from the bottom: y 225 is row 450 of 900. Each pixel has
		// four bytes, the first of them red.
		return pixels[(static_cast<std::size_t>(900.0f - 2.0f * point.y) * 1600 +
		               static_cast<std::size_t>(2.0f * point.x)) *
		              4];
	};
	constexpr float kY = 225.0f;
	constexpr float kBarY = 190.0f;
	pixels = stage.draw();
	EXPECT_EQ(red({201.0f, kY}), 255) << "nothing comes before the first item";
	EXPECT_EQ(red({575.0f, kY}), 255);
	// Ten units from the right edge is the middle of the 20-unit fade, so item and background mix
	// half and half, about 139.
	EXPECT_NEAR(red({590.0f, kY}), (255 + 24) / 2, 10);
	EXPECT_LT(red({599.0f, kY}), 50);
	// The items cover y 195 to 255, so at y 190 there is just the bar or the background.
	EXPECT_GT(red({210.0f, kBarY}), 100);
	EXPECT_EQ(red({590.0f, kBarY}), 24);

	list->scrollToItem(9, 0.0f);
	pixels = stage.draw();
	EXPECT_LT(red({201.0f, kY}), 50);
	EXPECT_EQ(red({599.0f, kY}), 255);
	EXPECT_GT(red({590.0f, kBarY}), 100);
	EXPECT_EQ(red({210.0f, kBarY}), 24);
}

TEST_F(List, ShowsWhatLiesInsideItself) {
	list->setItemGap(10.0f);
	fill(10);
	list->scrollToItem(2, 0.0f);

	auto clouds = ListView::create();
	clouds->setContentSize({300.0f, 80.0f});
	clouds->setPosition(400.0f, 325.0f);
	auto button = Button::create("res/layer_cloud_selected.png");
	button->setTitle("Burmese \n မြန်မာ");
	auto model = Layout::create();
	model->setBackgroundImage("res/grid_bg.png");
	model->setContentSize(button->contentSize());
	button->setPosition(model->contentSize().centre());
	button->setName("cloud");
	model->addChild(button);
	clouds->setItemModel(model);
	for (int i = 0; i < 3; ++i)
		clouds->addItem(clouds->cloneItemModel());
	// A clone must carry the model's children along with their names and titles.
	EXPECT_EQ(static_cast<Button*>(clouds->items()[2]->childNamed("cloud"))->titleLabel()->text(),
	          "Burmese \n မြန်မာ");
	// The scene is local to the fixture's constructor, so the director is asked for it.
	Director::get().runningScene()->addChild(clouds);
	stage.run(0.1f);
	EXPECT_GT(stage.screenshot("lists"), 100);
}
