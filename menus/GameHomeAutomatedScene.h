#pragma once

#include "app/records/LangaugeCategory.h"
#include "app/records/LanguageModal.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Menu.h"

#include <string>
#include <vector>

/// The home screen: the languages that this edition offers, the current language's letter categories, a big
/// play button, and at the edges what a parent needs: sound, music, rating, sharing, the way out. Choosing a
/// category or pressing play opens the letter grid; the first choice that leaves the screen counts, later
/// ones do nothing.
class GameHomeAutomatedScene : public engine::Scene {
public:
	/// Null when the scene can't be built.
	static engine::Ref<GameHomeAutomatedScene> createScene();
	bool init() override;

	virtual engine::Label* getScoreLabel() const { return scoreLabel; }
	virtual void setScoreLabel(engine::Label* label) { scoreLabel = label; }

	// The lists.
	void setupLanguageSelectionList();
	void setupSelectedLanguageCategoryList();
	void reloadSelectedLanguageCategoryListForLanguage();
	void reloadLangaugeSelectionUIAfterDelay();
	void languageChooseEvent(engine::ListView* sender, engine::ListView::ItemEvent event);
	void languageCategoryChooseEvent(engine::ListView* sender, engine::ListView::ItemEvent event);
	/// No wider than two thirds of the visible width.
	engine::Size getTableSize(engine::Size size) const;

	// The play button and the controls at the edges.
	void addSettingsControlButtons();
	void setupPlayButtonTextDetails();
	/// Shows the languages only where there is a choice, and keeps everything else clear of the lists.
	void setupComponenetsPositionsForSingleLanguageBuild();
	/// Answers every button of the screen, by its tag.
	void settingsPopupButtonCommonCallback(engine::MenuItem* sender);

	// Leaving the app.
	void showExitAppPopup();
	void popupButtonCallback(engine::MenuItem* sender);

	void menuSettingsCallback(engine::MenuItem* sender);
	void hideSettingsPopup(bool hide);
	void openAlphabetsListPage();
	/// Lets a message glide in and out again.
	void showAndHideAlertLabelWithText(const std::string& text);
	void onUpdate(float /*seconds*/) {}

private:
	void addPlayButton();
	/// The menus at both edges, as far as the lists are wide enough to reach them.
	void liftColumnsAboveLists();
	int selectedLanguageIndex() const;
	void fillCategoryList();

	engine::Label* scoreLabel = nullptr;
	engine::Menu* settingsMenu = nullptr;
	engine::Label* alertLabel = nullptr;
	/// Item i of a list shows record i.
	std::vector<engine::Ref<LanguageModal>> languageRecords;
	std::vector<engine::Ref<LangaugeCategory>> categoryRecords;
	engine::ListView* categoryListView = nullptr;
	engine::ListView* languageListView = nullptr;
	engine::Label* languageNameLabel = nullptr;
	engine::Label* categoryNameLabel = nullptr;
	engine::Menu* playMenu = nullptr;
	engine::Menu* storeMenu = nullptr;
	bool isLeaving = false; // a choice has been made that opens the letter grid
};
