/*
 * Tests the sound manager through the stage's record of started sounds and through what the audio
 * engine says is still playing. Fetching the manager starts the music, so the first entry in the
 * record is the music and the tests' own sounds follow it.
 */
#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "engine/files/Files.h"
#include "engine/scene/Scene.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace {

class Sounds : public testing::Test {
protected:
	Sounds() {
		// Set before the manager is fetched, as it has to find the music file at once.
		Files::get().setSearchFolders({"sounds", "music", "LanguageAssets/Common_Assets/sounds"});
		sounds = GameSoundManager::getInstance();
	}
	float musicVolume() const { return Audio::get().volume(stage.sounds.front().id); }

	Stage stage;
	GameSoundManager* sounds = nullptr;
};

} // namespace

// Switching the music off only lowers it to 0.05, and the tracing scene sets it to 0.1. The track
// itself is never stopped, so there is still one start after 300 seconds.
TEST_F(Sounds, TheMusicStartsOnceAndOnlyChangesItsVolume) {
	EXPECT_FLOAT_EQ(musicVolume(), 1.0f);
	sounds->setBackgroundMusicStatusTrunOn(false);
	EXPECT_FLOAT_EQ(musicVolume(), 0.05f);
	sounds->setBackgroundMusicStatusTrunOn(true);
	EXPECT_FLOAT_EQ(musicVolume(), 1.0f);
	sounds->stopBackgroundMusicForTracingScene();
	EXPECT_FLOAT_EQ(musicVolume(), 0.1f);
	sounds->stopAllGameSucessSound(); // none has played yet
	stage.run(300.0f);
	EXPECT_TRUE(Audio::get().isPlaying(stage.sounds.front().id));
	EXPECT_EQ(stage.countOfSound("bg_music.mp3"), 1);
}

// Four different ways to play an effect have to stay silent while sound is off, but a letter is
// still heard.
TEST_F(Sounds, EffectsKeepToTheSettingAndLettersDoNot) {
	sounds->setSoundStatusTrunOn(false);
	sounds->playButtonClickSoundEffect();
	sounds->playSoundWithFileName("page_turn.mp3");
	sounds->playGameSucessSound();
	sounds->playControlSoundWithNameBasedOnState("page_turn.mp3");
	EXPECT_EQ(stage.sounds.size(), 1u) << "the music alone";
	EXPECT_TRUE(stage.hasLogged("Dont play the control sound as it is disabled"));
	sounds->playLetterSound("A.mp3");
	EXPECT_EQ(stage.countOfSound("A.mp3"), 1);
}

TEST_F(Sounds, LettersAreSaidByOneVoice) {
	for (int tap = 0; tap < 8; ++tap)
		sounds->playLetterSound("A.mp3");
	const auto isHeard = [](const Audio::Start& start) { return Audio::get().isPlaying(start.id); };
	EXPECT_EQ(stage.countOfSound("A.mp3"), 8);
	// All 8 taps start a sound, but each one ends the one before.
	EXPECT_EQ(std::ranges::count_if(stage.sounds, isHeard), 2) << "the music and the last tap's";
}

TEST_F(Sounds, TracingSoundsDoNotPileUp) {
	// Sixty frames make one second, with both sounds asked for in each. About 10 and 20 starts
	// mean one every 0.1 and 0.05 seconds; the tolerance allows for rounding to frames.
	for (int i = 0; i < 60; ++i) {
		sounds->playSoundForLetterTrace();
		sounds->playSoundForCurrentLetterTraceSequencetially();
		stage.run(1.0f / 60.0f);
	}
	EXPECT_NEAR(stage.countOfSound("letter_tracing.mp3"), 10, 1);
	EXPECT_NEAR(stage.countOfSound("letter_stroke_preview.mp3"), 20, 2);
}

TEST_F(Sounds, TheSuccessSoundsEndWithTheirScreen) {
	Director::get().runScene(Scene::create());
	sounds->playGameSucessSound();
	// The second call adds fireworks but doesn't start the other sound again.
	sounds->playGameSucessSound();
	EXPECT_EQ(stage.countOfSound("fireworks.mp3"), 2);
	EXPECT_EQ(stage.countOfSound("sucess_letter_tracing.mp3"), 1);
	Director::get().replaceScene(Scene::create(), Transition::Fade, 1.0f);
	// No time has passed since the change of scene, so the sounds have to end at its start and not
	// after the fade. Only the looped music plays on.
	for (const Audio::Start& start : stage.sounds)
		EXPECT_EQ(Audio::get().isPlaying(start.id), start.looped) << start.fileName;
}

// Letters are put in capitals, prefix included. With English cursive small letters selected the
// prefix is dropped, so "c_b" gives "B.mp3" where it gave "C_B.mp3" before.
TEST_F(Sounds, EnglishLettersNameTheirFiles) {
	LocalizationManager* languages = LocalizationManager::getInstance();
	EXPECT_EQ(sounds->getEnSoundFileNameForLetter("q"), "Q.mp3");
	EXPECT_EQ(sounds->getEnSoundFileNameForLetter("c_b"), "C_B.mp3");
	languages->setCurrentTracingLanguageKey("en");
	languages->setCurrentLanguageSelectedCategory("cursive_small_letters");
	EXPECT_EQ(sounds->getEnSoundFileNameForLetter("c_b"), "B.mp3");
}
