/*
 * Checks which menu item a finger selects and activates, how menus lay their items out, and what
 * happens when a menu is disabled, hidden or removed during a touch. Items made by the fixture
 * append their name to one string when activated, so that string shows which callbacks ran and in
 * what order. The items have bare nodes with a size for pictures, and touches are aimed at world
 * positions computed from the items, after the menu is in the scene and aligned.
 */
#include "engine/scene/Scene.h"
#include "engine/ui/Menu.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class MenuTest : public testing::Test {
protected:
	MenuTest() { Director::get().runScene(scene); }

	Ref<MenuItem> item(const std::string& name, Size size = {100.0f, 40.0f}) {
		const Ref<Node> picture = Node::create();
		picture->setContentSize(size);
		// The name is captured by copy, as the callback runs long after the parameter is gone.
		return SpriteMenuItem::create(picture, nullptr, [this, name](MenuItem*) { events += name; });
	}
	Ref<Menu> menuOf(const std::vector<Ref<MenuItem>>& items, int zOrder = 0) {
		const Ref<Menu> menu = Menu::create(items);
		scene->addChild(menu, zOrder);
		menu->alignVertically(10.0f);
		return menu;
	}
	static Vec2 centreOf(const Ref<MenuItem>& item) {
		// Goes through the item's own coordinates, so the result follows its position and scale
		// and those of its parents. Ask for it after the layout is done.
		return item->toWorldSpace(item->contentSize().centre());
	}

	std::string events; // outlives the stage, whose end may still write to it
	Stage stage;
	Ref<Scene> scene = Scene::create();
};

TEST_F(MenuTest, PressesTheItemUnderTheLiftingFinger) {
	const Ref<MenuItem> a = item("a");
	const Ref<MenuItem> b = item("b");
	const Ref<MenuItem> disabled = item("d");
	const Ref<MenuItem> hidden = item("h");
	const Ref<Menu> menu = menuOf({a, b, disabled, hidden});
	// Disabled and hidden after menuOf() has aligned all four. An item hidden earlier would get no
	// place of its own, and the tap on it could hit another.
	disabled->setEnabled(false);
	hidden->setVisible(false);

	stage.press(centreOf(a));
	EXPECT_TRUE(a->isSelected());
	stage.drag(centreOf(b));
	EXPECT_TRUE(b->isSelected() && !a->isSelected());
	stage.drag(centreOf(disabled));
	EXPECT_FALSE(b->isSelected() || disabled->isSelected());
	stage.drag(centreOf(b));
	stage.lift(centreOf(b));
	EXPECT_EQ(events, "b");
	EXPECT_FALSE(b->isSelected());

	stage.press(centreOf(a));
	stage.lift({0.0f, 0.0f});
	stage.tap(centreOf(disabled));
	stage.tap(centreOf(hidden));
	// A touch that begins beside the items isn't the menu's, even if it later moves onto one and
	// lifts there.
	stage.press({0.0f, 0.0f});
	stage.drag(centreOf(a));
	stage.lift(centreOf(a));
	EXPECT_EQ(events, "b");

	stage.press(centreOf(a), 1);
	// Disabling drops the touch in progress. Enabling the menu again before finger 1 lifts doesn't
	// bring it back.
	menu->setEnabled(false);
	EXPECT_FALSE(a->isSelected());
	stage.tap(centreOf(a));
	menu->setEnabled(true);
	stage.lift(centreOf(a), 1);
	scene->setVisible(false);
	stage.tap(centreOf(a));
	EXPECT_EQ(events, "b");
}

TEST_F(MenuTest, KeepsItsTouchesFromWhatLiesBelow) {
	const Ref<MenuItem> above = item("a");
	const Ref<MenuItem> below = item("b", {100.0f, 200.0f});
	menuOf({below}, 0);
	menuOf({above}, 1);
	stage.tap(centreOf(above));
	EXPECT_EQ(events, "a");
	// Both items have the same centre. 60 units up is outside the upper one, which reaches 20, and
	// inside the lower one, which reaches 100.
	stage.tap(centreOf(above) + Vec2(0.0f, 60.0f));
	EXPECT_EQ(events, "ab");
}

TEST_F(MenuTest, IsPressedOnceByTwoFingers) {
	const Ref<MenuItem> above = item("a");
	const Ref<MenuItem> below = item("b", {100.0f, 200.0f});
	menuOf({below}, 0);
	menuOf({above}, 1);
	const Vec2 place = centreOf(above);
	for (const int liftedFirst : {1, 2}) {
		events.clear();
		stage.press(place, 1);
		stage.press(place, 2);
		stage.lift(place, liftedFirst);
		// Lifts the other finger: 3 - 1 is 2 and 3 - 2 is 1. A "b" in the events would mean that
		// the second finger fell through to the menu below.
		stage.lift(place, 3 - liftedFirst);
		EXPECT_EQ(events, "a");
	}
}

TEST_F(MenuTest, AFingerThatRestsGivesWayToTheNext) {
	const Ref<MenuItem> a = item("a");
	const Ref<MenuItem> b = item("b");
	menuOf({a, b});
	stage.press(centreOf(a), 1);
	stage.press(centreOf(b), 2);
	// The second press takes the selection at once, and from then on the first finger can neither
	// move it nor activate anything.
	EXPECT_TRUE(b->isSelected() && !a->isSelected());
	stage.drag(centreOf(a), 1);
	stage.lift(centreOf(b), 2);
	stage.lift(centreOf(a), 1);
	EXPECT_EQ(events, "b");
}

TEST_F(MenuTest, WorksMirroredAndScaled) {
	const Ref<Layer> layer = Layer::create();
	scene->addChild(layer);
	layer->setScale(-1.0f, 1.0f);
	const Ref<MenuItem> a = item("a");
	const Ref<Menu> menu = Menu::create({a});
	layer->addChild(menu);
	menu->setPosition(0.0f, 0.0f);
	a->setPosition(60.0f, 30.0f);
	a->setScale(0.5f);
	// Mirrored about the middle of 800 units, x 60 becomes 740. At half scale the item reaches 25
	// units to each side, so a tap 20 away hits and one 30 away misses.
	stage.tap({800.0f - 60.0f - 20.0f, 30.0f});
	EXPECT_EQ(events, "a");
	stage.tap({800.0f - 60.0f - 30.0f, 30.0f});
	stage.tap({60.0f, 30.0f});
	EXPECT_EQ(events, "a");
}

TEST_F(MenuTest, AlignsVisibleItemsByTheirScaledSizes) {
	const Ref<MenuItem> large = item("a", {100.0f, 80.0f});
	const Ref<MenuItem> small = item("b", {50.0f, 40.0f});
	const Ref<MenuItem> hidden = item("c");
	large->setScale(0.5f);
	hidden->setVisible(false);
	const Ref<Menu> menu = menuOf({large, hidden, small});
	// Both visible items measure 50 x 40 after scaling. With a gap of 10 the column is 90 high,
	// which puts the centres at 25 and -25; in a row with a gap of 20 they are at -35 and 35. The
	// hidden item adds neither size nor gap.
	EXPECT_EQ(large->position(), Vec2(0.0f, 25.0f));
	EXPECT_EQ(small->position(), Vec2(0.0f, -25.0f));
	menu->alignHorizontally(20.0f);
	EXPECT_EQ(large->position(), Vec2(-35.0f, 0.0f));
	EXPECT_EQ(small->position(), Vec2(35.0f, 0.0f));
}

TEST_F(MenuTest, SurvivesItemsThatRemoveTheMenu) {
	const Ref<Node> picture = Node::create();
	picture->setContentSize({100.0f, 40.0f});
	Ref<Menu> menu = Menu::create();
	menu->addChild(SpriteMenuItem::create(picture, picture, [&](MenuItem* sender) {
		// Drops the test's last reference to the menu while its own item is being activated. The
		// sender is used afterwards, so it has to stay alive until the callback returns.
		menu->removeFromParent();
		menu = nullptr;
		events += sender->isEnabled() ? "x" : "";
	}));
	scene->addChild(menu);
	stage.tap(menu->toWorldSpace({}));
	stage.tap({400.0f, 225.0f});
	EXPECT_EQ(events, "x");
}

TEST_F(MenuTest, WorksAgainAfterItWasAway) {
	const Ref<MenuItem> a = item("a");
	const Ref<Menu> menu = menuOf({a});
	stage.press(centreOf(a));
	// The local reference keeps the menu alive outside the scene. Leaving ends the touch, so the
	// lift below activates nothing.
	menu->removeFromParent();
	EXPECT_FALSE(a->isSelected());
	stage.lift(centreOf(a));
	scene->addChild(menu);
	stage.tap(centreOf(a));
	EXPECT_EQ(events, "a");
}

TEST_F(MenuTest, ShowsTheRightPicture) {
	const Ref<Node> normal = Node::create();
	const Ref<Node> pressed = Node::create();
	const auto item = SpriteMenuItem::create(normal, pressed, nullptr);
	EXPECT_TRUE(normal->isVisible() && !pressed->isVisible());
	item->setSelected(true);
	EXPECT_TRUE(!normal->isVisible() && pressed->isVisible());
	// One node now serves both states and must stay visible while the item is selected, although
	// it is the normal picture, too.
	item->setPressedImage(normal);
	EXPECT_TRUE(normal->isVisible());
	EXPECT_EQ(pressed->parent(), nullptr);
	// There is no callback here, and activating the item must cope with that.
	item->activate();
}

TEST_F(MenuTest, TogglesThenCalls) {
	const Ref<MenuItem> on = item("wrong");
	const Ref<MenuItem> off = item("wrong", {60.0f, 60.0f});
	const Ref<ToggleMenuItem> toggle = ToggleMenuItem::create({on, off}, [this](MenuItem* sender) {
		// The index changes before the call: the first tap reports 1 and the second 0, which makes
		// "10". The callbacks of the inner items would add "wrong".
		events += std::to_string(static_cast<ToggleMenuItem*>(sender)->selectedIndex());
	});
	scene->addChild(Menu::create({toggle}));
	stage.tap(toggle.get());
	EXPECT_EQ(toggle->contentSize(), Size(60.0f, 60.0f));
	EXPECT_TRUE(off->isVisible() && !on->isVisible());
	stage.tap(toggle.get());
	EXPECT_EQ(events, "10");
	// With two items, 7 is out of range and leaves the selection as it was.
	toggle->setSelectedIndex(7);
	EXPECT_EQ(toggle->selectedItem(), on.get());
}

} // namespace
