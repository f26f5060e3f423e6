/*
 * Shows a moon for each available language and, on a tap, makes that language the current one and
 * fades to the home screen. Each holder carries its language record, so btnLoadLevelClicked()
 * reads the choice from the tapped item's picture and not from its tag. A holder has to get its
 * record and moon from createCurrentButtonHolder() before configureChildItems() can fit the name
 * into it.
 */
#include "menus/LanguageGridSelectionScene.h"

#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "app/Scenery.h"
#include "engine/core/Log.h"
#include "engine/scene/Director.h"
#include "menus/GameHomeAutomatedScene.h"

#include <algorithm>
#include <sstream>

using namespace engine;

namespace {

constexpr float kFadeSeconds = 1.0f;
constexpr float kNameHeight = 0.25f;  // of a moon's height
constexpr float kLongestWord = 0.85f; // of a moon's width

/// The size at which no word of a name is broken over two lines.
float fontSizeFor(const std::string& name, Size moon) {
	const float fontSize = moon.height * kNameHeight;
	// Starts at the permitted width, so short words don't enlarge the text and the division below
	// has a divisor above zero for any moon with a width, even when the name is empty.
	float longest = moon.width * kLongestWord;
	std::istringstream words(name);
	// Measures word by word, since a name may well be broken between its words.
	for (std::string word; words >> word;)
		longest = std::max(longest, Label::create(word, "Arial", fontSize)->contentSize().width);
	// Scales down by the longest word. In a moon of 100 by 100 the size is 25 and 85 units are
	// permitted: a word 170 wide gives 25 * 85 / 170 = 12.5, while one 60 wide leaves it at 25.
	return fontSize * moon.width * kLongestWord / longest;
}

} // namespace

// A language.

void LanguageGridButtonHolder::createCurrentButtonHolder(LanguageModal* language) {
	setVisible(true);
	languageModal = language;
	setFrame("grid_white_moon.png");
}

void LanguageGridButtonHolder::configureChildItems() {
	const Size size = contentSize();
	const Ref<Label> name =
		Label::create(languageModal->nativeName, "Arial", fontSizeFor(languageModal->nativeName, size));
	name->setTextColour(kBlack);
	name->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	// The box is as large as the moon, so that a name of several words can wrap and stay centred.
	name->setBox(size.width, size.height);
	name->setPosition(size.centre());
	addChild(name, 2);
}

// The screen.

Ref<Scene> LanguageGridSelectionScene::createScene() {
	Ref<Scene> scene = Scene::create();
	auto layer = makeRef<LanguageGridSelectionScene>();
	if (layer->init())
		scene->addChild(layer);
	return scene;
}

bool LanguageGridSelectionScene::init() {
	if (!PagedGridScreen::init())
		return false;
	scheduleUpdate();
	scenery::addSnow(this);
	createLevelButtons();
	return true;
}

void LanguageGridSelectionScene::createLevelButtons() {
	std::vector<Ref<MenuItem>> items;
	for (const auto& language : LocalizationManager::getInstance()->getAllAvailableLangauge()) {
		auto holder = makeRef<LanguageGridButtonHolder>();
		// The holder keeps only a plain pointer to the record.
		holder->createCurrentButtonHolder(language.get());
		holder->setAnchor(0.0f, 0.0f);
		holder->configureChildItems();
		const auto item =
			SpriteMenuItem::create(holder, holder, [this](MenuItem* sender) { btnLoadLevelClicked(sender); });
		item->setTag(static_cast<int>(items.size()));
		items.push_back(item);
	}
	addGrid(items);

	const Ref<Label> title = Label::create("Choose Language", "fonts/arial.ttf", 22.0f);
	title->setAlignment(HorizontalAlignment::Centre);
	// Set after addGrid(), because the title belongs to the first page of the grid.
	slidingGrid->setPageLabel(0, title, true);
}

void LanguageGridSelectionScene::btnLoadLevelClicked(MenuItem* sender) {
	// Both casts are unchecked. They hold because createLevelButtons() gives this callback only to
	// sprite items whose pictures are language holders.
	const auto* holder =
		static_cast<LanguageGridButtonHolder*>(static_cast<SpriteMenuItem*>(sender)->normalImage());
	const LanguageModal* language = holder->getLanguageModal();
	log("Clicked Buton level tag %s ", language->nativeName.c_str());
	// Selecting the language also stores its code.
	LocalizationManager::getInstance()->updateJsonDocuemtForSelectedLangauge(language->code);
	LocalizationManager::getInstance()->setCurrentLanguageSelectedCategory("");
	// createScene() builds the home screen right here, before the fade, so the language and the
	// category have to be set by now.
	Director::get().replaceScene(GameHomeAutomatedScene::createScene(), Transition::Fade, kFadeSeconds);
	GameSoundManager::getInstance()->playButtonClickSoundEffect();
}
