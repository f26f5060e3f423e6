/*
 * Measures length, loudness and clicks of the game's sounds. Letters are spoken afresh for each
 * language of the catalogue, while effects and music are loaded from the resources and mixed down
 * to one channel. Both come as an audio::Track, so the same helpers measure them. The fireworks
 * are also compared with the settings of their particle effect, so that bang and picture stay
 * together.
 */
#include "assets/audio/Track.h"
#include "assets/languages/Speech.h"
#include "tests/assets/Catalogue.h"

#include <pugixml.hpp>
#include <sndfile.hh>

#include <algorithm>
#include <cmath>

namespace {

/// A sound that the build has made, its channels in one.
audio::Track load(const std::string& file) {
	SndfileHandle in(RESOURCES_FOLDER "/" + file);
	EXPECT_EQ(in.error(), 0) << file;
	const size_t channels = in.channels();
	std::vector<float> samples(in.frames() * channels);
	// readf tells how many frames really came; the rest of the buffer is cut off, so that it isn't
	// measured as silence.
	samples.resize(in.readf(samples.data(), in.frames()) * channels);
	audio::Track track(samples.size() / channels);
	// The channels are interleaved, so sample i belongs to frame i / channels. Each adds its
	// share: 0.4 on the left and 0.2 on the right give 0.3.
	for (size_t i = 0; i < samples.size(); ++i)
		track[i / channels] += samples[i] / channels;
	return track;
}

double seconds(const audio::Track& track) {
	return double(track.size()) / audio::kRate;
}

// Counts steps of 10 ms in which at least one sample is louder than 0.03. Pauses within the sound
// don't count, nor does an incomplete step at the end: a track of 0.255 s has 25 steps.
double audibleSeconds(const audio::Track& track) {
	const size_t step = audio::samplesIn(0.01);
	size_t audible = 0;
	for (size_t start = 0; start + step <= track.size(); start += step)
		audible +=
			std::any_of(&track[start], &track[start] + step, [](float s) { return std::abs(s) > 0.03f; });
	return audible * 0.01;
}

/// A sound that starts or ends far from silence clicks.
void expectSoftEnds(const audio::Track& track, const std::string& name) {
	// front and back need at least one sample. The assertion leaves this function alone; the test
	// that called it goes on.
	ASSERT_FALSE(track.empty()) << name;
	EXPECT_LT(std::abs(track.front()), 0.02f) << name;
	EXPECT_LT(std::abs(track.back()), 0.02f) << name;
}

class SpokenLetters : public testing::TestWithParam<CatalogueEntry> {};

TEST_P(SpokenLetters, AreClearAndEquallyLoud) {
	const auto source = GetParam().source();
	for (const auto& category : source.categories)
		for (const auto& letter : category.letters) {
			// A letter without a spoken text gives speak nothing to say.
			if (letter.spoken.empty())
				continue;
			const audio::Track track = languages::speak(source.voice, letter.spoken);
			EXPECT_GE(audibleSeconds(track), 0.15) << letter.sound;
			// From -19 to -17, so that no letter stands out from the others.
			EXPECT_NEAR(audio::loudness({&track, 1}), -18, 1) << letter.sound;
			EXPECT_TRUE(std::ranges::all_of(track, [](float s) { return std::abs(s) < 0.8f; }))
				<< letter.sound << " has no room for what MP3 adds to a peak";
			expectSoftEnds(track, letter.sound);
		}
}

TEST(Voice, SpeaksLongVowelsLonger) {
	const languages::Voice voice{"te", 80};
	const audio::Track brief = languages::speak(voice, "[[i]]"), held = languages::speak(voice, "[[i:]]");
	// The two texts differ in the length mark alone. If the brief vowel takes 0.2 s, the held one
	// has to take more than 0.28 s.
	EXPECT_GT(seconds(held), 1.4 * seconds(brief));
}

TEST(Voice, IsNotOverdrivenByItsLoudestConsonant) {
	const audio::Track track = languages::speak({"vi", 120}, "[[kw'@:2]]");
	float steepest = 0; // where it is overdriven, the k snaps from one end of the scale to the other
	for (size_t i = 1; i < track.size(); ++i)
		steepest = std::max(steepest, std::abs(track[i] - track[i - 1]));
	// A snap across the whole scale, from -1 to 1, would be a step of 2.
	EXPECT_LT(steepest, 0.3f);
}

TEST(Voice, RefusesWhatItCantSay) {
	EXPECT_THROW(languages::speak({"xx", 80}, "[[a]]"), std::runtime_error);
	EXPECT_THROW(languages::speak({"en-us", 80}, "[[am¤m]]"), std::runtime_error)
		<< "a phoneme that it lacks";
	EXPECT_THROW(languages::speak({"en-us", 80}, "..."), std::runtime_error) << "silence";
}

INSTANTIATE_TEST_SUITE_P(Catalogue, SpokenLetters, testing::ValuesIn(readCatalogue()), codeOf);

struct Effect {
	const char* file;
	double longest; // seconds
};

class GameSounds : public testing::TestWithParam<Effect> {};

TEST_P(GameSounds, AreSoftAndAsShortAsTheirUseAsks) {
	const auto& [file, longest] = GetParam();
	const audio::Track track = load(std::string("sounds/") + file);
	expectSoftEnds(track, file);
	EXPECT_LE(seconds(track), longest);
	// The quietest letter allowed above is at -19, so an effect stays below each of them.
	EXPECT_LT(audio::loudness({&track, 1}), -20) << "covers the spoken letters";
}

INSTANTIATE_TEST_SUITE_P(
	All, GameSounds,
	testing::Values(Effect{"letter_tracing.mp3", 0.1}, Effect{"letter_stroke_preview.mp3", 0.35},
                    Effect{"tracing_section_reached.mp3", 1}, Effect{"button_click.mp3", 0.25},
                    Effect{"page_turn.mp3", 0.6}, Effect{"letter_preview_moving_in.mp3", 0.55},
                    Effect{"start_tracing_magical_effect.mp3", 2}, Effect{"fireworks.mp3", 9},
                    Effect{"sucess_letter_tracing.mp3", 3}, Effect{"letter_tracing_beep.wav", 0.2},
                    Effect{"letter_tracing_melody.wav", 1}, Effect{"letter_tracing_tick.wav", 0.1},
                    Effect{"bg_music.wav", 0.5}, Effect{"audio/SoundEffectsFX009/FX090.mp3", 0.5}));

/// A number of the picture that belongs to a sound.
float settingOf(const pugi::xml_document& particles, const std::string& name) {
	return particles.select_node(("//key[.='" + name + "']").c_str()).node().next_sibling().text().as_float();
}

TEST(Fireworks, BangWhenTheirBurstsOpen) {
	pugi::xml_document particles;
	ASSERT_TRUE(particles.load_file(ASSETS_FOLDER "/particles/particle_fireworks.plist"));
	// Particles in a burst, divided by particles a second, is the time from one burst to the next:
	// 30 at a rate of 20 are 1.5 s apart.
	const double apart = settingOf(particles, "burst") / settingOf(particles, "emissionRate");
	const audio::Track sound = load("sounds/fireworks.mp3");
	// The level of the 0.05 s from start on. The recording has to reach that far beyond the last
	// burst.
	const auto levelFrom = [&](double start) {
		return audio::rootMeanSquare({&sound.at(audio::samplesIn(start)), audio::samplesIn(0.05)});
	};
	// The first burst opens after one interval, not at 0. With 1.5 s between bursts, the level
	// from 1.5 to 1.55 s has to be one and a half times that from 1.4 to 1.45 s.
	for (double burst = apart; burst < settingOf(particles, "duration"); burst += apart)
		EXPECT_GT(levelFrom(burst), 1.5f * levelFrom(burst - 0.1)) << burst;
}

TEST(Music, LoopsWithoutASeam) {
	const audio::Track track = load("music/bg_music.mp3");
	EXPECT_GE(seconds(track), 240);
	EXPECT_LE(seconds(track), 300);
	// When the music loops, the first sample follows the last, so a jump between them would click.
	EXPECT_LT(std::abs(track.front() - track.back()), 0.005f);
	const audio::Track lastBar(track.end() - audio::samplesIn(0.4), track.end());
	EXPECT_LT(audio::loudness({&lastBar, 1}), -45) << "a player that leaves a gap here would be heard";
}

} // namespace
