#include "assets/audio/sounds.h"

#include "assets/audio/Instruments.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <random>
#include <sstream>

namespace audio {
namespace {

constexpr double kBeat = 0.37; // seconds an eighth note; a bar has six
constexpr double kBar = 6 * kBeat;

/// One bar: the harp's four strings, low to high, and six eighth notes of the music box. "-" lets the last
/// one ring.
struct Bar {
	const char* strings;
	const char* melody;
};

// A lullaby in C: opening, a tune sung twice, a middle part, the tune once more, and a close that dies away,
// so that the opening can follow it for ever.
constexpr Bar kLullaby[] = {
	{"C3 G3 D4 E4", "- - - - G6 -"},     {"F3 A3 C4 E4", "- - - - E6 -"},
	{"C3 G3 D4 E4", "- - - - C6 -"},     {"G3 C4 D4 F4", "- - - - - -"},

	{"C3 G3 C4 E4", "G5 - - - E5 -"},    {"B2 G3 B3 D4", "D5 - E5 - G5 -"},
	{"A2 E3 G3 C4", "C6 - - - B5 -"},    {"F3 A3 C4 E4", "A5 - - - - -"},
	{"E3 G3 C4 E4", "G5 - - - E5 -"},    {"D3 A3 C4 F4", "F5 - E5 - D5 -"},
	{"G3 B3 D4 F4", "E5 - D5 - - -"},    {"C3 G3 D4 E4", "C5 - - - - -"},

	{"C3 G3 C4 E4", "G5 - - - E5 -"},    {"B2 G3 B3 D4", "D5 - E5 - G5 -"},
	{"A2 E3 G3 C4", "C6 - - - D6 -"},    {"F3 A3 C4 E4", "E6 - - - C6 -"},
	{"D3 A3 C4 F4", "D6 - C6 - A5 -"},   {"G3 B3 D4 F4", "B5 - - - G5 -"},
	{"F3 Ab3 C4 D4", "Ab5 - G5 - F5 -"}, {"C3 G3 C4 E4", "E5 - - - - -"},

	{"A2 E3 A3 C4", "A5 - - - B5 -"},    {"E3 G3 B3 D4", "C6 - B5 - G5 -"},
	{"F3 A3 C4 E4", "A5 - - - C6 -"},    {"E3 G3 C4 E4", "G5 - - - - -"},
	{"D3 A3 C4 F4", "F5 - - - A5 -"},    {"A2 E3 G3 C4", "C6 - A5 - E5 -"},
	{"D3 A3 C4 F4", "D5 - - - F5 -"},    {"G3 C4 D4 F4", "G5 - - - - -"},

	{"C3 G3 C4 E4", "G5 - - - E5 -"},    {"B2 G3 B3 D4", "D5 - E5 - G5 -"},
	{"A2 E3 G3 C4", "C6 - - - B5 -"},    {"F3 A3 C4 E4", "A5 - - - - -"},
	{"E3 G3 C4 E4", "G5 - C6 - E6 -"},   {"D3 A3 C4 F4", "D6 - - - A5 -"},
	{"G3 B3 D4 F4", "B5 - - - D6 -"},    {"C3 G3 D4 E4", "C6 - - - - -"},

	{"F3 A3 C4 E4", "C6 - A5 - - -"},    {"F3 Ab3 C4 D4", "C6 - Ab5 - - -"},
	{"C3 G3 D4 E4", "G5 - - - - -"},     {"- - - -", "- - - - - -"},
};

std::vector<std::string> words(const char* text) {
	std::istringstream in(text);
	return {std::istream_iterator<std::string>(in), {}};
}

/// Two channels, filled by players who sit at different places and are never quite in time.
class Stage {
public:
	/// `place`: 0 left, 1 right.
	void play(const Track& sound, double at, float volume, float place) {
		at = std::max(0.0, at + hand_(random_) * 0.007);
		volume *= 1 + 0.12f * static_cast<float>(hand_(random_));
		mix(channels[0], sound, at, volume * std::sqrt(1 - place));
		mix(channels[1], sound, at, volume * std::sqrt(place));
	}

	std::vector<Track> channels{2};

private:
	std::minstd_rand random_{3};
	std::uniform_real_distribution<double> hand_{-1, 1};
};

void playStrings(Stage& stage, const Bar& bar, double start) {
	constexpr int kPattern[] = {0, 1, 2, 3, 2, 1};
	const auto strings = words(bar.strings);
	if (strings[0] == "-")
		return;
	for (int beat = 0; beat < 6; ++beat)
		stage.play(harp(pitch(strings[kPattern[beat]]), 2.4), start + beat * kBeat, beat ? 0.16f : 0.24f,
		           0.35f);
	for (const auto& note : strings)
		stage.play(pad(pitch(note), kBar * 1.8), start - kBar * 0.3, 0.05f, note == strings[1] ? 0.2f : 0.7f);
}

void playMelody(Stage& stage, const Bar& bar, double start) {
	const auto notes = words(bar.melody);
	for (size_t beat = 0; beat < notes.size(); ++beat)
		if (notes[beat] != "-")
			stage.play(bell(pitch(notes[beat]), 2.6), start + beat * kBeat, beat ? 0.26f : 0.32f, 0.6f);
}

/// What rings on after the end sounds at the start, so that nobody hears where the loop closes.
void closeLoop(Track& track, size_t length) {
	for (size_t i = length; i < track.size(); ++i)
		track[i - length] += track[i];
	track.resize(length);
}

} // namespace

std::vector<Track> lullaby() {
	Stage stage;
	double start = 0;
	for (const Bar& bar : kLullaby) {
		playStrings(stage, bar, start);
		playMelody(stage, bar, start);
		start += kBar;
	}

	auto& channels = stage.channels;
	channels[0].resize(std::max(channels[0].size(), channels[1].size()));
	channels[1].resize(channels[0].size());
	const auto echoes = room(channels, 2.8);
	for (size_t side = 0; side < 2; ++side) {
		mix(channels[side], echoes[side], 0, 0.5f);
		closeLoop(channels[side], samplesIn(start));
	}
	return channels;
}

} // namespace audio
