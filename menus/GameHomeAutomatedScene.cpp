/*
 * Builds the home screen: a list of languages, a list of the current language's categories, a play
 * button captioned with both choices, and columns of buttons at the edges. List items carry as
 * their tag the index of their record, which selectedRecord uses to find it again. The choices
 * themselves are kept in LocalizationManager, from which lists and captions read them back.
 * Choosing a language refills the categories; choosing a category or pressing play opens the
 * letter grid, and isLeaving then blocks further choices. The buttons must exist before the
 * captions and the layout, which measure them.
 */
#include "menus/GameHomeAutomatedScene.h"

#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "app/Scenery.h"
#include "engine/core/Log.h"
#include "engine/platform/RatingPrompt.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "menus/GameLevelSelectScene.h"
#include "menus/HomeControls.h"
#include "menus/ScreenParts.h"
#include "widgets/PopupLayer.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

constexpr float kFadeSeconds = 1.0f;

// The lists.
constexpr float kCategoryPause = 0.25f;      // seconds from a category's choice to the letter grid
constexpr float kLanguageScrollDelay = 1.5f; // seconds
constexpr float kCategoryRefillDelay = 2.5f; // seconds
constexpr float kListWidthShare = 2.0f / 3.0f;
constexpr float kCategoryListHeight = 70.0f;
constexpr float kCategoryListY = 20.0f;
constexpr float kNameLift = 3.0f;         // above a category card's middle, as its rim is thicker below
constexpr float kLanguageListGap = 40.0f; // above a category card's height
constexpr float kListEdgeFade = 20.0f;
constexpr Vec2 kScrollBarInset{7.0f, 7.0f};
constexpr int kListZ = 999;
constexpr const char* kLanguageButton = "Langauge Button";
constexpr const char* kCategoryLabel = "Language Label";

// The play button and the texts that hang under it.
constexpr float kPlayBelowTop = 50.0f; // with several languages
constexpr float kPlayTextSize = 22.0f;
constexpr float kPlayTextBoxHeight = 40.0f;
constexpr float kPlayTextGap = 5.0f;
constexpr float kPlayTextsHeight = kPlayTextGap + kPlayTextBoxHeight + 1.6f * kPlayTextSize;
constexpr int kPlayMenuZ = 251;
constexpr float kClearance = 2.0f; // between what would touch on low screens

// The controls at the edges.
constexpr int kStoreMenuZ = 251;
constexpr int kSettingsMenuZ = 252;
constexpr int kSettingsMenuTag = 123;
constexpr int kHiddenSettingsTag = 124;

constexpr float kPopupWidth = 250.0f;
constexpr int kPopupZ = 11250;
constexpr int kPopupTag = 250;
constexpr int kYesCloseApp = 1;
constexpr int kNo = 2;

Rect visibleRect() {
	return Director::get().visibleRect();
}

/// The lists count their widths in whole units.
float whole(float width) {
	return std::trunc(width);
}

// On a screen 800 units wide two thirds are 533.33, cut to 533.
float widestList() {
	return whole(visibleRect().size.width * kListWidthShare);
}

LocalizationManager* languages() {
	return LocalizationManager::getInstance();
}

GameSoundManager* sounds() {
	return GameSoundManager::getInstance();
}

/// The record of the item that a finger has selected; null while it is still down, and beside the items.
template <typename Record>
const Record* selectedRecord(const ListView* list, ListView::ItemEvent event,
                             const std::vector<Ref<Record>>& records) {
	const Widget* item = list->selectedItem();
	// The tag becomes an index below, so an item without a fitting tag gives null instead of a
	// read outside the records.
	if (!item || item->tag() < 0 || item->tag() >= static_cast<int>(records.size()))
		return nullptr;
	const bool isSelected = event == ListView::ItemEvent::Selected;
	log("select child %s index = %d", isSelected ? "end" : "start", item->tag());
	return isSelected ? records[static_cast<std::size_t>(item->tag())].get() : nullptr;
}

// Compares contents, not pointers, so that separate records with the same key and name count as
// the same category.
bool isSameCategory(const Ref<LangaugeCategory>& a, const Ref<LangaugeCategory>& b) {
	return a->key == b->key && a->name == b->name;
}

/// A list with its foot in the middle of the screen, at this height.
Ref<ListView> newList(float y, float gap) {
	const Ref<ListView> list = ListView::create();
	list->setBounces(true);
	list->setItemGap(gap);
	list->setEdgeFade(kListEdgeFade);
	// Held at the middle of its foot, the list spreads evenly to both sides and upwards when its
	// size is set later.
	list->setAnchor(0.5f, 0.0f);
	list->setPosition(visibleRect().size.width * 0.5f, y);
	return list;
}

// The cloud gets a name because setupLanguageSelectionList works on clones of this model and has
// to find the button in each of them to set its title and picture.
Ref<Layout> languageItemModel() {
	const Ref<Button> cloud = Button::create("layer_cloud_non_selected.png", "layer_cloud_non_selected.png");
	cloud->setName(kLanguageButton);
	const Ref<Layout> model = Layout::create();
	model->setTouchEnabled(true);
	model->setContentSize(cloud->contentSize());
	cloud->setPosition(model->contentSize().centre());
	model->addChild(cloud);
	return model;
}

// The text is empty here, so the card's size is only a first one; fillCategoryList sets text, size
// and position anew in each clone.
Ref<Layout> categoryItemModel() {
	const Ref<Text> text = Text::create("", "Arial", 30.0f);
	text->setName(kCategoryLabel);
	text->setZoomsWhenPressed(true);
	text->setTouchEnabled(true);
	menus::styleTitle(text->label());
	const Ref<Layout> model = Layout::create();
	model->setTouchEnabled(true);
	model->setBackgroundImage("grid_bg.png");
	model->setContentSize(text->contentSize());
	model->addChild(text);
	return model;
}

/// A little larger than the text, its marks above and below and its card's rim, and never narrower than high,
/// so that a finger finds a single letter too.
Size categoryCardSize(Size text) {
	// A text of 10 by 35 gives a card of 24 by 62, which is then widened to 62 by 62.
	const Size card(text.width * 1.2f + 12.0f, text.height * 1.2f + 20.0f);
	return {std::max(card.width, card.height), card.height};
}

// The new label becomes a child of the given node, so its position counts from that node's lower
// left corner, and y is the label's upper edge. The parent keeps the label alive; the callers hold
// on to a plain pointer only.
Ref<Label> playButtonLabel(Node* above, float y) {
	const Ref<Label> label = Label::create("", "fonts/arial.ttf", kPlayTextSize);
	menus::styleTitle(label.get());
	label->setBox(Director::get().windowSize().width * 0.5f, kPlayTextBoxHeight);
	label->setAnchor(0.5f, 1.0f);
	label->setPosition(above->contentSize().width * 0.5f, y);
	above->addChild(label);
	return label;
}

void showInPlayButtonLabel(Label* label, const std::string& text, float width) {
	label->setText(text);
	menus::fitOnOneLine(label, kPlayTextSize, width);
	label->runAction(sequence({scaleTo(0.1f, 1.3f), scaleTo(0.2f, 1.0f)}));
}

} // namespace

Ref<GameHomeAutomatedScene> GameHomeAutomatedScene::createScene() {
	auto scene = makeRef<GameHomeAutomatedScene>();
	return scene->init() ? scene : nullptr;
}

bool GameHomeAutomatedScene::init() {
	if (!Scene::init())
		return false;
	const Size visible = visibleRect().size;

	scenery::addBackground(this);
	addSettingsControlButtons();
	scenery::addParticles(this, "home_particle-christmas.plist", visible.centre(), 30);

	const Ref<Label> alert = menus::alertLabel(50.0f, 50.0f);
	addChild(alert, 0);
	alertLabel = alert.get();

	setupLanguageSelectionList();
	setupSelectedLanguageCategoryList();
	setupPlayButtonTextDetails();
	// Comes after the lists and captions, as it measures the finished lists to place the play
	// button and the columns.
	setupComponenetsPositionsForSingleLanguageBuild();
	scenery::addParticles(this, "star_falling_from_top.plist", {visible.width, visible.height}, 1);
	menus::playMusicAsSet();
	return true;
}

void GameHomeAutomatedScene::setupComponenetsPositionsForSingleLanguageBuild() {
	const Rect visible = visibleRect();
	// Just a single language hides the list. With no languages at all it stays visible and still
	// counts as the upper list.
	const bool offersLanguages = languageRecords.size() != 1;
	languageListView->setVisible(offersLanguages);
	const Node* upperList = offersLanguages ? languageListView : categoryListView;
	const float lowest = upperList->boundingBox().maxY() + kClearance;

	const float halfButton = playMenu->childWithTag(menus::kButtonPlay)->contentSize().height * 0.5f;
	const float wanted = offersLanguages ? visible.maxY() - kPlayBelowTop : visible.size.height * 0.5f;
	playMenu->setAnchor(0.5f, 1.0f);
	// The button keeps clear of the list below, but the screen's upper edge has the last word.
	// With several languages, a screen top at 320, a list top at 190 and half a button of 40, the
	// wanted height is 270, the list asks for 192 + 80.2 + 40 = 312.2, and the edge allows 278.
	// The result is 278: on low screens the texts move closer to the list rather than the button
	// leaving the screen.
	playMenu->setPosition(visible.centre().x,
	                      std::min(std::max(wanted, lowest + kPlayTextsHeight + halfButton),
	                               visible.maxY() - kClearance - halfButton));
	liftColumnsAboveLists();
}

// Only visible lists that share some width with a column push it up, and the higher demand wins. A
// column with its foot at 60 over a list that ends at 90 rises by 32, to 92; a further call then
// finds nothing to lift. Columns never come down here when a list gets narrower.
void GameHomeAutomatedScene::liftColumnsAboveLists() {
	for (Menu* column : {storeMenu, settingsMenu}) {
		const Rect place = menus::placeOfColumn(*column);
		float lift = 0.0f;
		for (const Node* listView : {languageListView, categoryListView}) {
			const Rect list = listView->boundingBox();
			if (listView->isVisible() && list.minX() < place.maxX() && place.minX() < list.maxX())
				lift = std::max(lift, list.maxY() + kClearance - place.minY());
		}
		column->setPosition(column->position() + Vec2(0.0f, lift));
	}
}

// The languages.

int GameHomeAutomatedScene::selectedLanguageIndex() const {
	// Looks for the very same object, not for an equal one. Without a match the result is -1,
	// which equals no item's index, so no cloud is marked as selected.
	const LanguageModal* current = languages()->getCurrentSelectedLangaugeValueModal();
	const auto found = std::ranges::find(languageRecords, current, &Ref<LanguageModal>::get);
	return found == languageRecords.end() ? -1 : static_cast<int>(found - languageRecords.begin());
}

void GameHomeAutomatedScene::setupLanguageSelectionList() {
	languageRecords = languages()->languages;
	// This button is made only to be measured. A card 80 units high puts the foot of the language
	// list at 120.
	const float categoryCardHeight = Button::create("grid_bg.png")->contentSize().height;

	const Ref<ListView> list = newList(categoryCardHeight + kLanguageListGap, 2.0f);
	languageListView = list.get();
	list->setItemCallback(
		[this](ListView* sender, ListView::ItemEvent event) { languageChooseEvent(sender, event); });
	list->setItemModel(languageItemModel());
	list->setScrollBar(kScrollBarInset);
	addChild(list, kListZ);

	// Two items of 150 units add up to 160 and then 320. The height is that of the last item; with
	// no languages it stays at the height given here. What goes beyond the widest list has to be
	// scrolled to.
	float width = 0.0f;
	float height = kCategoryListHeight;
	for (std::size_t i = 0; i < languageRecords.size(); ++i) {
		const Ref<Widget> item = list->cloneItemModel();
		item->setTag(static_cast<int>(i));
		auto* cloud = static_cast<Button*>(item->childNamed(kLanguageButton));
		cloud->setTitle(languageRecords[i]->enName + " \n " + languageRecords[i]->nativeName);
		cloud->setTitleColour(kBlack);
		if (static_cast<int>(i) == selectedLanguageIndex()) {
			cloud->loadNormalImage("layer_cloud_selected.png");
			cloud->setTitleColour({255, 0, 0});
		}
		list->addItem(item);
		width = whole(width + item->contentSize().width + 10.0f);
		height = whole(item->contentSize().height);
	}
	list->setContentSize({std::min(width, widestList()), height});
	list->layOutItems();
	// The category list doesn't exist yet at this point. That works because the delayed calls run
	// only after init has built it.
	reloadLangaugeSelectionUIAfterDelay();
}

void GameHomeAutomatedScene::reloadLangaugeSelectionUIAfterDelay() {
	runAction(sequence({delay(kLanguageScrollDelay),
	                    call([this] { languageListView->scrollToItem(selectedLanguageIndex()); })}));
	runAction(sequence(
		{delay(kCategoryRefillDelay), call([this] { reloadSelectedLanguageCategoryListForLanguage(); })}));
}

void GameHomeAutomatedScene::languageChooseEvent(ListView* sender, ListView::ItemEvent event) {
	// Another finger on the categories keeps the language that they belong to.
	if (isLeaving || categoryListView->isTouched())
		return;
	const LanguageModal* language = selectedRecord(sender, event, languageRecords);
	if (!language)
		return;
	// The language has to change first, since the reload asks for the categories of whichever
	// language is current.
	languages()->updateJsonDocuemtForSelectedLangauge(language->code);
	languages()->setCurrentLanguageSelectedCategory("");
	reloadSelectedLanguageCategoryListForLanguage();
	setupPlayButtonTextDetails();
	// The new categories may have made their list wider, so that it now reaches under a column.
	liftColumnsAboveLists();
}

// The categories.

void GameHomeAutomatedScene::setupSelectedLanguageCategoryList() {
	const Ref<ListView> list = newList(kCategoryListY, 10.0f);
	categoryListView = list.get();
	// The width starts at nothing and grows in fillCategoryList, which the reload below calls if
	// there are categories to show.
	list->setContentSize({0.0f, kCategoryListHeight});
	list->setItemCallback(
		[this](ListView* sender, ListView::ItemEvent event) { languageCategoryChooseEvent(sender, event); });
	addChild(list, kListZ);
	categoryRecords.clear(); // the new list shows none yet
	reloadSelectedLanguageCategoryListForLanguage();
}

void GameHomeAutomatedScene::reloadSelectedLanguageCategoryListForLanguage() {
	auto categories = languages()->getAllCategoriesForCurrentLangauge();
	// A list that is under a finger, or shows the same already, stays as it is.
	if (!categoryListView->isTouched() && !std::ranges::equal(categories, categoryRecords, isSameCategory)) {
		// Records and items change together, because the items' tags are indices into these
		// records. A list under a finger therefore keeps its old records too.
		categoryRecords = std::move(categories);
		fillCategoryList();
	}
	// With no category chosen the first one becomes the choice. It has to be stored before the
	// preload, which takes no argument and so can't be told which category is meant.
	if (languages()->getCurrentLanguageSelectedCategory().empty() && !categoryRecords.empty()) {
		languages()->setCurrentLanguageSelectedCategory(categoryRecords.front()->key);
		sounds()->preloadAudioFilesForSelectedCategory();
	}
}

void GameHomeAutomatedScene::fillCategoryList() {
	categoryListView->removeAllItems();
	categoryListView->setItemModel(categoryItemModel());
	float width = 0.0f;
	for (std::size_t i = 0; i < categoryRecords.size(); ++i) {
		const Ref<Widget> item = categoryListView->cloneItemModel();
		item->setTag(static_cast<int>(i));
		auto* text = static_cast<Text*>(item->childNamed(kCategoryLabel));
		// The order matters: the text determines the card's size, and the card's size determines
		// where its middle is.
		text->setText(categoryRecords[i]->name);
		item->setContentSize(categoryCardSize(text->contentSize()));
		text->setPosition(item->contentSize().centre() + Vec2(0.0f, kNameLift));
		categoryListView->addItem(item);
		// Each card counts for more than its own width: one of 100 units adds 130.
		width = whole(width + 1.2f * item->contentSize().width + 10.0f);
	}
	categoryListView->setContentSize({std::min(width, widestList()), kCategoryListHeight});
	categoryListView->layOutItems();
}

void GameHomeAutomatedScene::languageCategoryChooseEvent(ListView* sender, ListView::ItemEvent event) {
	const LangaugeCategory* category = isLeaving ? nullptr : selectedRecord(sender, event, categoryRecords);
	if (!category)
		return;
	languages()->setCurrentLanguageSelectedCategory(category->key);
	setupPlayButtonTextDetails();
	// Set before the pause, so that no second category, language or press of the play button gets
	// in during that quarter of a second.
	isLeaving = true;
	runAction(sequence({delay(kCategoryPause), call([this] { openAlphabetsListPage(); })}));
}

// Cuts the width to whole units and to the widest list, and leaves the height alone: on a screen
// 800 units wide, 700.5 by 60 becomes 533 by 60.
Size GameHomeAutomatedScene::getTableSize(Size size) const {
	return {std::min(widestList(), whole(size.width)), size.height};
}

// The buttons.

void GameHomeAutomatedScene::addSettingsControlButtons() {
	// All buttons share one callback, which tells them apart by their tags.
	const MenuItem::Callback pressed = [this](MenuItem* sender) {
		settingsPopupButtonCommonCallback(sender);
	};
	const Ref<Menu> settings = menus::settingsMenu(pressed);
	settings->setTag(kSettingsMenuTag);
	addChild(settings, kSettingsMenuZ);
	settingsMenu = settings.get();

	const Ref<Menu> store = menus::storeMenu(pressed);
	addChild(store, kStoreMenuZ);
	storeMenu = store.get();
	addPlayButton();
}

void GameHomeAutomatedScene::addPlayButton() {
	const Ref<MenuItem> play =
		SpriteMenuItem::withFrames("btn_play.png", "btn_play.png",
	                               [this](MenuItem* sender) { settingsPopupButtonCommonCallback(sender); });
	play->setTag(menus::kButtonPlay);
	play->runAction(menus::wobble(0.0f));

	const Ref<Menu> menu = Menu::create({play});
	// A first place only; setupComponenetsPositionsForSingleLanguageBuild moves the menu once the
	// lists have their sizes.
	menu->setPosition(visibleRect().centre().x, visibleRect().maxY());
	addChild(menu, kPlayMenuZ);
	playMenu = menu.get();

	// The texts hang in a chain: the language's name 5 units below the play button's foot, and the
	// category's name at the foot of the language's. Whatever moves the button takes both along.
	languageNameLabel = playButtonLabel(play.get(), -kPlayTextGap).get();
	categoryNameLabel = playButtonLabel(languageNameLabel, 0.0f).get();
}

// Sets pictures and captions from the current choices. As init calls it too, the click also sounds
// when the screen opens.
void GameHomeAutomatedScene::setupPlayButtonTextDetails() {
	sounds()->playButtonClickSoundEffect();
	const LanguageModal* language = languages()->getCurrentSelectedLangaugeValueModal();
	// Called once for each image, so that the normal and the pressed state have a sprite of their
	// own. For a language written from right to left the picture is mirrored; without a language
	// it isn't.
	const auto picture = [&] {
		const Ref<Sprite> sprite = Sprite::withFrame("btn_play.png");
		sprite->setFlippedX(language && !language->isLeftToRight);
		return sprite;
	};
	auto* play = static_cast<SpriteMenuItem*>(playMenu->childWithTag(menus::kButtonPlay));
	play->setNormalImage(picture());
	play->setPressedImage(picture());

	// Texts as wide as their boxes would reach the buttons at the edge of a small screen.
	const float edge = menus::placeOfColumn(*storeMenu).maxX() + kClearance;
	// The text is centred, so the room on one side counts twice. With the middle at 240 and the
	// column ending at 130, the room is 2 * (240 - 132) = 216, and a label 240 units wide is held
	// to 216.
	const float width =
		std::min(languageNameLabel->contentSize().width, 2.0f * (visibleRect().centre().x - edge));
	showInPlayButtonLabel(languageNameLabel,
	                      language ? language->enName + "  [" + language->nativeName + "]" : "", width);
	showInPlayButtonLabel(categoryNameLabel,
	                      languages()->getSelectedCategoriesValueForCurrentSelectedCategory(), width);
}

void GameHomeAutomatedScene::settingsPopupButtonCommonCallback(MenuItem* sender) {
	sounds()->playButtonClickSoundEffect();
	// Only play and exit heed isLeaving; the other buttons go on working while the screen waits to
	// change. A tag without a case gives just the click.
	switch (sender->tag()) {
	case menus::kButtonSound:
		menus::toggleSound();
		break;
	case menus::kButtonMusic:
		menus::toggleMusic();
		break;
	case menus::kButtonShare:
		menus::shareGame();
		break;
	case menus::kButtonPlay:
		log("kButtonPlay ");
		if (!isLeaving)
			openAlphabetsListPage();
		break;
	case menus::kButtonRate:
		RatingPrompt::get().show(true);
		break;
	case menus::kButtonStore:
		menus::openMakerPage();
		break;
	case menus::kButtonExit:
		if (!isLeaving)
			showExitAppPopup();
		break;
	}
}

void GameHomeAutomatedScene::openAlphabetsListPage() {
	// The answer of replaceScene decides: if it is false, the screen stays and its lists and
	// buttons take choices again.
	isLeaving =
		Director::get().replaceScene(GameLevelSelectScene::createScene(), Transition::Fade, kFadeSeconds);
}

// Leaving the app.

void GameHomeAutomatedScene::showExitAppPopup() {
	const Ref<PopupLayer> popup = PopupLayer::create("popup_bg_white.png");
	popup->setAnchorCounts(true);
	// A provisional height. The final one can be asked for only after the title, the text and both
	// buttons have been added, and the parts are laid out last, when that height is set.
	popup->setContentSize({kPopupWidth, contentSize().width / 10.0f});
	popup->setTitle("Exit App?", 20);
	popup->setContentText("\nAre you sure you want to close the app?\n", 12, 10, 10);
	popup->setOptionButtonsCallback([this](MenuItem* sender) { popupButtonCallback(sender); });
	popup->addButton("cell_bg_white.png", "cell_bg_white.png", "Yes, Close App", kYesCloseApp);
	popup->addButton("cell_bg_white.png", "cell_bg_white.png", "No", kNo);
	popup->setContentSize(
		{kPopupWidth, static_cast<float>(popup->getLayerFinalHeightBasedOnAllComponents())});
	popup->setPosition(visibleRect().size.centre());
	popup->setAnchor(0.5f, 0.5f);
	popup->setTag(kPopupTag);
	addChild(popup, kPopupZ);
	popup->layoutAllComponentsBasedOnTotalHeight();
}

void GameHomeAutomatedScene::popupButtonCallback(MenuItem* sender) {
	// Only the tag of the first button has an effect here; the other choice leaves the app
	// running.
	if (sender->tag() == kYesCloseApp)
		Director::get().end();
}

// For a settings button and for messages. Nothing in this edition calls these.

void GameHomeAutomatedScene::menuSettingsCallback(MenuItem* sender) {
	sounds()->playButtonClickSoundEffect();
	log("Settings pressed");
	// The sender's tag remembers the state: any tag but the hidden one means that the menu is
	// showing, so the first press hides it and the next brings it back.
	const bool hide = sender->tag() != kHiddenSettingsTag;
	sender->setTag(hide ? kHiddenSettingsTag : kSettingsMenuTag);
	hideSettingsPopup(hide);
	sender->runAction(blink(0.3f, 1));
}

void GameHomeAutomatedScene::hideSettingsPopup(bool hide) {
	// The sprites serve only as measures. With the screen's right edge at 800 and a button 60
	// units wide, the menu glides to x = 860 to hide and to 770 to show.
	const float buttonWidth = Sprite::withFrame("menu/button_setting_unpressed.png")->contentSize().width;
	const float rowHeight = Sprite::withFrame("menu/button_about_us_unpressed.png")->contentSize().height;
	const float x = visibleRect().maxX() + (hide ? buttonWidth : -0.5f * buttonWidth);
	settingsMenu->runAction(moveTo(0.5f, {x, 5.0f * rowHeight}));
}

void GameHomeAutomatedScene::showAndHideAlertLabelWithText(const std::string& text) {
	menus::glideAlert(alertLabel, text);
}
