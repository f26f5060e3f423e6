/*
 * Keeps progress, blind mode and the learning language in the settings store, and offers small
 * helpers for paths, the background and random numbers. Nothing that is stored there is cached: a
 * getter asks the store anew, so a change is seen by the next call. Levels, the scale factor and
 * the language code are flushed as they are set, whereas blind mode waits for a later flush. The
 * picked letter is held in memory only.
 */
#include "app/GameManager.h"

#include "app/LocalizationManager.h"
#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/scene/Director.h"

#include <algorithm>

using engine::Ref;
using engine::Settings;
using engine::Sprite;

namespace {

// These strings are the names on disk: altering one cuts players off from the value saved under
// it.
constexpr const char* kBlindMode = "kBlindMode";
constexpr const char* kCurrentLevel = "gameCurrentLevel";
constexpr const char* kMaxUnlockedLevel = "MaxUnlockedLevel";
constexpr const char* kSpriteScaleFactor = "SpriteScaleFactor";
const std::string kLanguageCode = "CurrentlyLearningLangauge"; // made once: each touch on a letter asks

void saveInt(const char* key, int value) {
	Settings::get().setInt(key, value);
	Settings::get().flush();
}

} // namespace

GameManager* GameManager::getInstance() {
	static GameManager* instance = nullptr;
	if (!instance) {
		instance = new GameManager;
		instance->loadDefaults();
	}
	return instance;
}

void GameManager::loadDefaults() {
	engine::Audio::get().preload("audio/SoundEffectsFX009/FX090.mp3");
}

void GameManager::resetDefaultValues() {
	// Left without a flush, because `GameSoundManager::initializeDefaultValues` flushes all
	// first-launch values in one go.
	Settings::get().setBool(kBlindMode, true);
}

bool GameManager::isBlindModeEnabled() {
	return Settings::get().getBool(kBlindMode);
}

void GameManager::toggleBlindMode() {
	Settings::get().setBool(kBlindMode, !isBlindModeEnabled());
}

int GameManager::getUserCurrentLevel() {
	return Settings::get().getInt(kCurrentLevel);
}

void GameManager::saveUserCurrentLevel(int level) {
	saveInt(kCurrentLevel, level);
}

void GameManager::updateUserLevelToNext() {
	// There is no upper bound here; the caller has to know how many levels exist.
	saveUserCurrentLevel(getUserCurrentLevel() + 1);
}

int GameManager::getMaxUnlockedLevel() {
	return Settings::get().getInt(kMaxUnlockedLevel);
}

void GameManager::synchronizeMaxUnlockedLevel() {
	const int highest = getMaxUnlockedLevel();
	const int current = getUserCurrentLevel();
	engine::log("%d is current level %d is max curr level", current, highest);
	// Call this before `updateUserLevelToNext`: with both at 3 the highest becomes 4, but a
	// current level already moved on to 4 no longer equals 3 and unlocks nothing. Replaying level
	// 1 leaves the highest as it is.
	if (current == highest)
		saveInt(kMaxUnlockedLevel, highest + 1);
}

engine::PropertyValue::Dictionary GameManager::getCurrentLevelValueMapDetails() {
	// The file is read again at each call; level 3 looks up the entry "level_3".
	const engine::PropertyValue levels = engine::readPropertyList("res/game_level.plist");
	return levels["level_" + std::to_string(getUserCurrentLevel())].asDictionary();
}

void GameManager::saveCurrentContentScaleFactor(int factor) {
	saveInt(kSpriteScaleFactor, factor);
}

int GameManager::getCurrentContentScaleFactor() {
	return Settings::get().getInt(kSpriteScaleFactor);
}

void GameManager::saveCurrentlyLearningLangaugeCode(std::string code) {
	Settings::get().setString(kLanguageCode, code);
	Settings::get().flush();
}

std::string GameManager::getCurrentlyLearningLangaugeCodeFromDefaults() {
	return Settings::get().getString(kLanguageCode);
}

bool GameManager::isThisGameDesignedForDrawing() {
	// The language code doubles as the mode switch, so the answer counts only once
	// `LocalizationManager` has selected a language and saved its code.
	return getCurrentlyLearningLangaugeCodeFromDefaults() == "drawing";
}

Ref<Sprite> GameManager::getScaledBackgroundImageForLayer() {
	const Ref<Sprite> background = Sprite::withFile("dravel_resources/background.png");
	if (!background->hasPicture())
		return nullptr;
	background->texture()->leaveOutSmallerCopies();
	const engine::Size visible = engine::Director::get().visibleRect().size;
	const engine::Size image = background->contentSize();
	// The larger ratio covers both sides, and the surplus hangs over. A visible 960 x 450 with an
	// image of 1024 x 768 gives max(0.94, 0.59), so the image becomes 960 x 720.
	background->setScale(std::max(visible.width / image.width, visible.height / image.height));
	return background;
}

std::string GameManager::getFileNameForPath(const std::string& path) {
	// Without a '/' `rfind` gives `npos`, and adding 1 wraps it to 0: the whole path comes back. A
	// path that ends in '/' gives an empty name.
	return path.substr(path.rfind('/') + 1);
}

std::string GameManager::getFileNameWithoutExtension(const std::string& name) {
	// Only the last ending goes: "a.b.png" becomes "a.b". Folders in front stay, which
	// `LocalizationManager` relies on for the paths of downloaded sheets.
	const std::size_t dot = name.rfind('.');
	return dot == std::string::npos ? "" : name.substr(0, dot);
}

std::string GameManager::getAssetDownloadableStoragePath() {
	// Callers append folder names directly, so the closing '/' has to stay.
	return engine::Files::get().writableFolder() + "AssetsManager/";
}

bool GameManager::isCurrentLanguageAssetsAlreadyLoaded() {
	const LanguageModal* language =
		LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	// Only the folder's existence is tested, not what it holds; without a current language the
	// answer is false.
	return language && engine::Files::get().isFolder(getAssetDownloadableStoragePath() +
	                                                 "DravelRemoteAssets/" + language->enName);
}

int GameManager::getRandomNumberBetweenNumbers(int low, int high) {
	return low == high ? low : engine::randomInt(low, high);
}
