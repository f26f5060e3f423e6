/*
 * Builds the letter grid and turns a tap on a letter into the change to the tracing screen. init()
 * loads the category's letters before createLevelButtons() reads them, and a letter's place in
 * that list becomes its button's tag, which btnLoadLevelClicked() hands to selectLetter(). For a
 * right-to-left language the whole layer is flipped, and its texts and buttons are flipped once
 * more so that they read normally.
 */
#include "menus/GameLevelSelectScene.h"

#include "app/GameManager.h"
#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "app/Scenery.h"
#include "engine/core/Log.h"
#include "engine/scene/Director.h"
#include "menus/ScreenParts.h"
#include "tracing/LetterTracingScene.h"
#include "tracing/LettersManagerSingleton.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float kTitleSize = 20.0f;
constexpr float kPromptSize = 16.0f;
constexpr float kWidthsToHome = 2.6f; // home buttons from the screen's edge to where a title is clear of it
constexpr int kPromptZ = 899;
constexpr float kFadeSeconds = 1.0f;

// Without a current language the screen is laid out from left to right.
bool isLeftToRight() {
	const LanguageModal* language =
		LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	return !language || language->isLeftToRight;
}

// A mirrored child in a mirrored parent reads normally again, since -1 * -1 = 1.
void mirror(Node* node) {
	node->setScale(-1.0f, 1.0f);
}

} // namespace

// A cell.

bool GameLevelSelectButtonHolder::createCurrentLetter(std::string text, int index) {
	setVisible(true);
	letterText = std::move(text);
	levelIndex = index;
	const bool isCurrent = index == GameManager::getInstance()->getUserCurrentLevel();
	// In the drawing edition all moons are blue, so there only the return value tells the current
	// letter from the rest.
	const bool isBlue = isCurrent || GameManager::getInstance()->isThisGameDesignedForDrawing();
	setFrame(isBlue ? "grid_blue_moon.png" : "grid_white_moon.png");
	return isCurrent;
}

// Needs createCurrentLetter() first: it reads letterText and levelIndex, and lays out the children
// by the size of the moon that was set there.
void GameLevelSelectButtonHolder::configureChildItems() {
	const Size size = contentSize();
	// A moon 100 units high gives a letter of 100 * 0.5 - 15 = 35.
	const Ref<Label> label = Label::create(letterText, "Arial", size.height * 0.5f - 15.0f);
	const bool isCurrent = levelIndex == GameManager::getInstance()->getUserCurrentLevel();
	label->setTextColour(isCurrent ? kWhite : kBlack);
	label->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	label->setBox(size.width, size.height);
	label->setPosition(size.centre());
	addChild(label, 2);
	if (!GameManager::getInstance()->isThisGameDesignedForDrawing())
		return;

	// The picture's frame is named after the letter, so "A" needs a frame "A.png". The label stays
	// a child of the cell and is only hidden.
	const Ref<Sprite> picture = Sprite::withFrame(letterText + ".png");
	picture->setNineSlice(0.0f);
	picture->setContentSize(size * 0.5f);
	picture->setPosition(size.centre());
	addChild(picture, 8);
	label->setVisible(false);
}

// The screen.

Ref<Scene> GameLevelSelectScene::createScene() {
	Ref<Scene> scene = Scene::create();
	auto layer = makeRef<GameLevelSelectScene>();
	if (layer->init())
		scene->addChild(layer);
	return scene;
}

bool GameLevelSelectScene::init() {
	if (!PagedGridScreen::init())
		return false;
	alertLabel->setVisible(false);
	addTexts();
	scenery::addSnow(this);
	LocalizationManager::getInstance()->loadLettersModalForCurrentlySelectedCategory();
	createLevelButtons();
	// The flip sits on the layer, so it also covers children added afterwards, such as the falling
	// stars below.
	if (!isLeftToRight())
		mirror(this);
	const Size visible = Director::get().visibleRect().size;
	scenery::addParticles(this, "star_falling_from_top.plist", {visible.width, visible.height}, 1);
	return true;
}

void GameLevelSelectScene::addTexts() {
	const Size visible = Director::get().visibleRect().size;
	const Ref<Label> title = Label::create(
		LocalizationManager::getInstance()->getSelectedCategoriesValueForCurrentSelectedCategory(),
		"fonts/arial.ttf", kTitleSize);
	menus::styleTitle(title.get());
	title->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	title->setBox(visible.width * 0.5f, 40.0f);
	const float homeButton = Sprite::withFrame("btn_home.png")->contentSize().width;
	// The margin is taken off on both sides because the title is centred. On a screen 480 wide
	// with a home button 40 wide, 480 - 2 * 2.6 * 40 = 272 units are left.
	const float besideHome = visible.width - 2.0f * kWidthsToHome * homeButton;
	// The narrower limit wins: with the numbers above, half the screen, 240. A home button 60 wide
	// would leave 168, and that would count instead.
	menus::fitOnOneLine(title.get(), kTitleSize, std::min(visible.width * 0.5f, besideHome));
	title->setAnchor(0.5f, 1.0f);
	title->setPosition(visible.width * 0.5f, visible.height - 5.0f);
	addChild(title, 0);

	const Ref<Label> prompt = Label::create("Tap The Letter To Begin", "fonts/arial.ttf", kPromptSize);
	prompt->setAlignment(HorizontalAlignment::Centre);
	menus::fitOnOneLine(prompt.get(), kPromptSize, besideHome);
	prompt->setPosition(visible.width * 0.5f, visible.height - 50.0f);
	addChild(prompt, kPromptZ);
	if (!isLeftToRight()) {
		mirror(title.get());
		mirror(prompt.get());
	}
}

void GameLevelSelectScene::createLevelButtons() {
	const auto letters = LocalizationManager::getInstance()->getLettersModalForCurrentlySelectedCategory();
	GameSoundManager::getInstance()->preloadAudioFilesForSelectedCategory();

	std::vector<Ref<MenuItem>> items;
	for (const auto& letter : letters) {
		// Taken before the item is appended, so the first letter has index 0 and index and list
		// position stay equal.
		const int index = static_cast<int>(items.size());
		auto cell = makeRef<GameLevelSelectButtonHolder>();
		cell->createCurrentLetter(letter->letter, index);
		cell->setAnchor(0.0f, 0.0f);
		cell->configureChildItems();
		const auto item =
			SpriteMenuItem::create(cell, cell, [this](MenuItem* sender) { btnLoadLevelClicked(sender); });
		item->setTag(index);
		// Flips the letter back within its cell, while the order of the cells still runs from
		// right to left with the layer.
		if (!isLeftToRight())
			mirror(item.get());
		items.push_back(item);
	}
	addGrid(items);
}

void GameLevelSelectScene::btnLoadLevelClicked(MenuItem* sender) {
	log("Clicked Buton level tag %d ", sender->tag());
	// The transition is tested first, so that a second tap during the fade can't select another
	// letter. When selectLetter() refuses the index, the grid stays open.
	if (Director::get().isInTransition() ||
	    !LettersManagerSingleton::getInstance()->selectLetter(sender->tag()))
		return;
	Director::get().replaceScene(LetterTracingScene::createScene(), Transition::Fade, kFadeSeconds);
}
