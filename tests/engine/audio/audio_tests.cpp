/*
 * Tests playback through the shared Audio object, on WAV files that are built in memory and
 * written to the stage's folder. The Sounds tests run once without a device and once with SDL's
 * dummy driver, and expect the same of both. The Recorder tests use SDL's disk driver, which
 * writes the mixed sound to a file; each recording is one constant value, so the newest sample
 * tells which sounds play and how loudly. The stage moves the game's time, while the device runs
 * in its own, which is why some loops wait for both.
 */
#include "engine/audio/Audio.h"
#include "engine/audio/SoundLength.h"
#include "engine/files/Files.h"
#include "tests/support/Stage.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <fstream>

using namespace engine;

namespace {

// Writes the lowest byte first, as WAV files have it: 44100 in four bytes becomes 44 AC 00 00.
void append(std::string& data, std::uint32_t value, int bytes) {
	for (int i = 0; i < bytes; ++i)
		data.push_back(static_cast<char>(value >> (8 * i)));
}

/// A recording of one value: 16 bits, one channel.
std::string recording(float seconds, std::uint32_t value) {
	constexpr std::uint32_t kRate = 44100; // the device's, so that nothing has to be converted
	// Two bytes a sample. The cast comes before the doubling, so the number stays even: one second
	// has 88200 bytes.
	const auto bytes = static_cast<std::uint32_t>(seconds * kRate) * 2;
	std::string wav = "RIFF";
	// This size counts what follows it: 4 bytes for WAVE, 24 for the format chunk, 8 for the head
	// of the data chunk, and the data.
	append(wav, 36 + bytes, 4);
	wav += "WAVEfmt ";
	// The format chunk has 16 bytes: uncompressed samples, one channel, samples a second, bytes a
	// second, bytes in a sample of all channels, and bits in a sample.
	append(wav, 16, 4);
	append(wav, 1, 2);
	append(wav, 1, 2);
	append(wav, kRate, 4);
	append(wav, kRate * 2, 4);
	append(wav, 2, 2);
	append(wav, 16, 2);
	wav += "data";
	append(wav, bytes, 4);
	for (std::uint32_t i = 0; i < bytes; i += 2)
		append(wav, value, 2);
	return wav;
}

std::string silence(float seconds) {
	return recording(seconds, 0);
}

class Sounds : public testing::TestWithParam<bool> {
protected:
	Sounds() {
		Files::get().setSearchFolders({stage.writableFolder()});
		Files::get().write(stage.writableFolder() + "one.wav", silence(1.0f));
		if (GetParam()) {
			// SDL reads this when its audio starts, so it has to be set before the device is
			// opened.
			setenv("SDL_AUDIODRIVER", "dummy", 1);
			EXPECT_TRUE(Audio::get().openDevice());
		}
	}
	// Audio is shared by all tests, so a device left open would reach into the next one. This body
	// runs before the stage is destroyed.
	~Sounds() override { Audio::get().closeDevice(); }

	Stage stage;
};

TEST_P(Sounds, LastAsLongAsTheirFiles) {
	const int once = Audio::get().play("one.wav");
	const int looped = Audio::get().play("one.wav", true);
	stage.run(0.9f);
	EXPECT_TRUE(Audio::get().isPlaying(once));
	// Now 1.1 s have passed, more than the file's one second.
	stage.run(0.2f);
	EXPECT_FALSE(Audio::get().isPlaying(once));
	EXPECT_TRUE(Audio::get().isPlaying(looped));
	Audio::get().stop(looped);
	Audio::get().stop(Audio::kInvalidId);
	EXPECT_FALSE(Audio::get().isPlaying(looped));
}

TEST_P(Sounds, AProfileKeepsItsLimits) {
	// At most two at once, and at least 0.1 s between two starts. The plays below come at 0, 0,
	// 0.15, 0.3 and 1.05 s; by the last, the first sound has ended, so there is room again.
	const PlaybackProfile profile{"few", 2, 0.1f};
	const auto play = [&] {
		return Audio::get().play("one.wav", false, 1.0f, &profile) != Audio::kInvalidId;
	};
	EXPECT_TRUE(play());
	EXPECT_FALSE(play()) << "too soon";
	stage.run(0.15f);
	EXPECT_TRUE(play());
	stage.run(0.15f);
	EXPECT_FALSE(play()) << "two still play";
	stage.run(0.75f);
	EXPECT_TRUE(play());
}

TEST_P(Sounds, MoreThanThereAreChannelsAreNoTrouble) {
	for (int i = 0; i < 100; ++i)
		EXPECT_NE(Audio::get().play("one.wav"), Audio::kInvalidId);
	stage.run(1.1f);
	EXPECT_NE(Audio::get().play("one.wav"), Audio::kInvalidId);
}

TEST_P(Sounds, RestWhileTheGameDoes) {
	const int sound = Audio::get().play("one.wav");
	Audio::get().pause();
	// Steps Audio directly, not the whole stage: five seconds pass for a sound of one second, and
	// being paused it must not end.
	Audio::get().step(5.0f);
	EXPECT_TRUE(Audio::get().isPlaying(sound));
	Audio::get().resume();
	Audio::get().step(1.1f);
	EXPECT_FALSE(Audio::get().isPlaying(sound));
}

TEST_P(Sounds, ABadFileIsToldOnce) {
	// 30 bytes end in the middle of the format chunk, before there is any data.
	Files::get().write(stage.writableFolder() + "bad.wav", silence(1.0f).substr(0, 30));
	for (int i = 0; i < 3; ++i)
		for (const char* name : {"bad.wav", "nowhere.mp3", ""})
			EXPECT_EQ(Audio::get().play(name), Audio::kInvalidId);
	// Nine plays fail, but each of the three names is logged once.
	EXPECT_EQ(stage.log.size(), 3u);
}

TEST_P(Sounds, AFileThatArrivesLaterIsHeard) {
	// This failure must not be remembered in a way that hides the file once it is there.
	EXPECT_EQ(Audio::get().play("downloaded.wav"), Audio::kInvalidId);
	Files::get().write(stage.writableFolder() + "downloaded.wav", silence(1.0f));
	EXPECT_NE(Audio::get().play("downloaded.wav"), Audio::kInvalidId);
}

TEST_P(Sounds, AFileThatChangesIsHeard) {
	Audio::get().play("one.wav");
	stage.run(1.1f);
	Files::get().write(stage.writableFolder() + "one.wav", silence(3.0f));
	// The old file has been played by now. If its length of one second were still used, the new
	// sound would count as over after two.
	Audio::get().forgetFiles();
	const int id = Audio::get().play("one.wav");
	stage.run(2.0f);
	EXPECT_TRUE(Audio::get().isPlaying(id));
}

TEST_P(Sounds, TwoThatLoopDoNotDisturbEachOther) {
	Audio::get().play("one.wav", true);
	const int second = Audio::get().play("one.wav", true);
	// Mix_Playing counts the channels and leaves out SDL_mixer's separate music player. One of the
	// two loops runs there, so a single channel is busy; without a device there is none.
	EXPECT_EQ(Mix_Playing(-1), GetParam() ? 1 : 0);
	Audio::get().stop(second);
	while (Mix_Playing(-1) != 0) // until it has faded out
		stage.run(1.0f / 60.0f);
	// Stopping the second must not have stopped the first, which is the one in the music player.
	EXPECT_EQ(Mix_PlayingMusic(), GetParam() ? 1 : 0);
}

TEST(Music, ThatCannotBeDecodedIsTriedAgain) {
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	Stage stage;
	Files::get().setSearchFolders({stage.writableFolder()});
	ASSERT_TRUE(Audio::get().openDevice());
	std::string strange = silence(1.0f);
	// Byte 20 is where the format chunk names its format, after 12 bytes of file head and 8 of
	// chunk head. The sizes stay right, so the fault shows when the file is decoded and not
	// before.
	strange[20] = 99; // a format that nobody knows
	Files::get().write(stage.writableFolder() + "music.wav", strange);
	for (int i = 0; i < 3; ++i)
		EXPECT_EQ(Audio::get().play("music.wav", true), Audio::kInvalidId);
	EXPECT_EQ(stage.log.size(), 1u);
	EXPECT_EQ(stage.sounds.size(), 0u);
	// forgetFiles isn't called here: the earlier failures alone must not keep the mended file from
	// being played.
	Files::get().write(stage.writableFolder() + "music.wav", silence(1.0f));
	EXPECT_NE(Audio::get().play("music.wav", true), Audio::kInvalidId);
	Audio::get().closeDevice();
}

/// A sound device that writes down all it plays, much faster than it would be heard.
class Recorder : public testing::Test {
protected:
	Recorder() {
		// These are read when the device opens, so they are set before any test opens one. The
		// folder of the output file isn't made here: until a test makes it, opening fails, which
		// some tests rely on.
		setenv("SDL_AUDIODRIVER", "disk", 1);
		setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
		setenv("SDL_DISKAUDIODELAY", "1", 1);
		Files::get().setSearchFolders({stage.writableFolder()});
		Files::get().write(stage.writableFolder() + "low.wav", recording(1.0f, 5000));
		Files::get().write(stage.writableFolder() + "high.wav", recording(1.0f, 10000));
	}
	~Recorder() override { Audio::get().closeDevice(); }

	/// The left ear's samples.
	std::vector<int> recorded() const {
		std::ifstream file(path, std::ios::binary);
		std::vector<int> samples;
		// The output has two channels of 16 bits, the left one first, so a frame is four bytes.
		for (std::int16_t both[2]; file.read(reinterpret_cast<char*>(both), sizeof both);)
			samples.push_back(both[0]);
		return samples;
	}
	/// Of the left ear; 0 while there is none.
	int newestSample() const {
		std::ifstream file(path, std::ios::binary | std::ios::ate);
		// The file is opened at its end, so the position is its size, or -1 if there is no file;
		// then the sample stays 0.
		const std::streamoff size = file.tellg();
		std::int16_t sample = 0;
		// Goes to the last whole frame, since the device may be in the middle of writing one: a
		// size of 4099 gives 4096 - 4 = 4092.
		if (size >= 4 && file.seekg(size / 4 * 4 - 4))
			file.read(reinterpret_cast<char*>(&sample), sizeof sample);
		return sample;
	}
	// Moves the game on, one frame at a time, until the newest sample is exactly this value, and
	// fails after about 50 s of game time. The short delay gives the device's thread time to
	// write. At least one step is made before the first look.
	void playUntil(int value) {
		int steps = 0;
		do {
			ASSERT_LT(++steps, 3000) << value << " is never heard";
			stage.run(1.0f / 60.0f);
			SDL_Delay(1);
		} while (newestSample() != value);
	}

	Stage stage;
	// Declared after the stage, as its value comes from the stage's folder.
	std::string path = stage.writableFolder() + "played/sound.raw";
};

TEST_F(Recorder, HearsNoSoundCutOff) {
	constexpr int kSteepest = 20; // between two samples; a fade of all that plays takes 12
	Files::get().makeFolders(stage.writableFolder() + "played");
	ASSERT_TRUE(Audio::get().openDevice());
	const int music = Audio::get().play("high.wav", true);
	playUntil(10000);
	Audio::get().pause();
	playUntil(0);
	Audio::get().resume();
	playUntil(10000);
	const int effect = Audio::get().play("low.wav", true);
	// Both together: 10000 of the music and 5000 of the effect. With the music at a tenth it is
	// 1000 + 5000 = 6000, and without the effect 1000.
	playUntil(15000);
	Audio::get().setVolume(music, 0.1f);
	EXPECT_FLOAT_EQ(Audio::get().volume(music), 0.1f);
	playUntil(6000);
	Audio::get().stop(effect);
	EXPECT_FALSE(Audio::get().isPlaying(effect));
	playUntil(1000);
	Audio::get().setVolume(music, 1.0f);
	playUntil(10000);
	Audio::get().stop(music);
	playUntil(0);

	const std::vector<int> samples = recorded();
	int steepest = 0;
	// Just falls count, as a sound may begin at full strength. One that was cut off would fall
	// from 10000 to 0 between two samples, far beyond the limit.
	for (std::size_t i = 1; i < samples.size(); ++i)
		steepest = std::max(steepest, samples[i - 1] - samples[i]);
	EXPECT_LE(steepest, kSteepest);
}

TEST_F(Recorder, HearsASoundThatFollowsOnTheChannelOfAStoppedOne) {
	Files::get().makeFolders(stage.writableFolder() + "played");
	ASSERT_TRUE(Audio::get().openDevice());
	Audio::get().play("high.wav", true);
	const int brief = Audio::get().play("low.wav");
	// The stage isn't run here, so the game's time stands still and the brief sound still counts
	// as playing when the device has finished it.
	while (Mix_Playing(-1) != 0) // the device gets ahead of the game
		SDL_Delay(1);
	Audio::get().play("low.wav", true);
	ASSERT_TRUE(Audio::get().isPlaying(brief));
	// The sound just started may have taken over the brief one's channel, and has to go on when
	// that is stopped.
	Audio::get().stop(brief);
	const std::size_t start = recorded().size();
	// Waits for another second of recorded sound, so that a fade begun by the stop would be over.
	// Then music and new sound must still add up to 10000 + 5000.
	while (recorded().size() < start + 44100)
		stage.run(1.0f / 60.0f);
	EXPECT_EQ(newestSample(), 15000);
}

TEST_F(Recorder, HearsTheMusicOnEachNewDevice) {
	EXPECT_FALSE(Audio::get().openDevice()) << "there is no folder to write into";
	const int music = Audio::get().play("high.wav", true);
	// Ten seconds of game time without a device, enough for several tries to open one if they are
	// made.
	for (int i = 0; i < 100; ++i) {
		stage.run(0.1f);
		SDL_Delay(1);
	}
	EXPECT_EQ(stage.log.size(), 1u) << "its lack is told once";
	Files::get().makeFolders(stage.writableFolder() + "played");
	playUntil(10000);

	// Without the old recording, the value awaited below can come from the new device alone.
	Files::get().remove(path);
	SDL_Event removed = {};
	removed.type = SDL_AUDIODEVICEREMOVED;
	removed.adevice.which = 2;
	SDL_PushEvent(&removed);
	playUntil(10000);
	EXPECT_TRUE(Audio::get().isPlaying(music));
	// The music went on across the devices; it was not started as a second sound.
	EXPECT_EQ(stage.countOfSound("high.wav"), 1);
}

TEST_F(Recorder, HearsTheMusicAfterADeviceThatIsLostWhileItOpens) {
	EXPECT_FALSE(Audio::get().openDevice()) << "there is no folder to write into";
	Audio::get().play("high.wav", true);
	setenv("SDL_DISKAUDIOFILE", "/dev/full", 1); // can be opened, and is lost with the first samples
	stage.run(1.1f);
	// Real time, not the game's: the device's thread needs it to write its first samples and fail.
	SDL_Delay(200);
	setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
	Files::get().makeFolders(stage.writableFolder() + "played");
	playUntil(10000);
}

// What a decoder would choke on has no length, and so is never decoded.
TEST(SoundLength, IsThatOfSoundFilesAlone) {
	const std::string sound = silence(0.5f);
	EXPECT_FLOAT_EQ(soundLength(sound), 0.5f);
	EXPECT_EQ(soundLength(sound.substr(0, sound.size() - 1)), 0.0f) << "claims more than it holds";
	std::string slow = sound;
	// The sample rate is at byte 24, lowest byte first. At one sample a second, the 22050 samples
	// would last more than six hours. The length is given because the text holds zero bytes.
	slow.replace(24, 4, std::string("\1\0\0\0", 4));
	EXPECT_EQ(soundLength(slow), 0.0f) << "one sample a second";

	const std::string frame = "\xff\xfb\x90\xc4";
	EXPECT_GT(soundLength(frame), 0.0f);
	EXPECT_GT(soundLength("ID3" + frame), 0.0f);
	EXPECT_EQ(soundLength("MThd" + frame), 0.0f) << "another format";
}

INSTANTIATE_TEST_SUITE_P(All, Sounds, testing::Bool(),
                         [](const auto& with) { return with.param ? "WithADevice" : "WithoutADevice"; });

} // namespace
