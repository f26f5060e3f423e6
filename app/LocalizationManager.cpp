/*
 * Turns the language catalogue and the language pack into languages, categories, letters and
 * texts, and keeps the cached letter images in step with the current language. `loadDefaults`
 * reads the catalogue first, because selecting a language looks it up there. A selection stores
 * the code, swaps in the pack and reloads the sprite sheets, with downloaded ones added last.
 * Categories and texts come from the pack held in memory, while letters are parsed from the file
 * again and gathered in one shared list. Absent data ends as an empty string, an empty list or
 * null.
 */
#include "app/LocalizationManager.h"

#include "app/Edition.h"
#include "app/GameManager.h"
#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/SpriteFrame.h"

#include <algorithm>
#include <set>
#include <utility>

using engine::Files;
using engine::Ref;
using engine::SpriteFrameCache;

namespace {

constexpr const char* kCategories = "language_categories";
constexpr const char* kCommonLetters = "LanguageAssets/Common_Assets/letters";

/// Reads a JSON file of the search folders. False, with one log line a file, when it is missing or damaged;
/// `document` stays as it is then.
bool parseFile(const std::string& fileName, rapidjson::Document& document) {
	// A missing file becomes empty text, which RapidJSON reports as a parse error, so missing and
	// damaged files take the same way out.
	const std::string text = Files::get().read(fileName).value_or("");
	rapidjson::Document parsed;
	// Iterative: a file that nests without end runs out of memory, not of stack.
	parsed.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());
	if (parsed.HasParseError()) {
		// Remembers the names for the whole run, so that repeated selections don't fill the log.
		static std::set<std::string> reported;
		if (reported.insert(fileName).second)
			engine::log("The language file \"%s\" is missing or damaged", fileName.c_str());
		return false;
	}
	// The old content moves into `parsed` and is freed on return: pointers obtained from
	// `document` earlier are dead after this.
	document.Swap(parsed);
	return true;
}

const rapidjson::Value* member(const rapidjson::Value& object, const std::string& name) {
	// `FindMember` may be called on objects only. A document that was never filled is null, so it
	// ends here as well.
	if (!object.IsObject())
		return nullptr;
	// `StringRef` copies nothing; `name` merely has to outlive the search. The result points into
	// the document and lasts as long as its content.
	const auto found = object.FindMember(rapidjson::Value(rapidjson::StringRef(name.data(), name.size())));
	return found == object.MemberEnd() ? nullptr : &found->value;
}

std::string text(const rapidjson::Value& value) {
	// Numbers, lists and null give an empty string. The explicit length keeps text with a zero
	// character whole.
	return value.IsString() ? std::string(value.GetString(), value.GetStringLength()) : "";
}

std::string memberText(const rapidjson::Value& object, const std::string& name) {
	const rapidjson::Value* value = member(object, name);
	return value ? text(*value) : "";
}

std::string lettersFolder(const std::string& enName) {
	return "LanguageAssets/" + enName + "/letters";
}

/// The names that a folder's files have without folder and extension, each once, in the folder's order.
std::vector<std::string> baseNames(const std::string& folder) {
	std::vector<std::string> names;
	for (const std::string& entry : Files::get().list(folder)) {
		GameManager* files = GameManager::getInstance();
		const std::string name = files->getFileNameWithoutExtension(files->getFileNameForPath(entry));
		// "a.plist" and "a.png" give "a" once. Entries without an extension, such as subfolders,
		// come back empty from the helper and are left out.
		if (!name.empty() && std::ranges::find(names, name) == names.end())
			names.push_back(name);
	}
	return names;
}

} // namespace

LocalizationManager* LocalizationManager::getInstance() {
	static LocalizationManager* instance = nullptr;
	if (!instance) {
		instance = new LocalizationManager;
		instance->loadDefaults();
	}
	return instance;
}

void LocalizationManager::loadDefaults() {
	// The order counts: selecting a language needs the catalogue's `enName` to find its sheets.
	// The shared letter images belong to no language and are added after them.
	loadAllAvailableLangauge();
	loadCurrentLocalizedLanguage();
	loadSpriteFramesToCache(kCommonLetters);
	selectedCategoryLetters.clear();
}

// Languages.

void LocalizationManager::loadAllAvailableLangauge() {
	// An unreadable catalogue leaves the languages as they were, whereas a readable one without
	// this edition's entry empties the list.
	if (!parseFile("available_languages.json", languagesDocument))
		return;
	languages.clear();
	const rapidjson::Value* entry = member(languagesDocument, editionLanguageCode);
	if (!entry || !entry->IsObject()) {
		engine::log("The language catalogue doesn't offer \"%s\"", editionLanguageCode);
		return;
	}
	auto language = engine::makeRef<LanguageModal>();
	language->code = editionLanguageCode;
	language->enName = memberText(*entry, "en_name");
	language->nativeName = memberText(*entry, "native_name");
	language->playstorePackage = memberText(*entry, "playstore_package");
	// Anything but "ltr" counts as right to left, a missing entry included.
	language->isLeftToRight = memberText(*entry, "writing_direction") == "ltr";
	languages.push_back(language);
}

void LocalizationManager::loadCurrentLocalizedLanguage() {
	updateJsonDocuemtForSelectedLangauge(editionLanguageCode);
}

void LocalizationManager::updateJsonDocuemtForSelectedLangauge(std::string code) {
	// The code is set and saved before the pack is read, so it stays selected even if reading
	// fails; the earlier pack and letter images then remain. The lookup below also depends on the
	// new key.
	setCurrentTracingLanguageKey(code);
	GameManager::getInstance()->saveCurrentlyLearningLangaugeCode(code);
	if (!parseFile(code + ".json", languagePackDocument))
		return;
	if (const LanguageModal* language = getCurrentSelectedLangaugeValueModal())
		reloadSpriteFrameCacheForCurrentLanguage(language->enName);
}

LanguageModal* LocalizationManager::getCurrentSelectedLangaugeValueModal() {
	if (languages.empty())
		return nullptr;
	// An unknown code falls back to the first language. The pointer is borrowed from `languages`,
	// so hold a `Ref` to keep the object beyond a reload of the catalogue.
	const auto current = std::ranges::find(languages, currentTracingLanguageKey,
	                                       [](const Ref<LanguageModal>& language) { return language->code; });
	return current == languages.end() ? languages.front().get() : current->get();
}

// Categories.

const rapidjson::Value* LocalizationManager::categoriesOfPack() const {
	const rapidjson::Value* categories = member(languagePackDocument, kCategories);
	if (!categories)
		engine::log("No Memeber found");
	// An entry that exists but is no object gives null too, only without the log line.
	return categories && categories->IsObject() ? categories : nullptr;
}

std::vector<Ref<LangaugeCategory>> LocalizationManager::getAllCategoriesForCurrentLangauge() {
	std::vector<Ref<LangaugeCategory>> categories;
	const rapidjson::Value* members = categoriesOfPack();
	if (!members)
		return categories;
	for (const auto& entry : members->GetObject()) {
		auto category = engine::makeRef<LangaugeCategory>();
		// The key serves twice: here it leads to the display name, and at the top level of the
		// pack the same key leads to the category's letters.
		category->key = text(entry.name);
		category->name = text(entry.value);
		categories.push_back(category);
	}
	return categories;
}

std::string LocalizationManager::getSelectedCategoriesValueForCurrentSelectedCategory() {
	const rapidjson::Value* members = categoriesOfPack();
	return members ? memberText(*members, currentLanguageSelectedCategory) : "";
}

// Letters.

void LocalizationManager::loadLettersModalForCurrentlySelectedCategory() {
	// `getLettersModalForCategory` appends, so without this a second load would list each letter
	// twice.
	selectedCategoryLetters.clear();
	getLettersModalForCategory(currentLanguageSelectedCategory);
}

std::vector<Ref<LetterModal>> LocalizationManager::getLettersModalForCategory(std::string category) {
	rapidjson::Document pack;
	// The result needs no check: after a failure `pack` stays null and the lookup below finds
	// nothing. The texts are copied into the letters, so nothing refers to `pack` after the
	// return.
	parseFile(currentTracingLanguageKey + ".json", pack);
	if (!member(languagePackDocument, category))
		engine::log("No Memeber found");
	const rapidjson::Value* letters = member(pack, category);
	// A category that is missing or no list adds nothing; the letters gathered so far are
	// returned.
	if (!letters || !letters->IsArray())
		return selectedCategoryLetters;
	for (const auto& entry : letters->GetArray()) {
		engine::log("----- Pringing Objects ---");
		auto letter = engine::makeRef<LetterModal>();
		// A missing field becomes an empty string, and the letter is added all the same.
		letter->letter = memberText(entry, "letter");
		letter->sprite = memberText(entry, "sprite");
		letter->sound = memberText(entry, "sound");
		letter->alias = memberText(entry, "alias");
		letter->pronounciation = memberText(entry, "pronounciation");
		selectedCategoryLetters.push_back(letter);
	}
	// Returns the whole shared list, not just this category: with 26 letters loaded, asking for
	// one of 10 gives 36.
	return selectedCategoryLetters;
}

// Texts.

std::string LocalizationManager::getLocalizedStringForKey(std::string key) {
	// Finds only texts at the top level of the pack; an unknown key gives an empty string, not the
	// key.
	return memberText(languagePackDocument, key);
}

std::string LocalizationManager::getString(std::string key) {
	return getInstance()->getLocalizedStringForKey(std::move(key));
}

// Sprite sheets.

void LocalizationManager::loadSpriteFramesToCache(std::string folder) {
	// A language's folder is no search folder yet when the language is
	// first selected; there is nothing to load then.
	for (const std::string& name : baseNames(folder))
		if (Files::get().exists(name + ".plist"))
			SpriteFrameCache::get().addSheet(name + ".plist", name + ".png");
}

void LocalizationManager::reloadSpriteFrameCacheForCurrentLanguage(std::string enName) {
	// Sheets of all languages go, since the cache doesn't tell which one was shown before. The
	// names come from the packaged folders, so downloaded sheets are left to
	// `showDownloadedSheets`.
	for (const auto& language : languages)
		for (const std::string& name : baseNames(lettersFolder(language->enName)))
			SpriteFrameCache::get().removeSheet(name + ".plist");
	loadSpriteFramesToCache(lettersFolder(enName));
	// Has to follow the packaged sheets, or these would cover the downloaded pictures of the same
	// names.
	showDownloadedSheets(enName);
}

void LocalizationManager::showDownloadedSheets(const std::string& enName) {
	SpriteFrameCache& cache = SpriteFrameCache::get();
	// A language without downloads gets an empty list here, and the loop does nothing.
	for (const std::string& sheet : downloadedSheets[enName]) {
		// Taken out first, so that a sheet which is loaded already still becomes the latest one.
		cache.removeSheet(sheet + ".plist");
		cache.addSheet(sheet + ".plist", sheet + ".png");
	}
}

void LocalizationManager::loadRemoteSpriteFramesToCacheForCurrrentLanguage() {
	const LanguageModal* language = getCurrentSelectedLangaugeValueModal();
	if (!language)
		return;
	GameManager* paths = GameManager::getInstance();
	const std::string folder =
		paths->getAssetDownloadableStoragePath() + "DravelRemoteAssets/" + language->enName;
	Files::get().addSearchFolder(folder + "/letters");
	Files::get().addSearchFolder(folder + "/sounds/");

	SpriteFrameCache& cache = SpriteFrameCache::get();
	// The reference is to the map's own list, so what is pushed below is what
	// `showDownloadedSheets` goes through at the end.
	std::vector<std::string>& sheets = downloadedSheets[language->enName];
	// Empties the list while going through its old names; otherwise sheets that the new download
	// no longer has would stay listed.
	for (const std::string& sheet : std::exchange(sheets, {}))
		cache.removeSheet(sheet + ".plist");
	// The caches let go after the old sheets are removed and before new ones are added, so that a
	// file replaced under the same name is read again.
	cache.forgetRemoved();
	engine::TextureCache::get().forgetDownloaded();
	engine::Audio::get().forgetFiles();
	// The folder stays in the stored name: ".../letters/a.plist" is kept as ".../letters/a", to
	// which ".plist" and ".png" are added later.
	for (const std::string& entry : Files::get().list(folder + "/letters"))
		if (entry.ends_with(".plist"))
			sheets.push_back(paths->getFileNameWithoutExtension(entry));
	showDownloadedSheets(language->enName);
}
