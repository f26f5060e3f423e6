#pragma once

#include "app/records/LangaugeCategory.h"
#include "app/records/LanguageModal.h"
#include "app/records/LetterModal.h"
#include "engine/core/RefCounted.h"

#include <rapidjson/document.h>

#include <map>
#include <string>
#include <vector>

/// Knows the languages that this edition offers, and of the current one its letters, their categories, its
/// texts and its letter images. The catalogue and the language packs are JSON files; whatever is missing or
/// damaged in them reads as empty.
class LocalizationManager : public engine::RefCounted {
public:
	static LocalizationManager* getInstance();
	bool init() { return true; }
	void loadDefaults();

	/// The catalogue's languages that this edition offers, in its order.
	std::vector<engine::Ref<LanguageModal>> languages;

	// Languages.
	void loadAllAvailableLangauge();
	/// Selects the edition's language.
	void loadCurrentLocalizedLanguage();
	/// Selects a language: stores its code, reads its pack, loads its letter images. A pack that can't be
	/// read leaves the one before in its place.
	void updateJsonDocuemtForSelectedLangauge(std::string code);
	/// The current language, else the first one; null when the catalogue has none.
	LanguageModal* getCurrentSelectedLangaugeValueModal();
	std::vector<engine::Ref<LanguageModal>> getAllAvailableLangauge() { return languages; }
	virtual std::string getCurrentTracingLanguageKey() const { return currentTracingLanguageKey; }
	virtual void setCurrentTracingLanguageKey(std::string code) {
		currentTracingLanguageKey = std::move(code);
	}

	// Categories.
	std::vector<engine::Ref<LangaugeCategory>> getAllCategoriesForCurrentLangauge();
	/// Empty until one is chosen.
	virtual std::string getCurrentLanguageSelectedCategory() const { return currentLanguageSelectedCategory; }
	virtual void setCurrentLanguageSelectedCategory(std::string key) {
		currentLanguageSelectedCategory = std::move(key);
	}
	/// The chosen category's name for display.
	std::string getSelectedCategoriesValueForCurrentSelectedCategory();

	// Letters.
	/// Reads the chosen category's letters from the pack.
	void loadLettersModalForCurrentlySelectedCategory();
	/// Reads a category's letters and adds them to those of the chosen one.
	std::vector<engine::Ref<LetterModal>> getLettersModalForCategory(std::string category);
	std::vector<engine::Ref<LetterModal>> getLettersModalForCurrentlySelectedCategory() {
		return selectedCategoryLetters;
	}

	// Texts.
	std::string getLocalizedStringForKey(std::string key);
	static std::string getString(std::string key);

	// Sprite sheets.
	/// Loads every sheet of a folder; the folder has to be a search folder.
	void loadSpriteFramesToCache(std::string folder);
	/// Lets go of all languages' letter images and loads those of one.
	void reloadSpriteFrameCacheForCurrentLanguage(std::string enName);
	/// Loads what was downloaded for the current language, in place of what an earlier download had there.
	/// Its pictures cover those of the same names, also when the language is selected again.
	void loadRemoteSpriteFramesToCacheForCurrrentLanguage();

private:
	/// The pack's "language_categories", or null with a log line.
	const rapidjson::Value* categoriesOfPack() const;
	/// Puts the downloaded sheets of a language above all others.
	void showDownloadedSheets(const std::string& enName);

	rapidjson::Document languagesDocument;
	rapidjson::Document languagePackDocument;
	std::string currentTracingLanguageKey;
	std::string currentLanguageSelectedCategory;
	std::vector<engine::Ref<LetterModal>> selectedCategoryLetters;
	std::map<std::string, std::vector<std::string>> downloadedSheets; // by `enName`; paths without an ending
};
