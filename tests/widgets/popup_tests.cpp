/*
 * Checks a modal popup: its layout, its opening movement, and that it keeps touches from the
 * screen behind. The fixture puts a button over the whole window and counts its presses, so a
 * touch that leaks through shows up in pressesBehind. Tests that tap a popup button first let the
 * popup grow to its full size. The callback is set apart from the buttons and gets the pressed
 * item, known by its tag.
 */
#include "app/GameManager.h"
#include "engine/files/Files.h"
#include "engine/scene/Scene.h"
#include "tests/support/Stage.h"
#include "widgets/PopupLayer.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kAfterPopIn = 0.3f; // seconds
constexpr int kYes = 1;
constexpr int kNo = 2;

/// A button that covers the whole screen, and a popup over it.
class Popup : public testing::Test {
protected:
	Popup() {
		// Set before the background is fetched, as images are looked up in these folders.
		Files::get().setSearchFolders({"res"});
		scene = Scene::create();
		if (const Ref<Sprite> background = GameManager::getInstance()->getScaledBackgroundImageForLayer()) {
			background->setPosition(400.0f, 225.0f);
			scene->addChild(background);
		}
		auto everywhere = makeRef<MenuItem>([this](MenuItem*) { ++pressesBehind; });
		everywhere->setContentSize({800.0f, 450.0f});
		scene->addChild(Menu::create({everywhere}));
		Director::get().runScene(scene);
	}

	// Parts come first and the final height last, since the height is computed from the title,
	// text and buttons already added. The first size mainly gives the width.
	Ref<PopupLayer> show(const std::vector<std::string>& buttons) {
		const Ref<PopupLayer> popup = PopupLayer::create("popup_bg_white.png");
		popup->setAnchorCounts(true);
		popup->setContentSize({250.0f, 80.0f});
		popup->setTitle("Exit App?", 20);
		popup->setContentText("\nAre you sure you want to close the app?\n", 12, 10, 10);
		// Tags count from 1 in the order given, which is what kYes and kNo rely on.
		for (std::size_t i = 0; i < buttons.size(); ++i)
			popup->addButton("cell_bg_white.png", "cell_bg_white.png", buttons[i], static_cast<int>(i) + 1);
		popup->setContentSize({250.0f, static_cast<float>(popup->getLayerFinalHeightBasedOnAllComponents())});
		popup->setPosition(400.0f, 225.0f);
		scene->addChild(popup, 10);
		return popup;
	}

	Stage stage;
	Ref<Scene> scene;
	int pressesBehind = 0;
};

} // namespace

TEST_F(Popup, StacksItsPartsAndPopsIn) {
	const auto popup = show({"Yes, Close App", "No"});
	// Each label's height is cut to a whole number before adding, so the sum matches the popup's
	// whole-number height.
	const int texts = static_cast<int>(popup->getLabelTitle()->contentSize().height) +
	                  static_cast<int>(popup->getLabelContentText()->contentSize().height);
	EXPECT_EQ(popup->getLayerFinalHeightBasedOnAllComponents(), 100 + texts);
	const auto& buttons = popup->getMenuButton()->children();
	// Buttons stack from the bottom with the last one lowest: their centres are at 22.5 and 57.5,
	// 35 apart.
	EXPECT_EQ(popup->getMenuButton()->position().y + buttons[1]->position().y, 10.0f + 12.5f);
	EXPECT_EQ(popup->getMenuButton()->position().y + buttons[0]->position().y, 45.0f + 12.5f);
	stage.run(0.02f);
	// The popup has barely begun to grow here, so it must start small and not at full size.
	EXPECT_LT(popup->scaleX(), 0.5f);
	stage.run(kAfterPopIn);
	EXPECT_FLOAT_EQ(popup->scaleX(), 1.0f);
	EXPECT_GT(stage.screenshot("popup"), 200);
}

TEST_F(Popup, CallsOnceAndGoes) {
	std::vector<int> pressed;
	const auto popup = show({"Yes, Close App", "No"});
	popup->setOptionButtonsCallback([&](MenuItem* sender) { pressed.push_back(sender->tag()); });
	stage.run(kAfterPopIn);
	stage.tap(popup->getMenuButton()->childWithTag(kNo));
	EXPECT_EQ(pressed, std::vector<int>{kNo});
	EXPECT_EQ(popup->parent(), nullptr);
	stage.tap(Vec2{100.0f, 100.0f});
	// Exactly one press also proves that the tap on the popup's own button did not go through to
	// the one behind.
	EXPECT_EQ(pressesBehind, 1) << "the screen behind is free again";
}

TEST_F(Popup, LetsNoTouchThrough) {
	const auto popup = show({"Yes, Close App"});
	stage.run(0.02f);
	stage.tap(Vec2{100.0f, 100.0f}); // beside the popup, which is small yet
	stage.run(kAfterPopIn);
	stage.tap(Vec2{100.0f, 100.0f});
	// Two fingers overlap, and the second is lifted first. Neither may reach the button behind, so
	// the popup has to hold more than one touch.
	stage.press({20.0f, 20.0f}, 1);
	stage.press({780.0f, 20.0f}, 2);
	stage.lift({780.0f, 20.0f}, 2);
	stage.lift({20.0f, 20.0f}, 1);
	stage.tap(popup->getMenuButton()->childWithTag(kYes));
	EXPECT_EQ(pressesBehind, 0);
	EXPECT_NE(popup->parent(), nullptr) << "without a callback a press does nothing";
}

TEST_F(Popup, TakesTheScreenFromAFingerThatWasThereBefore) {
	// This finger has already pressed the button behind. The popup has to take that touch away, or
	// the lift would count as a press.
	stage.press({100.0f, 100.0f}, 1);
	show({"No"});
	stage.run(kAfterPopIn);
	stage.lift({100.0f, 100.0f}, 1);
	EXPECT_EQ(pressesBehind, 0);
}

TEST_F(Popup, KeepsALongTitleOnItsButton) {
	const auto popup = show({"Close the app and go back to the phone's first screen at once"});
	const Node* button = popup->getMenuButton()->childWithTag(kYes);
	// The title is the button's last child. It has to fit with nearly 10 units of width to spare.
	const Ref<Node> title = button->children().back();
	EXPECT_LE(title->contentSize().width, button->contentSize().width - 9.9f);
	EXPECT_LE(title->contentSize().height, button->contentSize().height);
}
