/*
 * Decides which sounds are heard and how loud, and leaves the playing to `Audio`. Effects pass
 * through `playEffect`, which asks for the sound setting each time, while letters and music go to
 * `Audio` directly. Making the instance preloads the common sounds, fills the playback profiles,
 * writes the settings of a first launch and starts the music. The music is one sound whose id is
 * kept, so that later calls change its volume instead of starting a second one. The profiles and
 * the ids of voice and success sounds are shared by the whole file.
 */
#include "app/GameSoundManager.h"

#include "app/GameManager.h"
#include "app/LocalizationManager.h"
#include "engine/core/Log.h"
#include "engine/files/Settings.h"
#include "engine/scene/Director.h"

using engine::Audio;
using engine::PlaybackProfile;
using engine::Settings;

namespace {

// Both the key and the value stored under it: any text there means that the first-launch settings
// have been written.
constexpr const char* kLaunchStatus = "AppLaunchStatus";
constexpr const char* kSound = "ControlSound";
constexpr const char* kMusic = "BackgroundMusic";

// None of these is 0, since the music is turned down and not stopped. `kMusicOff` serves the
// tracing scene and a start with the music setting off, `kMusicSwitchedOff` the moment of
// switching it off.
constexpr float kMusicOn = 1.0f;
constexpr float kMusicOff = 0.1f;
constexpr float kMusicSwitchedOff = 0.05f;

// Empty until `loadDefaults` fills them. They are handed to `Audio` by address, so they live
// outside any function.
PlaybackProfile _audioProfileTraceLetter;
PlaybackProfile _audioProfileTraceSuccessKidsYay;
PlaybackProfile _audioProfileTraceLetterSequentially;

int letterAudioId = Audio::kInvalidId; // what the voice says

// The last success show's sounds.
int audioIdTraceSuccessFireWorks = Audio::kInvalidId;
// Kept so that `stopAllGameSucessSound` can reach the sounds; a new show overwrites both ids.
int audioIdTraceSuccessKidsYay = Audio::kInvalidId;

void preloadCommonSounds() {
	for (const char* fileName : {"letter_tracing_beep.wav", "letter_tracing_melody.wav",
	                             "letter_tracing_tick.wav", "letter_tracing.mp3", "bg_music.wav"})
		Audio::get().preload(fileName);
	// Covers "A.mp3" to "Z.mp3", the names that `getEnSoundFileNameForLetter` builds for single
	// English letters.
	for (char letter = 'A'; letter <= 'Z'; ++letter)
		Audio::get().preload(std::string(1, letter) + ".mp3");
}

void saveBool(const char* key, bool value) {
	Settings::get().setBool(key, value);
	Settings::get().flush();
}

/// The screen on which a sound belongs takes it along when it is left.
void giveToRunningScene(int audioId) {
	// There may be no scene yet, and a muted effect has no valid id; in both cases nothing is
	// handed over.
	engine::Scene* scene = engine::Director::get().runningScene();
	if (scene && audioId != Audio::kInvalidId)
		scene->ownSound(audioId);
}

} // namespace

GameSoundManager* GameSoundManager::getInstance() {
	static GameSoundManager* instance = nullptr;
	if (!instance) {
		instance = new GameSoundManager;
		instance->loadDefaults();
	}
	return instance;
}

void GameSoundManager::loadDefaults() {
	preloadCommonSounds();
	_audioProfileTraceLetter = {"AudioProfileTraceLetter", 1000, 0.1f};
	_audioProfileTraceSuccessKidsYay = {"AudioProfileTraceLetter1", 5, 1.1f};
	_audioProfileTraceLetterSequentially = {"AudioProfileTraceLetterSequentially", 1000, 0.05f};
	bgMusicAudioId = Audio::kInvalidId;

	// Must come before the music setting is read below: on a first launch that setting is still
	// unset and would count as off.
	if (Settings::get().getString(kLaunchStatus).empty())
		initializeDefaultValues();
	engine::log("Default Sound -- [%s]", Settings::get().getString(kLaunchStatus).c_str());
	// After `initializeDefaultValues` the music has been started already, and this call merely
	// sets the same volume again.
	playBackgroundMusicWithVolume(getPlayBgMusicStatus() ? kMusicOn : kMusicOff);
}

void GameSoundManager::initializeDefaultValues() {
	// Set directly and not through `saveBool`, which would flush each value by itself.
	Settings::get().setBool(kSound, true);
	Settings::get().setBool(kMusic, true);
	playBackgroundMusicWithVolume(kMusicOn);
	GameManager::getInstance()->resetDefaultValues();
	// All defaults reach the disk together, so that a launch cut short is simply the first one again.
	Settings::get().setString(kLaunchStatus, kLaunchStatus);
	Settings::get().flush();
}

// Music.

bool GameSoundManager::getPlayBgMusicStatus() {
	return Settings::get().getBool(kMusic);
}

void GameSoundManager::setBackgroundMusicStatusTrunOn(bool on) {
	// Saved first, then made audible at once; the sound goes on in both cases.
	saveBool(kMusic, on);
	playBackgroundMusicWithVolume(on ? kMusicOn : kMusicSwitchedOff);
}

void GameSoundManager::playBackgroundMusicWithVolume(float volume) {
	// If the kept id no longer plays, or nothing was started yet, the music starts afresh and its
	// new id replaces the old one.
	if (Audio::get().isPlaying(bgMusicAudioId))
		Audio::get().setVolume(bgMusicAudioId, volume);
	else
		bgMusicAudioId = Audio::get().play("bg_music.mp3", true, volume);
}

void GameSoundManager::stopBackgroundMusicForTracingScene() {
	// Turns the music down to 0.1 and lets it run, despite the name. Whoever leaves the tracing
	// scene has to raise the volume again.
	playBackgroundMusicWithVolume(kMusicOff);
}

// Effects.

bool GameSoundManager::getControlSoundStatus() {
	return Settings::get().getBool(kSound);
}

void GameSoundManager::setSoundStatusTrunOn(bool on) {
	saveBool(kSound, on);
}

int GameSoundManager::playEffect(const std::string& fileName, float volume, const PlaybackProfile* profile) {
	// The one gate for effects. With sound off the caller gets `kInvalidId`. A change of the
	// setting holds from the next effect on and doesn't touch what is playing.
	return getControlSoundStatus() ? Audio::get().play(fileName, false, volume, profile) : Audio::kInvalidId;
}

void GameSoundManager::playSoundForLetterTrace() {
	static const std::string fileName = "letter_tracing.mp3"; // made once: each touch on a letter asks
	playEffect(fileName, 1.0f, &_audioProfileTraceLetter);
}

void GameSoundManager::playSoundForCurrentLetterTraceSequencetially() {
	playEffect("letter_stroke_preview.mp3", 0.2f, &_audioProfileTraceLetterSequentially);
}

void GameSoundManager::playSoundForLetterTracingSegmentReachSucess(float volume) {
	playEffect("tracing_section_reached.mp3", volume);
}

void GameSoundManager::playButtonClickSoundEffect() {
	playEffect("button_click.mp3", 1.0f);
}

void GameSoundManager::playSoundWithFileName(std::string fileName) {
	playEffect(fileName, 1.0f);
}

void GameSoundManager::playControlSoundWithNameBasedOnState(std::string fileName) {
	// The test is here for the log line; `playEffect` alone would keep silent too.
	if (getControlSoundStatus())
		playEffect(fileName, 1.0f);
	else
		engine::log("Dont play the control sound as it is disabled");
}

void GameSoundManager::playGameSucessSound() {
	// Returning early leaves the ids of the previous show in place.
	if (!getControlSoundStatus())
		return;
	audioIdTraceSuccessFireWorks = playEffect("fireworks.mp3", 1.0f);
	audioIdTraceSuccessKidsYay =
		playEffect("sucess_letter_tracing.mp3", 1.0f, &_audioProfileTraceSuccessKidsYay);
	// Hands both sounds to the scene that runs at this moment, so call this while the screen they
	// belong to is still showing.
	giveToRunningScene(audioIdTraceSuccessFireWorks);
	giveToRunningScene(audioIdTraceSuccessKidsYay);
}

void GameSoundManager::stopAllGameSucessSound() {
	Audio::get().stop(audioIdTraceSuccessKidsYay);
	Audio::get().stop(audioIdTraceSuccessFireWorks);
}

// Letters.

void GameSoundManager::preloadAudioFilesForSelectedCategory() {
	engine::log("----------Loding Audio Files--------");
	// The category's letters must have been loaded by `LocalizationManager` before; with an empty
	// list nothing is preloaded.
	for (const auto& letter :
	     LocalizationManager::getInstance()->getLettersModalForCurrentlySelectedCategory())
		Audio::get().preload(letter->sound);
}

void GameSoundManager::playLetterSound(std::string fileName) {
	// The old id has to be stopped before it is overwritten, or that voice could no longer be
	// reached. The sound setting isn't asked.
	Audio::get().stop(letterAudioId);
	letterAudioId = Audio::get().play(fileName);
	engine::log("Playing Letter %s", fileName.c_str());
}

std::string GameSoundManager::getEnSoundFileNameForLetter(std::string letterKey) {
	const std::string category = LocalizationManager::getInstance()->getCurrentLanguageSelectedCategory();
	// Cursive keys carry a "c_" that the sound files lack: in English "c_a" becomes "a" and then
	// "A.mp3". In another category or language the mark stays, giving "C_A.mp3". The loop ends
	// because each round shortens the key by two.
	const bool isCursive = category == "cursive_captial_letters" || category == "cursive_small_letters";
	if (isCursive && LocalizationManager::getInstance()->getCurrentTracingLanguageKey() == "en")
		for (std::size_t at; (at = letterKey.find("c_")) != std::string::npos;)
			letterKey.erase(at, 2);
	// Changes only a to z; the bytes of other UTF-8 letters lie outside that range and stay as
	// they are.
	for (char& letter : letterKey)
		if (letter >= 'a' && letter <= 'z')
			letter = static_cast<char>(letter - 'a' + 'A');
	return letterKey + ".mp3";
}
