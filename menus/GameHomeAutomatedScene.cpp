#include "menus/GameHomeAutomatedScene.h"

#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/ui/Widgets.h"
#include "menus/GameLevelSelectScene.h"
#include "menus/HomeMenuTags.h"
#include "menus/ScreenParts.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

constexpr float kFadeSeconds = 1.0f;
constexpr float kCategoryPause = 0.25f;       // seconds from a category's choice to the letter grid
constexpr float kLanguageScrollDelay = 1.5f;  // seconds
constexpr float kCategoryRefillDelay = 2.5f;  // seconds
constexpr float kListWidthShare = 2.0f / 3.0f;
constexpr float kCategoryListHeight = 70.0f;
constexpr float kCategoryListY = 20.0f;
constexpr float kLanguageListGap = 40.0f; // above a category cell's height
constexpr float kPlayButtonBelowTop = 50.0f;
constexpr int kListZ = 999;
constexpr int kPlayMenuZ = 251;
constexpr const char* kLanguageButton = "Langauge Button";
constexpr const char* kCategoryLabel = "Language Label";

Rect visibleRect() {
	return Director::get().visibleRect();
}

/// A width cut to whole units, as the lists count it.
float whole(float width) {
	return std::trunc(width);
}

float widestList() {
	return whole(visibleRect().size.width * kListWidthShare);
}

LocalizationManager* languages() {
	return LocalizationManager::getInstance();
}

GameSoundManager* sounds() {
	return GameSoundManager::getInstance();
}

/// The item's tag, which is its record's index; −1 when nothing valid is selected.
int selectedIndex(const ListView* list, std::size_t recordCount) {
	const Widget* item = list->selectedItem();
	return item && item->tag() >= 0 && item->tag() < static_cast<int>(recordCount) ? item->tag() : -1;
}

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

Ref<Layout> categoryItemModel() {
	const Ref<Text> text = Text::create("", "Arial", 30.0f);
	text->setName(kCategoryLabel);
	text->setZoomsWhenPressed(true);
	text->setTouchEnabled(true);
	text->label()->setOutline({20, 20, 255, 100}, 10.0f);
	text->label()->setShadow(kBlack, {0.5f, -0.5f}, 0.0f);
	text->label()->setAlignment(HorizontalAlignment::Centre);
	const Ref<Layout> model = Layout::create();
	model->setTouchEnabled(true);
	model->setBackgroundImage("grid_bg.png");
	model->setContentSize(text->contentSize());
	model->addChild(text);
	return model;
}

Ref<Label> playButtonLabel(Node* above, float y) {
	const Ref<Label> label = Label::create("", "fonts/arial.ttf", 22.0f);
	menus::styleTitle(label.get());
	label->setBox(Director::get().windowSize().width * 0.5f, 40.0f);
	label->setAnchor(0.5f, 1.0f);
	label->setPosition(above->contentSize().width * 0.5f, y);
	above->addChild(label);
	return label;
}

Ref<Action> pop() {
	return sequence({scaleTo(0.1f, 1.3f), scaleTo(0.2f, 1.0f)});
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

	menus::addBackground(this);
	addSettingsControlButtons();
	menus::addParticles(this, "home_particle-christmas.plist", visible.centre(), 30);

	const Ref<Label> alert = menus::alertLabel(50.0f);
	alert->setPosition(-0.5f * Director::get().windowSize().width, 50.0f);
	addChild(alert, 0);
	alertLabel = alert.get();

	setupLanguageSelectionList();
	setupSelectedLanguageCategoryList();
	setupPlayButtonTextDetails();
	setupComponenetsPositionsForSingleLanguageBuild();
	menus::addParticles(this, "star_falling_from_top.plist", {visible.width, visible.height}, 1);

	if (sounds()->getPlayBgMusicStatus())
		sounds()->playBackgroundMusicWithVolume(1.0f);
	else
		sounds()->stopBackgroundMusicForTracingScene();
	return true;
}

// The languages.

int GameHomeAutomatedScene::selectedLanguageIndex() const {
	const LanguageModal* current = languages()->getCurrentSelectedLangaugeValueModal();
	const auto found = std::ranges::find(languageRecords, current, &Ref<LanguageModal>::get);
	return found == languageRecords.end() ? -1 : static_cast<int>(found - languageRecords.begin());
}

void GameHomeAutomatedScene::setupLanguageSelectionList() {
	languageRecords = languages()->languages;
	const float categoryCellHeight = Button::create("grid_bg.png")->contentSize().height;

	const Ref<ListView> list = ListView::create();
	languageListView = list.get();
	list->setDirection(ListView::Direction::Horizontal);
	list->setBounces(true);
	list->setItemGap(2.0f);
	list->setAnchor(0.5f, 0.0f);
	list->setPosition(visibleRect().size.width * 0.5f, categoryCellHeight + kLanguageListGap);
	list->setItemCallback([this](ListView* sender, ListView::ItemEvent event) { languageChooseEvent(sender, event); });
	list->setItemModel(languageItemModel());
	addChild(list, kListZ);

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
	reloadLangaugeSelectionUIAfterDelay();
}

void GameHomeAutomatedScene::reloadLangaugeSelectionUIAfterDelay() {
	runAction(sequence({delay(kLanguageScrollDelay), call([this] {
							languageListView->scrollToItem(selectedLanguageIndex(), {0.0f, 0.0f}, {0.0f, 0.0f});
						})}));
	runAction(sequence({delay(kCategoryRefillDelay),
						call([this] { reloadSelectedLanguageCategoryListForLanguage(); })}));
}

void GameHomeAutomatedScene::languageChooseEvent(ListView* sender, ListView::ItemEvent event) {
	const int index = selectedIndex(sender, languageRecords.size());
	if (index < 0 || isLeaving)
		return;
	if (event == ListView::ItemEvent::TouchBegan) {
		log("select child start index = %d", index);
		return;
	}
	log("select child end index = %d", index);
	languages()->updateJsonDocuemtForSelectedLangauge(languageRecords[static_cast<std::size_t>(index)]->code);
	languages()->setCurrentLanguageSelectedCategory("");
	reloadSelectedLanguageCategoryListForLanguage();
	setupPlayButtonTextDetails();
}

// The categories.

void GameHomeAutomatedScene::setupSelectedLanguageCategoryList() {
	const Ref<ListView> list = ListView::create();
	categoryListView = list.get();
	list->setDirection(ListView::Direction::Horizontal);
	list->setBounces(true);
	list->setItemGap(10.0f);
	list->setAnchor(0.5f, 0.0f);
	list->setPosition(visibleRect().size.width * 0.5f, kCategoryListY);
	list->setItemCallback(
		[this](ListView* sender, ListView::ItemEvent event) { languageCategoryChooseEvent(sender, event); });
	addChild(list, kListZ);
	reloadSelectedLanguageCategoryListForLanguage();
}

void GameHomeAutomatedScene::reloadSelectedLanguageCategoryListForLanguage() {
	auto categories = languages()->getAllCategoriesForCurrentLangauge();
	const auto same = [](const Ref<LangaugeCategory>& a, const Ref<LangaugeCategory>& b) {
		return a->key == b->key && a->name == b->name;
	};
	const bool isFilled = !categoryListView->items().empty();
	// A list that shows the same already, or is under a finger, stays as it is.
	if (isFilled && (categoryListView->isTouched() || std::ranges::equal(categories, categoryRecords, same)))
		return;
	categoryRecords = std::move(categories);

	categoryListView->removeAllItems();
	categoryListView->setItemModel(categoryItemModel());
	float width = 0.0f;
	for (std::size_t i = 0; i < categoryRecords.size(); ++i) {
		const Ref<Widget> item = categoryListView->cloneItemModel();
		item->setTag(static_cast<int>(i));
		auto* text = static_cast<Text*>(item->childNamed(kCategoryLabel));
		text->setText(categoryRecords[i]->name);
		item->setContentSize(text->contentSize() * 1.2f);
		text->setPosition(item->contentSize().centre());
		categoryListView->addItem(item);
		width = whole(width + 1.2f * item->contentSize().width + 10.0f);
	}
	if (languages()->getCurrentLanguageSelectedCategory().empty() && !categoryRecords.empty()) {
		languages()->setCurrentLanguageSelectedCategory(categoryRecords.front()->key);
		sounds()->preloadAudioFilesForSelectedCategory();
	}
	categoryListView->setContentSize({std::min(width, widestList()), kCategoryListHeight});
	categoryListView->layOutItems();
}

void GameHomeAutomatedScene::languageCategoryChooseEvent(ListView* sender, ListView::ItemEvent event) {
	const int index = selectedIndex(sender, categoryRecords.size());
	if (index < 0 || isLeaving)
		return;
	if (event == ListView::ItemEvent::TouchBegan) {
		log("select child start index = %d", index);
		return;
	}
	log("select child end index = %d", index);
	languages()->setCurrentLanguageSelectedCategory(categoryRecords[static_cast<std::size_t>(index)]->key);
	setupPlayButtonTextDetails();
	isLeaving = true;
	runAction(sequence({delay(kCategoryPause), call([this] { openAlphabetsListPage(); })}));
}

Size GameHomeAutomatedScene::getTableSize(Size size) const {
	return {std::min(widestList(), whole(size.width)), size.height};
}

// The play button.

void GameHomeAutomatedScene::addPlayButton() {
	const Ref<MenuItem> play = SpriteMenuItem::withFrames(
		"btn_play.png", "btn_play.png", [this](MenuItem* sender) { settingsPopupButtonCommonCallback(sender); });
	play->setTag(kButtonPlay);
	play->runAction(menus::wobble(0.0f));

	const Ref<Menu> menu = Menu::create({play});
	menu->setPosition(visibleRect().centre().x, visibleRect().maxY());
	addChild(menu, kPlayMenuZ);
	playMenu = menu.get();

	languageNameLabel = playButtonLabel(play.get(), -5.0f).get();
	categoryNameLabel = playButtonLabel(languageNameLabel, 0.0f).get();
}

void GameHomeAutomatedScene::setupPlayButtonTextDetails() {
	sounds()->playButtonClickSoundEffect();
	const LanguageModal* language = languages()->getCurrentSelectedLangaugeValueModal();
	const auto picture = [&] {
		const Ref<Sprite> sprite = Sprite::withFrame("btn_play.png");
		sprite->setFlippedX(language && !language->isLeftToRight);
		return sprite;
	};
	auto* play = static_cast<SpriteMenuItem*>(playMenu->childWithTag(kButtonPlay));
	play->setNormalImage(picture());
	play->setPressedImage(picture());

	languageNameLabel->setText(language ? language->enName + "  [" + language->nativeName + "]" : "");
	categoryNameLabel->setText(languages()->getSelectedCategoriesValueForCurrentSelectedCategory());
	languageNameLabel->runAction(pop());
	categoryNameLabel->runAction(pop());
}

void GameHomeAutomatedScene::setupComponenetsPositionsForSingleLanguageBuild() {
	const Rect visible = visibleRect();
	const bool isSingle = languageRecords.size() == 1;
	languageListView->setVisible(!isSingle);
	playMenu->setAnchor(0.5f, 1.0f);
	playMenu->setPosition(visible.centre().x,
						  isSingle ? visible.size.height * 0.5f : visible.maxY() - kPlayButtonBelowTop);
}

void GameHomeAutomatedScene::openLetterGrid() {
	isLeaving = true;
	openAlphabetsListPage();
}

void GameHomeAutomatedScene::openAlphabetsListPage() {
	Director::get().replaceScene(GameLevelSelectScene::createScene(), Transition::Fade, kFadeSeconds);
}

void GameHomeAutomatedScene::showAndHideAlertLabelWithText(const std::string& text) {
	menus::glideAlert(alertLabel, text);
}
