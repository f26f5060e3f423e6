#pragma once

#include "engine/audio/Audio.h"
#include "engine/core/RefCounted.h"

#include <string>

/// Plays the game's sounds. Effects keep to the sound setting; spoken letters are heard always. The music
/// runs from the first moment to the last: switching it off only turns it down.
class GameSoundManager : public engine::RefCounted {
public:
	static GameSoundManager* getInstance();
	bool init() { return true; }
	void loadDefaults();
	/// The first launch's settings.
	void initializeDefaultValues();

	// Music.
	bool getPlayBgMusicStatus();
	void setBackgroundMusicStatusTrunOn(bool on);
	/// Starts the music, or only sets its volume when it plays already.
	void playBackgroundMusicWithVolume(float volume);
	void stopBackgroundMusicForTracingScene();

	// Effects.
	bool getControlSoundStatus();
	void setSoundStatusTrunOn(bool on);
	void playSoundForLetterTrace();
	void playSoundForCurrentLetterTraceSequencetially();
	void playSoundForLetterTracingSegmentReachSucess(float volume);
	void playButtonClickSoundEffect();
	void playSoundWithFileName(std::string fileName);
	void playControlSoundWithNameBasedOnState(std::string fileName);
	/// Both sounds end when the screen that runs now is left.
	void playGameSucessSound();
	void stopAllGameSucessSound();

	// Letters.
	void preloadAudioFilesForSelectedCategory();
	/// There is one voice: what it was saying fades out.
	void playLetterSound(std::string fileName);
	/// The file of an English letter's sound.
	std::string getEnSoundFileNameForLetter(std::string letterKey);

private:
	int playEffect(const std::string& fileName, float volume,
	               const engine::PlaybackProfile* profile = nullptr);

	int bgMusicAudioId = engine::Audio::kInvalidId;
};
