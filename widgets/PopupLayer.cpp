/*
 * Builds a popup in two stages. Before it is shown, the setters and addButton make labels and
 * buttons from the popup's width, and only the buttons get a parent, their menu. On the first
 * entry onEnter places the texts from the top down and the menu at the bottom, then adds the panel
 * and what catches stray touches; each entry ends with the pop-in. A pressed button leads to
 * btnOptionCallBack, which runs the caller's callback and then removes the popup.
 */
#include "widgets/PopupLayer.h"

#include "app/GameManager.h"
#include "app/Scenery.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float kTextMargin = 10.0f;   // units that texts are narrower than the popup
constexpr float kButtonMargin = 30.0f; // the same for buttons
constexpr float kButtonHeight = 25.0f;
constexpr float kButtonTitleSize = 0.7f; // font size as a share of the button's height
constexpr int kVeilOpacity = 135;
constexpr int kUnseenOpacity = 1;

constexpr int kBackdropZ = 0;
constexpr int kPanelZ = 1;
constexpr int kTitleZ = 5;
constexpr int kContentZ = 6;
constexpr int kButtonsZ = 7;

Ref<Label> textOf(const std::string& text, const std::string& font, float fontSize, float width) {
	const Ref<Label> label = Label::create(text, font, fontSize);
	label->setTextColour(kBlack);
	// Anchored at the middle of the top edge, so that addTexts can stack the labels by their tops.
	label->setAnchor(0.5f, 1.0f);
	label->setBox(width, 0.0f);
	label->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	return label;
}

// A part that was never set counts as 0. Fractions are cut off, so 18.7 counts as 18.
int heightOf(const Node* node) {
	return node ? static_cast<int>(node->contentSize().height) : 0;
}

/// The game's background, hardly to be seen, or an empty node as large as the screen when there is none.
Ref<Node> screenCover() {
	Ref<Node> cover = GameManager::getInstance()->getScaledBackgroundImageForLayer();
	if (!cover) {
		cover = Node::create();
		cover->setAnchor(0.5f, 0.5f);
		cover->setContentSize(Director::get().visibleRect().size);
	}
	cover->setOpacity(kUnseenOpacity);
	return cover;
}

/// A picture stretched to a size without bending its corners.
Ref<Sprite> stretched(const std::string& fileName, Size size) {
	const Ref<Sprite> sprite = Sprite::withFile(fileName);
	const Size picture = sprite->contentSize();
	// The inset is held to half the target height, so that upper and lower corners don't overlap
	// on a low button: a picture of 60 by 30 at height 16 gives min(20, 10, 8) = 8.
	sprite->setNineSlice(std::min({picture.width / 3.0f, picture.height / 3.0f, size.height * 0.5f}));
	sprite->setContentSize(size);
	return sprite;
}

} // namespace

Ref<PopupLayer> PopupLayer::create(const std::string& bgImageName) {
	auto popup = makeRef<PopupLayer>();
	if (!popup->init())
		return nullptr;
	popup->setBgImageName(bgImageName);
	// Has to come before the next call, which reads this sprite's size.
	popup->setSpriteBackGround(Sprite::withFile(bgImageName).get());
	popup->setSprite9BackGround(stretched(bgImageName, popup->spriteBackGround->contentSize()).get());
	return popup;
}

bool PopupLayer::init() {
	if (!initWithColour(Colour(25, 255, 255, 0)))
		return false;
	// addButton and the sum of heights use the menu unchecked, so it has to exist before either is
	// called.
	menuButton = Menu::create();
	return true;
}

void PopupLayer::setTitle(const std::string& text, float fontSize) {
	labelTitle = textOf(text, "Arial", fontSize, contentSize().width - kTextMargin);
	labelTitle->setUnderline(true);
}

void PopupLayer::setContentText(const std::string& text, float fontSize, int padding, int spacing) {
	labelContentText = textOf(text, "fonts/arial.ttf", fontSize, contentSize().width - kTextMargin);
	labelContentText->setGlow(kWhite);
	contentPadding = padding;
	verticalSpacing = spacing;
}

bool PopupLayer::addButton(const std::string& normalImage, const std::string& selectedImage,
                           const std::string& title, int tag) {
	const Size size(contentSize().width - kButtonMargin, kButtonHeight);
	// The callback holds a bare `this`. The popup holds the menu and the menu its buttons, so a
	// counted reference here would close a cycle.
	const Ref<SpriteMenuItem> button =
		SpriteMenuItem::create(stretched(normalImage, size), stretched(selectedImage, size),
	                           [this](MenuItem* sender) { btnOptionCallBack(sender); });
	button->setTag(tag);

	// One line; a title that is too long for it gets smaller.
	const Ref<Label> label = Label::create(title, "Arial", kButtonTitleSize * size.height);
	label->setTextColour(kBlack);
	label->setPosition(size.centre());
	const float width = label->contentSize().width;
	// Scaled by the room there is over the room it takes: in a popup 200 wide the button is 170
	// and the title may take 160, so a title 200 wide at size 17.5 gets size 14.
	if (width > size.width - kTextMargin)
		label->setFontSize(label->fontSize() * (size.width - kTextMargin) / width);
	button->addChild(label);
	menuButton->addChild(button);
	return true;
}

int PopupLayer::getLayerFinalHeightBasedOnAllComponents() const {
	// The three spacings lie above the title, between the text and the menu's box, and at the edge
	// of that box; each button brings one more. With spacing 10, a title of 20, a text of 40 and
	// two buttons of 25 this makes 30 + 60 + 70 = 160.
	int height = 3 * verticalSpacing + heightOf(labelTitle.get()) + heightOf(labelContentText.get());
	for (const Ref<Node>& button : menuButton->children())
		height += heightOf(button.get()) + verticalSpacing;
	return height;
}

void PopupLayer::onEnter() {
	ColourLayer::onEnter();
	// On a later entry the parts are children already, so only the touches are cancelled and the
	// pop-in is played again.
	if (!isLaidOut) {
		isLaidOut = true;
		addTexts();
		addButtons();
		addPanel();
		addBackdrop();
	}
	EventDispatcher::get().cancelAllTouches(); // a button behind may be under a finger still
	popIn();
}

void PopupLayer::addTexts() {
	const Size size = contentSize();
	// Counts down from the height set on the popup, while addPanel uses the computed one. The two
	// have to agree, or the texts are out of place on the panel.
	float top = size.height - static_cast<float>(verticalSpacing);
	if (labelTitle) {
		labelTitle->setPosition(size.width * 0.5f, top);
		labelTitle->setUnderline(true);
		addChild(labelTitle, kTitleZ);
		top -= static_cast<float>(heightOf(labelTitle.get()));
	}
	if (labelContentText) {
		labelContentText->setPosition(size.width * 0.5f, top);
		addChild(labelContentText, kContentZ);
	}
}

void PopupLayer::addButtons() {
	int height = verticalSpacing;
	for (const Ref<Node>& button : menuButton->children())
		height += heightOf(button.get()) + verticalSpacing;
	menuButton->setContentSize({contentSize().width, static_cast<float>(height)});
	// With its centre at half its height, the menu's box stands on the popup's lower edge: a box
	// of 80 is centred at 40.
	menuButton->setPosition(contentSize().width * 0.5f, static_cast<float>(height / 2));
	menuButton->setAnchor(0.5f, 0.5f);
	menuButton->alignVertically(static_cast<float>(verticalSpacing));
	addChild(menuButton, kButtonsZ);
}

/// The panel, and behind it a veil over the whole screen: its background once more, in the same place.
void PopupLayer::addPanel() {
	const Size size(contentSize().width, static_cast<float>(getLayerFinalHeightBasedOnAllComponents()));
	if (const Ref<Sprite> veil = scenery::background()) {
		veil->setOpacity(kVeilOpacity);
		// The background's place is meant for the screen, but the veil becomes a child of the
		// popup, so it is converted. This has to happen before popIn, because a popup scaled to 0
		// has no usable inverse for it. Veil and panel share a Z, so the veil is added first to
		// lie behind.
		veil->setPosition(toNodeSpace(veil->position()));
		addChild(veil, kPanelZ);
	}
	const Ref<Sprite> panel = stretched(bgImageName, size);
	panel->setPosition(size.centre());
	addChild(panel, kPanelZ);
}

/// Takes the touches that miss the buttons, and those beside the popup while it pops in.
void PopupLayer::addBackdrop() {
	const Ref<MenuItem> backdrop = SpriteMenuItem::create(
		screenCover(), screenCover(), [this](MenuItem* sender) { dummyCallbackBgSwallowTouch(sender); });
	const Ref<Menu> menu = Menu::create({backdrop});
	menu->setContentSize(Director::get().visibleRect().size);
	menu->setAnchor(0.5f, 0.5f);
	menu->setPosition(contentSize().width * 0.5f,
	                  static_cast<float>(getLayerFinalHeightBasedOnAllComponents()) * 0.5f);
	addChild(menu, kBackdropZ);

	// The backdrop is a child and grows with the popup, so at scale 0 it covers nothing. This
	// listener doesn't look at the place of a touch and claims whatever reaches it.
	const auto beside = makeRef<TouchListener>();
	beside->swallowsTouches = true;
	beside->began = [](const Touch&, const TouchEvent&) { return true; };
	EventDispatcher::get().addListener(beside, this);
}

void PopupLayer::popIn() {
	// Vanishes at once, grows past its size, dips below it and settles at 1, in 0.22 seconds
	// altogether.
	runAction(
		sequence({scaleTo(0.0f, 0.0f), scaleTo(0.06f, 1.05f), scaleTo(0.08f, 0.95f), scaleTo(0.08f, 1.0f)}));
}

void PopupLayer::btnOptionCallBack(MenuItem* sender) {
	if (!optionButtonsCallback)
		return;
	// The callback may itself remove the popup, and removeFromParent below still needs it.
	const Ref<PopupLayer> keptAlive(this);
	// A copy, so that a callback that sets another one doesn't destroy the function that is
	// running.
	const OptionButtonsCallback callback = optionButtonsCallback;
	callback(sender);
	removeFromParent();
}
