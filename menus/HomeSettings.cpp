// The home screen's controls at its edges, and what its buttons do.

#include "app/Edition.h"
#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "app/VisibleRect.h"
#include "engine/core/Log.h"
#include "engine/platform/Platform.h"
#include "engine/platform/RatingPrompt.h"
#include "engine/platform/ShareSheet.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/HomeMenuTags.h"
#include "widgets/PopupLayer.h"

using namespace engine;

namespace {

// One above kTextMenuZ, so this menu is drawn over the text menu where the two meet.
constexpr int kSettingsMenuZ = 252;
constexpr int kSettingsMenuTag = 123;
// Worn by the button that hides the settings menu while the menu is hidden; see
// menuSettingsCallback().
constexpr int kHiddenSettingsTag = 124;
constexpr float kSettingsMenuGap = 20.0f;
constexpr int kTextMenuZ = 251;
constexpr float kTextMenuGap = 40.0f;
constexpr float kTextSize = 24.0f;
/// The text menu's lowest item stays above the category list.
constexpr float kCategoryListTop = 90.0f;

constexpr float kPopupWidth = 250.0f;
constexpr int kPopupZ = 11250;
constexpr int kPopupTag = 250;
constexpr int kYesCloseApp = 1;
constexpr int kNo = 2;

bool isAndroid() {
	return Platform::get().kind == PlatformKind::Android;
}

GameSoundManager* sounds() {
	return GameSoundManager::getInstance();
}

/// The look of something that is switched off.
Ref<Sprite> dimmed(const std::string& frame) {
	const Ref<Sprite> sprite = Sprite::withFrame(frame);
	sprite->runAction(tintBy(1.0f, 123, 123, 123));
	return sprite;
}

Ref<MenuItem> textItem(const std::string& text, int tag, MenuItem::Callback callback) {
	const Ref<Label> label = Label::create(text, "fonts/arial.ttf", kTextSize);
	label->setTextColour(kWhite);
	const Ref<MenuItem> item = LabelMenuItem::create(label, std::move(callback));
	item->setTag(tag);
	return item;
}

void share() {
	// The store page depends on the language, so this check has to come before storePageOf()
	// dereferences it.
	const LanguageModal* language = LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	if (!language) {
		log("There is no language to share");
		return;
	}
	ShareSheet::get().share({.text = "Checkout this Great App",
							 .title = "Download This APP NOW",
							 .image = "",
							 .link = storePageOf(*language)});
}

void toggleSound() {
	// Read once before the change, so that the log and the new value start from the same state.
	const bool isOn = sounds()->getControlSoundStatus();
	log("kButtonSoundTag ");
	log(isOn ? "all  sound on - make it off!" : "all  sound off - make it on!");
	sounds()->setSoundStatusTrunOn(!isOn);
}

void toggleMusic() {
	const bool isOn = sounds()->getPlayBgMusicStatus();
	log("kButtonBgTag ");
	// Logs the state that the next line brings about.
	log(isOn ? "currently bg music off!" : "currently bg music on!");
	sounds()->setBackgroundMusicStatusTrunOn(!isOn);
}

void openMakerPage() {
	// Tests the function itself first, since a platform may leave it unset.
	if (!Platform::get().openUrl || !Platform::get().openUrl(makerPageUrl))
		log("The maker's page can't be opened");
}

} // namespace

// Has to run before hideSettingsPopup(), which uses the settingsMenu pointer that is set on this
// path.
void GameHomeAutomatedScene::addSettingsControlButtons() {
	addSettingsMenu();
	addTextMenu();
	addPlayButton();
}

void GameHomeAutomatedScene::addSettingsMenu() {
	// The callback holds a bare pointer to the scene, so the items must not be used after the
	// scene is gone. As its children they normally go with it.
	const MenuItem::Callback pressed = [this](MenuItem* sender) { settingsPopupButtonCommonCallback(sender); };

	const auto sound = ToggleMenuItem::create(
		{SpriteMenuItem::withFrames("btn_sound_on.png", "btn_sound_on_pres.png", {}),
		 SpriteMenuItem::create(dimmed("btn_sound_off.png"), dimmed("btn_sound_off_pres.png"), {})},
		pressed);
	sound->setTag(kButtonSound);
	// Index 0 is the picture for on, index 1 the one for off, in the order of the list above.
	sound->setSelectedIndex(sounds()->getControlSoundStatus() ? 0 : 1);

	const auto music = ToggleMenuItem::create(
		{SpriteMenuItem::withFrames("btn_bg_music_on.png", "btn_bg_music_on.png", {}),
		 SpriteMenuItem::create(dimmed("btn_bg_music_off.png"), dimmed("btn_bg_music_off_pres.png"), {})},
		pressed);
	music->setTag(kButtonMusic);
	const bool musicIsOn = sounds()->getPlayBgMusicStatus();
	music->setSelectedIndex(musicIsOn ? 0 : 1);
	// The stored setting takes effect as soon as the menu is built, not only at the first press.
	if (musicIsOn)
		sounds()->playBackgroundMusicWithVolume(1.0f);
	else
		sounds()->stopBackgroundMusicForTracingScene();

	std::vector<Ref<MenuItem>> items = {sound, music};
	if (isAndroid())
		items.push_back(textItem("Exit APP", kButtonExit, pressed));

	const Rect visible = Director::get().visibleRect();
	const Size button = Sprite::withFrame("btn_bg_music_off_pres.png")->contentSize();
	const Ref<Menu> menu = Menu::create(items);
	menu->alignVertically(kSettingsMenuGap);
	// Counted in button sizes from the lower right corner: a button of 40 by 40 in a visible area
	// of 480 by 320 from the origin gives (420, 80).
	menu->setPosition(visible.maxX() - 1.5f * button.width, visible.minY() + 2.0f * button.height);
	menu->setAnchor(0.5f, 0.0f);
	menu->setTag(kSettingsMenuTag);
	addChild(menu, kSettingsMenuZ);
	// A plain pointer is enough, since addChild() has made the scene hold the menu after the local
	// reference ends.
	settingsMenu = menu.get();
}

void GameHomeAutomatedScene::addTextMenu() {
	const MenuItem::Callback pressed = [this](MenuItem* sender) { settingsPopupButtonCommonCallback(sender); };
	std::vector<Ref<MenuItem>> items = {textItem("        Rate APP", kButtonRate, pressed)};
	if (isAndroid()) {
		items.push_back(textItem("        Share APP", kButtonShare, pressed));
		items.push_back(textItem("        OUR APPs", kButtonStore, pressed));
	}

	const Size button = Sprite::withFrame("btn_share_press.png")->contentSize();
	const Vec2 corner = VisibleRect::leftBottom();
	const Ref<Menu> menu = Menu::create(items);
	menu->setAnchor(0.5f, 0.5f);
	menu->alignVertically(kTextMenuGap);
	// The lower edge of the last item, relative to the menu's position and usually negative. It is
	// known only after alignVertically() has placed the items.
	const float height = items.back()->position().y - items.back()->contentSize().height * 0.5f;
	// The position that puts this lower edge exactly at the top of the category list. With the
	// last item at -70 and 30 high, height is -85 and lowest is 90 + 85 = 175 above the corner;
	// 175 - 85 = 90 again.
	const float lowest = corner.y + kCategoryListTop - height;
	// The higher of two positions counts: three items with buttons 40 high ask for 120, but the
	// 175 from above wins and keeps the list free.
	menu->setPosition(corner.x + 1.5f * button.width,
					  std::max(corner.y + static_cast<float>(items.size()) * button.height, lowest));
	addChild(menu, kTextMenuZ);
}

void GameHomeAutomatedScene::settingsPopupButtonCommonCallback(MenuItem* sender) {
	// Comes before the tag is looked at, so it goes with each press and is asked for before
	// toggleSound() changes the setting. A sender with an unknown tag gets the click and nothing
	// else.
	sounds()->playButtonClickSoundEffect();
	switch (sender->tag()) {
	case kButtonSound:
		toggleSound();
		break;
	case kButtonMusic:
		toggleMusic();
		break;
	case kButtonShare:
		log("kButtonShare ");
		log("kButtonRateApp Android ");
		share();
		break;
	case kButtonPlay:
		log("kButtonPlay ");
		if (!isLeaving)
			openLetterGrid();
		break;
	case kButtonRate:
		RatingPrompt::get().show(true);
		break;
	case kButtonStore:
		openMakerPage();
		break;
	case kButtonExit:
		showExitAppPopup();
		break;
	}
}

void GameHomeAutomatedScene::showExitAppPopup() {
	const Ref<PopupLayer> popup = PopupLayer::create("popup_bg_white.png");
	popup->setAnchorCounts(true);
	// A provisional height, 48 for a scene 480 wide. The final one can be worked out only when the
	// title, the text and both buttons are in.
	popup->setContentSize({kPopupWidth, contentSize().width / 10.0f});
	popup->setTitle("Exit App?", 20);
	popup->setContentText("\nAre you sure you want to close the app?\n", 12, 10, 10);
	popup->setOptionButtonsCallback([this](MenuItem* sender) { popupButtonCallback(sender); });
	popup->addButton("cell_bg_white.png", "cell_bg_white.png", "Yes, Close App", kYesCloseApp);
	popup->addButton("cell_bg_white.png", "cell_bg_white.png", "No", kNo);
	// Replaces the provisional height; the width stays the same.
	popup->setContentSize({kPopupWidth, static_cast<float>(popup->getLayerFinalHeightBasedOnAllComponents())});
	popup->setPosition(Director::get().visibleRect().size.centre());
	popup->setAnchor(0.5f, 0.5f);
	popup->setTag(kPopupTag);
	addChild(popup, kPopupZ);
	// Comes last because it arranges the parts within the final height set above.
	popup->layoutAllComponentsBasedOnTotalHeight();
}

void GameHomeAutomatedScene::popupButtonCallback(MenuItem* sender) {
	// Both buttons report here, but only the yes button has an effect in this method; for "No" it
	// does nothing.
	if (sender->tag() == kYesCloseApp)
		Director::get().end();
}

void GameHomeAutomatedScene::menuSettingsCallback(MenuItem* sender) {
	sounds()->playButtonClickSoundEffect();
	log("Settings pressed");
	// The sender's own tag remembers the state. A press with any tag but 124 hides the menu and
	// sets 124; the next press finds 124, shows the menu and sets 123.
	const bool hide = sender->tag() != kHiddenSettingsTag;
	sender->setTag(hide ? kHiddenSettingsTag : kSettingsMenuTag);
	hideSettingsPopup(hide);
	sender->runAction(blink(0.3f, 1));
}

// Needs settingsMenu to be set. The three frames' sizes are read just for measuring, no sprite is
// shown.
void GameHomeAutomatedScene::hideSettingsPopup(bool hide) {
	const float buttonWidth = Sprite::withFrame("menu/button_setting_unpressed.png")->contentSize().width;
	const float rowHeight = Sprite::withFrame("menu/button_about_us_unpressed.png")->contentSize().height;
	// Hidden means one button width beyond the right edge, shown means half a width inside it.
	// With a button 60 wide and the edge at 480 the menu goes to 540 or to 450.
	const float x = Director::get().visibleRect().maxX() + (hide ? buttonWidth : -0.5f * buttonWidth);
	// The height is the same both ways, five rows up, so repeated hiding and showing moves the
	// menu only sideways.
	settingsMenu->runAction(moveTo(0.5f, {x, 5.0f * rowHeight}));
}
