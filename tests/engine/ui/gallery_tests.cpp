/*
 * Builds scenes of menus, widgets and action curves and saves each as a picture to be looked at.
 * The fixture loads a sprite sheet and puts a scene with a plain background on the director; the
 * tests add their nodes to that scene, let the stage run and take the screenshot. The checks in
 * code are coarse: a lower bound on what the screenshot call returns, an empty log, and the height
 * at which each action ends.
 */
#include "engine/render/DrawNode.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Actions.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Menu.h"
#include "engine/ui/Text.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr char kFont[] = "fonts/arial.ttf";
constexpr char kSheet[] = "LanguageAssets/Common_Assets/letters/menus_1";

class Gallery : public testing::Test {
protected:
	Gallery() {
		SpriteFrameCache::get().addSheet(std::string(kSheet) + ".plist", std::string(kSheet) + ".png");
		scene->addChild(ColourLayer::create({24, 44, 92}));
		Director::get().runScene(scene);
	}

	void write(const std::string& text, Vec2 position) {
		auto label = Label::create(text, kFont, 13.0f);
		label->setPosition(position);
		scene->addChild(label);
	}

	// Declared before the scene, so that it is constructed first and destroyed last: the scene is
	// created and released while the stage exists.
	Stage stage;
	Ref<Scene> scene = Scene::create();
};

Ref<Label> word(const std::string& text) {
	return Label::create(text, kFont, 26.0f);
}

std::vector<Ref<MenuItem>> oneOfEachKind() {
	const auto toggle = [](int index) {
		auto item =
			ToggleMenuItem::create({SpriteMenuItem::withFrames("btn_sound_on.png", "btn_sound_on.png", {}),
		                            SpriteMenuItem::withFrames("btn_sound_off.png", "btn_sound_off.png", {})},
		                           {});
		item->setSelectedIndex(index);
		return item;
	};
	return {SpriteMenuItem::withFrames("btn_home.png", "btn_home_pres.png", {}),
	        LabelMenuItem::create(word("Play"), {}), toggle(0), toggle(1)};
}

} // namespace

/// Menus and widgets, as they are and as they look under a finger: `widgets.png` of the screenshots folder.
TEST_F(Gallery, ShowsAllThatCanBePressed) {
	for (const bool isPressed : {false, true}) {
		const auto items = oneOfEachKind();
		auto menu = Menu::create(items);
		menu->setPosition(200.0f, isPressed ? 270.0f : 380.0f);
		menu->alignHorizontally(20.0f);
		scene->addChild(menu);
		for (const Ref<MenuItem>& item : items)
			item->setSelected(isPressed);

		auto button = Button::create("res/layer_cloud_non_selected.png", "res/layer_cloud_selected.png");
		button->setTitle("မြန်မာ");
		auto text = Text::create("Text", kFont, 26.0f);
		text->setZoomsWhenPressed(true);
		float x = 500.0f;
		// The braces need one element type, hence the conversions to Ref<Widget>. The button lands
		// at x 500 and the text at 650, left of the caption at 740.
		for (const Ref<Widget>& widget : {Ref<Widget>(button), Ref<Widget>(text)}) {
			widget->setPosition(x, menu->position().y);
			widget->setPressed(isPressed);
			scene->addChild(widget);
			x += 150.0f;
		}
		write(isPressed ? "pressed" : "usual", {740.0f, menu->position().y});
	}

	auto list = ListView::create();
	list->setContentSize({500.0f, 100.0f});
	list->setPosition(400.0f, 120.0f);
	list->setItemGap(12.0f);
	// Five items of 130 units and four gaps of 12 make 698, which is 198 more than the list is
	// wide, so a part stays out of view wherever it is scrolled.
	for (const char* name : {"one", "two", "three", "four", "five"}) {
		auto item = Layout::create();
		item->setContentSize({130.0f, 80.0f});
		item->setBackgroundImage("res/popup_bg_white.png");
		auto text = Text::create(name, kFont, 26.0f);
		text->label()->setTextColour({24, 44, 92});
		text->setPosition(item->contentSize().centre());
		item->addChild(text);
		list->addItem(item);
	}
	list->scrollToItem(2, 0.0f);
	scene->addChild(list);
	write("a list, cut off at its left edge", {400.0f, 50.0f});

	stage.run(0.5f);
	EXPECT_GT(stage.screenshot("widgets"), 1000);
	// GoogleTest evaluates the streamed message just when the check fails, so front() isn't called
	// on an empty log.
	EXPECT_TRUE(stage.log.empty()) << stage.log.front();
}

/// The height of a node over the time that it takes to rise: `actions.png` of the screenshots folder.
TEST_F(Gallery, ShowsHowActionsRun) {
	constexpr float kHeight = 100.0f; // units
	constexpr int kSteps = 60;
	// Each action takes one second and ends 100 units up, so that one chart and one final check
	// fit them all. The sequence lasts 0.3 + 0.4 + 0.3 seconds and climbs 60 + 40; the spline
	// passes 80 and 20 before its last point.
	const std::pair<const char*, Ref<Action>> actions[] = {
		{"move", moveBy(1.0f, {0.0f, kHeight})},
		{"ease in and out", easeInOut(moveBy(1.0f, {0.0f, kHeight}), 3.0f)},
		{"elastic ease", easeElasticInOut(moveBy(1.0f, {0.0f, kHeight}), 0.45f)},
		{"three jumps", jumpTo(1.0f, {0.0f, kHeight}, 50.0f, 3)},
		{"curve through points",
	     cardinalSplineTo(1.0f, {{}, {0.0f, 80.0f}, {0.0f, 20.0f}, {0.0f, kHeight}}, 0.0f)},
		{"sequence with a pause",
	     sequence({moveBy(0.3f, {0.0f, 60.0f}), delay(0.4f), moveBy(0.3f, {0.0f, 40.0f})})},
	};
	int cell = 0;
	for (const auto& [name, action] : actions) {
		// Three charts to a row, by integer division: cell 4 is in column 1 of row 1, with its
		// corner at (300, 70).
		const Vec2 corner(50.0f + 250.0f * static_cast<float>(cell % 3),
		                  280.0f - 210.0f * static_cast<float>(cell / 3));
		++cell;
		auto chart = DrawNode::create(1.0f);
		chart->setPosition(corner);
		chart->drawLine({}, {200.0f, 0.0f}, {255, 255, 255, 90});
		chart->drawLine({0.0f, kHeight}, {200.0f, kHeight}, {255, 255, 255, 90});
		scene->addChild(chart);
		write(name, corner + Vec2(100.0f, -30.0f));

		auto node = Node::create();
		scene->addChild(node);
		node->runAction(action);
		// Time runs first and the dot follows, so the steps count from 1: step 30 is drawn at x
		// 100 and step 60 at the right end, x 200.
		for (int step = 1; step <= kSteps; ++step) {
			stage.run(1.0f / kSteps);
			chart->drawDot({200.0f * static_cast<float>(step) / kSteps, node->position().y}, 2.5f,
			               {255, 200, 90});
		}
		// Sixty float steps of 1/60 need not add up to exactly one second, hence the tolerance.
		EXPECT_NEAR(node->position().y, kHeight, 0.01f) << name;
	}
	EXPECT_GT(stage.screenshot("actions"), 20);
}
