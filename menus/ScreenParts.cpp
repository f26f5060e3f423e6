/*
 * Builds and styles small pieces for menu screens and sets them in motion. No state is kept here:
 * callers hold the nodes and pass them back in, as when the label from alertLabel() goes on to
 * glideAlert(). Positions and widths are worked out at the time of the call and don't follow later
 * changes of the window.
 */
#include "menus/ScreenParts.h"

#include "engine/core/Log.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace menus {

namespace {

constexpr int kHomeButtonZ = 524;
constexpr float kWobbleDegrees = 3.0f;
constexpr float kWobbleSeconds = 0.8f;
constexpr Colour kTitleOutline{20, 20, 255, 100};
constexpr float kSpareWidth = 0.98f; // of a line, as letters don't shrink quite evenly

} // namespace

Ref<Action> wobble(float restSeconds) {
	// A round takes 0.8 + 0.8 seconds of turning plus the rest. Both turns aim at fixed angles, so
	// rounds don't add up to a drift.
	return repeatForever(
		sequence({easeInOut(rotateTo(kWobbleSeconds, -kWobbleDegrees), 2.0f),
	              easeInOut(rotateTo(kWobbleSeconds, kWobbleDegrees), 2.0f), delay(restSeconds)}));
}

MenuItem* addHomeButton(Node* screen, MenuItem::Callback callback) {
	const Ref<MenuItem> home =
		SpriteMenuItem::withFrames("btn_home.png", "btn_home_pres.png", std::move(callback));
	const Rect visible = Director::get().visibleRect();
	const Size size = home->contentSize();
	home->setPosition(visible.maxX() - 2.0f * size.width, visible.maxY() - size.height);
	const Ref<Menu> menu = Menu::create({home});
	// The button was placed in the screen's coordinates, so its menu has to sit at the origin.
	menu->setPosition(0.0f, 0.0f);
	screen->addChild(menu, kHomeButtonZ);
	// The menu owns the button from here on; this pointer is good only as long as the menu lives.
	return home.get();
}

void styleTitle(Label* label) {
	label->setAlignment(HorizontalAlignment::Centre);
	label->setOutline(kTitleOutline, 2.0f);
	label->setShadow(kBlack, {0.5f, -0.5f}, 0.0f);
	label->setTextColour(kWhite);
}

void fitOnOneLine(Label* label, float fontSize, float width) {
	label->setFontSize(fontSize);
	const Ref<Label> line = Label::create("", "", 0.0f);
	line->copyTextFrom(*label);
	// Measured without a box, as the label's own box could wrap the text and hide its full width.
	line->setBox(0.0f, 0.0f);
	if (line->contentSize().width > width)
		label->setFontSize(kSpareWidth * fontSize * width / line->contentSize().width);
}

Ref<Label> alertLabel(float boxHeight, float y) {
	const Ref<Label> label = Label::create("Share", "fonts/arial.ttf", 22.0f);
	label->setAlignment(HorizontalAlignment::Centre);
	const float width = Director::get().windowSize().width;
	label->setBox(width * 0.5f, boxHeight);
	label->setPosition(width * -0.5f, y);
	label->setOutline(kBlack, 2.0f);
	label->setTextColour(kWhite);
	return label;
}

void glideAlert(Label* label, const std::string& text) {
	const float groundHeight =
		Sprite::withFrame("gameplay/level_backgrounds/1/ground_01.png")->contentSize().height;
	const float width = Director::get().windowSize().width;
	// Both moves end at this height, whatever height the label was created with.
	const float y = groundHeight * 0.25f;
	label->setText(text);
	log("status message share %s", text.c_str());
	label->runAction(sequence({easeElasticInOut(moveTo(3.0f, {width * 0.5f, y}), 0.3f), delay(2.25f),
	                           easeElasticInOut(moveTo(3.0f, {width * -0.5f, y}), 0.3f)}));
}

} // namespace menus
