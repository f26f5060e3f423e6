/*
 * Builds the two columns of buttons at the home screen's edges and holds the actions behind them.
 * settingsMenu() and storeMenu() give each item a tag and the caller's single callback, which can
 * tell the buttons apart by that tag. The on and off states live in GameSoundManager: the switches
 * read them once while the menu is built, and toggleSound() and toggleMusic() change them there.
 * placeOfColumn() measures a column as it stands, so it has to be called again after the column
 * moves.
 */
#include "menus/HomeControls.h"

#include "app/Edition.h"
#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "app/VisibleRect.h"
#include "engine/core/Log.h"
#include "engine/platform/Platform.h"
#include "engine/platform/ShareSheet.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"

#include <algorithm>

using namespace engine;

namespace menus {

namespace {

constexpr float kSwitchGap = 20.0f;
constexpr float kTextGap = 40.0f;
constexpr float kTextSize = 24.0f;

// The plates behind the texts.
constexpr float kPlateHeight = 40.0f;
constexpr float kPlateCorner = 18.0f;
constexpr float kExitPlateWidth = 116.0f;
constexpr float kStorePlateWidth = 176.0f;
constexpr float kStorePlateShift = 11.0f; // to the right, since the texts begin with blanks
constexpr float kSignShift = -64.0f;      // of a sign from its plate's middle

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

// Returns the concrete item type because addPlate() and storeItem() need its label().
Ref<LabelMenuItem> textItem(const std::string& text, HomeButton tag, const MenuItem::Callback& pressed) {
	const Ref<Label> label = Label::create(text, "fonts/arial.ttf", kTextSize);
	label->setTextColour(kWhite);
	const auto item = LabelMenuItem::create(label, pressed);
	item->setTag(tag);
	return item;
}

/// Lays a quiet plate behind a text, so that it can be read on any ground.
void addPlate(LabelMenuItem* item, float width, float shift) {
	const Ref<Sprite> plate = Sprite::withFrame("text_plate.png");
	// The corners keep 18 units each, 36 of the plate's 40 units of height, so a plate can be
	// stretched to any of the widths above without distorting them.
	plate->setNineSlice(kPlateCorner);
	plate->setContentSize({width, kPlateHeight});
	// Measured from the label's own middle, so the plate follows the length of the text, while its
	// width stays fixed.
	plate->setPosition(item->label()->contentSize().centre() + Vec2(shift, 0.0f));
	item->setPlate(plate);
}

Ref<MenuItem> exitItem(const MenuItem::Callback& pressed) {
	const auto item = textItem("Exit APP", kButtonExit, pressed);
	// No shift here, since this text doesn't begin with blanks.
	addPlate(item.get(), kExitPlateWidth, 0.0f);
	return item;
}

/// The text begins with blanks, which leave room for the sign.
Ref<MenuItem> storeItem(const std::string& text, HomeButton tag, const std::string& sign,
                        const MenuItem::Callback& pressed) {
	const auto item = textItem(text, tag, pressed);
	addPlate(item.get(), kStorePlateWidth, kStorePlateShift);
	Label* label = item->label();
	const Ref<Sprite> picture = Sprite::withFrame(sign);
	// The sign sits 11 - 64 = -53 from the text's middle. The plate's left edge is at 11 - 176 / 2
	// = -77, so the sign's middle is 24 units inside it.
	picture->setPosition(label->contentSize().centre() + Vec2(kStorePlateShift + kSignShift, 0.0f));
	// As a child of the label the sign moves along with the text.
	label->addChild(picture);
	return item;
}

} // namespace

Ref<Menu> settingsMenu(const MenuItem::Callback& pressed) {
	// The first picture stands for on and the second for off; setSelectedIndex() below relies on
	// this order. The inner items have no callback of their own, only the switch reports a press.
	const auto sound = ToggleMenuItem::create(
		{SpriteMenuItem::withFrames("btn_sound_on.png", "btn_sound_on_pres.png", {}),
	     SpriteMenuItem::create(dimmed("btn_sound_off.png"), dimmed("btn_sound_off_pres.png"), {})},
		pressed);
	sound->setTag(kButtonSound);
	sound->setSelectedIndex(sounds()->getControlSoundStatus() ? 0 : 1);

	const auto music = ToggleMenuItem::create(
		{SpriteMenuItem::withFrames("btn_bg_music_on.png", "btn_bg_music_on.png", {}),
	     SpriteMenuItem::create(dimmed("btn_bg_music_off.png"), dimmed("btn_bg_music_off_pres.png"), {})},
		pressed);
	music->setTag(kButtonMusic);
	music->setSelectedIndex(sounds()->getPlayBgMusicStatus() ? 0 : 1);
	// Building the menu also applies the stored music setting, so music starts or stops here
	// without a press.
	playMusicAsSet();

	const Ref<Menu> menu = Menu::create({sound, music});
	// Added before alignVertically(), so that the extra item gets its place in the column too.
	if (isAndroid())
		menu->addChild(exitItem(pressed));
	menu->alignVertically(kSwitchGap);
	const Rect visible = Director::get().visibleRect();
	const Size button = Sprite::withFrame("btn_bg_music_off_pres.png")->contentSize();
	// Distances are counted in button sizes. With a button of 40 by 40 and a visible area of 480
	// by 320 from the origin, the menu stands at x = 480 - 60 = 420 and y = 80.
	menu->setPosition(visible.maxX() - 1.5f * button.width, visible.minY() + 2.0f * button.height);
	menu->setAnchor(0.5f, 0.0f);
	return menu;
}

Ref<Menu> storeMenu(const MenuItem::Callback& pressed) {
	const Ref<Menu> menu =
		Menu::create({storeItem("        Rate APP", kButtonRate, "sign_rate.png", pressed)});
	if (isAndroid()) {
		menu->addChild(storeItem("        Share APP", kButtonShare, "sign_share.png", pressed));
		menu->addChild(storeItem("        OUR APPs", kButtonStore, "sign_apps.png", pressed));
	}
	menu->alignVertically(kTextGap);
	const Size button = Sprite::withFrame("btn_share_press.png")->contentSize();
	// The column is raised by one button height per item: at 40 units, three items on Android put
	// it 120 above the bottom, a single item elsewhere 40.
	const auto itemCount = static_cast<float>(menu->children().size());
	menu->setPosition(VisibleRect::leftBottom() + Vec2(1.5f * button.width, itemCount * button.height));
	menu->setAnchor(0.5f, 0.5f);
	return menu;
}

Rect placeOfColumn(const Menu& column) {
	// Both corners start at the column's position, so that point is part of the result and an
	// empty column gives an area without size. For a column at (20, 40) with touch areas from (10,
	// 20) to (40, 30) and from (5, 50) to (45, 60), the result runs from (5, 20) to (45, 60).
	Vec2 low = column.position();
	Vec2 high = low;
	for (const Ref<Node>& child : column.children()) {
		// The cast is unchecked: a column may hold nothing but menu items.
		const Rect area = static_cast<const MenuItem*>(child.get())->touchArea();
		// Only the origin is converted and the size is added as it is, which fits items that are
		// neither scaled nor rotated.
		const Vec2 corner = child->toWorldSpace(area.origin);
		low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
		high = {std::max(high.x, corner.x + area.size.width), std::max(high.y, corner.y + area.size.height)};
	}
	return Rect::between(low, high);
}

void playMusicAsSet() {
	if (sounds()->getPlayBgMusicStatus())
		sounds()->playBackgroundMusicWithVolume(1.0f);
	else
		sounds()->stopBackgroundMusicForTracingScene();
}

// Flips the stored setting only; the button's picture isn't touched here.
void toggleSound() {
	const bool isOn = sounds()->getControlSoundStatus();
	log("kButtonSoundTag ");
	log(isOn ? "all  sound on - make it off!" : "all  sound off - make it on!");
	sounds()->setSoundStatusTrunOn(!isOn);
}

void toggleMusic() {
	const bool isOn = sounds()->getPlayBgMusicStatus();
	log("kButtonBgTag ");
	// The text names the state after the switch, not the one before it.
	log(isOn ? "currently bg music off!" : "currently bg music on!");
	sounds()->setBackgroundMusicStatusTrunOn(!isOn);
}

void shareGame() {
	log("kButtonShare ");
	log("kButtonRateApp Android ");
	// The link leads to the current language's store page, so without a language the share sheet
	// isn't opened.
	const LanguageModal* language =
		LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	if (!language) {
		log("There is no language to share");
		return;
	}
	ShareSheet::get().share({.text = "Checkout this Great App",
	                         .title = "Download This APP NOW",
	                         .image = "",
	                         .link = storePageOf(*language)});
}

void openMakerPage() {
	// openUrl can be unset, so it is tested before the call. An unset function and a failed call
	// end in the same log line.
	if (!Platform::get().openUrl || !Platform::get().openUrl(makerPageUrl))
		log("The maker's page can't be opened");
}

} // namespace menus
