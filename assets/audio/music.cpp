#include "assets/audio/sounds.h"

#include "assets/audio/Instruments.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>
#include <sstream>

namespace audio {
namespace {

constexpr double kBar = 2.4; // seconds
constexpr double kPhrase = 4 * kBar;

/// Four bars with a staff for each player; an empty bar is a rest. A tune has six eighth notes a bar, and "-"
/// lets the last one ring. The strings hold the chords, while the harp's left hand plucks their notes in an
/// order of its own, 1 being the lowest.
struct Phrase {
	const char* box = "";
	const char* harp = "";
	const char* chords = "";
	const char* hand = "1-2-3-";
};

// A winter night. The music box sings a lullaby in C; three more tunes, in F, C and G, take up its falling
// third, until the harp hums the lullaby itself. All three keys have the notes that the effects use.
constexpr Phrase kNight[] = {
	{.box = "- - - - G6 - | - - - - E6 - | - - - - C6 - |",
     .chords = "C3 G3 D4 | A2 G3 C4 | F2 A3 C4 | G2 G3 C4",
     .hand = "1-23--"},

	// First snow
	{.box = "G5 - - - E5 - | D5 - E5 - G5 - | C6 - - - B5 - | A5 - - - - -",
     .chords = "C3 G3 C4 | B2 G3 D4 | A2 E3 C4 | F2 F3 C4"},
	{.box = "G5 - - - E5 - | F5 - E5 - D5 - | E5 - D5 - - - | C5 - - - - -",
     .chords = "C3 E3 C4 | D3 A3 C4 | G2 G3 B3 | C3 G3 E4"},
	{.box = "G5 - - - E5 - | D5 - E5 - G5 - | C6 - - - D6 - | E6 - - - - -",
     .chords = "C3 G3 C4 | B2 G3 D4 | A2 E3 C4 | G2 E3 C4",
     .hand = "123232"},
	{.box = "D6 - C6 - A5 - | B5 - - - G5 - | A5 - G5 - F5 - | E5 - - - - -",
     .chords = "F2 F3 C4 | G2 D3 B3 | F2 A3 C4 | C3 G3 E4",
     .hand = "123232"},
	{.harp = "| | | - - E4 - G4 -", .chords = "C3 G3 E4 | | C3 G3 Bb3 |", .hand = "123---"},

	// The sleigh, drawn by the harp
	{.box = "| | | - - - - A5 -",
     .harp = "A4 - C5 - F5 - | G5 - - - E5 - | D5 - - - F5 - | C5 - - - - -",
     .chords = "F2 A3 C4 | C3 E3 C4 | Bb2 F3 D4 | A2 F3 C4"},
	{.harp = "A4 - C5 - F5 - | A5 - - - G5 - | F5 - D5 - E5 - | F5 - - - - -",
     .chords = "F2 F3 C4 | D3 F3 A3 | C3 G3 Bb3 | F2 F3 A3"},
	{.box = "| | | - - - - C6 -",
     .harp = "D5 - - - F5 - | C5 - - - A4 - | Bb4 - D5 - F5 - | G5 - - - - -",
     .chords = "Bb2 F3 Bb3 | A2 F3 C4 | G2 D3 Bb3 | C3 E3 Bb3"},
	{.harp = "A5 - - - F5 - | G5 - F5 - D5 - | C5 - F5 - E5 - | F5 - - - - -",
     .chords = "F2 F3 A3 | Bb2 D3 Bb3 | C3 G3 Bb3 | F2 F3 A3"},
	{.box = "| | | - - - - D5 -", .chords = "F2 A3 C4 | | C3 G3 E4 |", .hand = "123---"},

	// Lit windows: one asks, one answers
	{.box = "E5 - - G5 - - | A5 - - C6 - - | G5 - - E5 - - | D5 - - - - -",
     .chords = "C3 G3 E4 | A2 F3 C4 | G2 E3 C4 | G2 G3 B3",
     .hand = "1-23--"},
	{.harp = "E5 - - G5 - - | A5 - - C6 - - | G5 - - D5 - - | C5 - - - - -",
     .chords = "C3 G3 C4 | F2 F3 A3 | G2 D3 B3 | C3 E3 C4",
     .hand = "1-23--"},
	{.box = "A5 - - F5 - - | G5 - - E5 - - | F5 - - D5 - - | G5 - - - - -",
     .chords = "F3 A3 C4 | E3 G3 C4 | D3 A3 D4 | G2 B3 D4",
     .hand = "1-23--"},
	{.harp = "E5 - - G5 - - | C6 - - A5 - - | G5 - - D5 - - | C5 - - - - -",
     .chords = "C3 G3 E4 | F2 F3 C4 | G2 D3 B3 | C3 E3 C4",
     .hand = "1-23--"},
	{.chords = "C3 G3 E4 | | D3 A3 C4 |", .hand = "123---"},

	// Falling stars
	{.box = "D6 - B5 - G5 - | E5 - - - - - | C6 - A5 - F#5 - | D5 - - - - -",
     .chords = "G2 D3 B3 | C3 E3 C4 | D3 A3 C4 | G2 G3 B3"},
	{.box = "D6 - B5 - G5 - | E5 - G5 - C6 - | B5 - - - A5 - | G5 - - - - -",
     .chords = "B2 G3 D4 | C3 G3 E4 | D3 F#3 D4 | G2 G3 B3"},
	{.box = "E6 - - - D6 - | | C6 - - - A5 - |",
     .harp = "| B4 - D5 - G5 - | | A4 - D5 - F#5 -",
     .chords = "C3 G3 C4 | B2 G3 D4 | A2 E3 C4 | D3 F#3 C4"},
	{.box = "D6 - B5 - G5 - | E6 - - - C6 - | B5 - - - A5 - | G5 - - - - -",
     .chords = "G2 G3 B3 | C3 E3 C4 | D3 F#3 A3 | G2 G3 B3",
     .hand = "123232"},
	{.harp = "| | | - - D4 - F4 -", .chords = "G2 G3 B3 | | G2 F3 B3 |", .hand = "123---"},

	// First snow, hummed by the harp, then sung once more
	{.box = "| | | - - - - C6 -",
     .harp = "G4 - - - E4 - | D4 - E4 - G4 - | C5 - - - B4 - | A4 - - - - -",
     .chords = "C3 G3 | B2 G3 | A2 E3 | F2 F3"},
	{.box = "| | | - - G6 - E6 -",
     .harp = "G4 - - - E4 - | F4 - E4 - D4 - | E4 - D4 - - - | C4 - - - - -",
     .chords = "C3 E3 | D3 A3 | G2 G3 | C3 E3"},
	{.box = "G5 - - - E5 - | D5 - E5 - G5 - | C6 - - - D6 - | E6 - - - - -",
     .harp = "| | | - - G5 - E5 -",
     .chords = "C3 G3 C4 | B2 G3 D4 | A2 E3 C4 | G2 E3 C4",
     .hand = "123232"},
	{.box = "D6 - C6 - A5 - | G5 - - - E5 - | F5 - E5 - D5 - | C5 - - - - -",
     .chords = "F2 F3 C4 | G2 E3 C4 | G2 D3 B3 | C3 E3 C4",
     .hand = "123232"},

	// Good night
	{.harp = "A4 - - - F4 - | G4 - - - E4 - | D4 - - - - - | C4 - - - - -",
     .chords = "F2 F3 | C3 E3 | G2 B3 | C3 G3 E4"},
	{.box = "| G5 - - - E5 - |", .chords = "C3 G3 E4 | |", .hand = "123---"},
};

std::vector<std::vector<std::string>> bars(const char* staff) {
	std::vector<std::vector<std::string>> bars(1);
	std::istringstream in(staff);
	for (std::string word; in >> word;)
		if (word == "|")
			bars.emplace_back();
		else
			bars.back().push_back(word);
	return bars;
}

/// Seconds from a phrase's start to one of its eighth notes. Players set out lightly and end without haste.
double secondsTo(size_t bar, size_t beat) {
	const double share = (bar + beat / 6.0) / 4;
	return kPhrase * share * (0.95 + 0.05 * share);
}

struct Player {
	float volume;
	float place; // 0 left, 1 right
};
constexpr Player kBox = {0.22f, 0.6f};
constexpr Player kHarp = {0.3f, 0.4f};
constexpr Player kHand = {0.2f, 0.35f};
constexpr Player kStrings = {0.05f, 0.7f};

/// Two channels, filled by players who are never quite in time.
class Stage {
public:
	/// `strength`: of the player's volume.
	void play(const Player& player, const Track& sound, double at, float strength = 1) {
		at = std::max(0.0, at + hand_(random_) * kUnevenStart);
		const float volume =
			player.volume * strength * (1 + kUnevenVolume * static_cast<float>(hand_(random_)));
		mix(channels[0], sound, at, volume * std::sqrt(1 - player.place));
		mix(channels[1], sound, at, volume * std::sqrt(player.place));
	}

	std::vector<Track> channels{2};

private:
	static constexpr double kUnevenStart = 0.007; // seconds
	static constexpr float kUnevenVolume = 0.12f;
	std::minstd_rand random_{3};
	std::uniform_real_distribution<double> hand_{-1, 1};
};

/// Low strings ring longer than high ones.
Track pluck(double hertz) {
	return harp(hertz, 4.5 * std::sqrt(131 / hertz));
}

Track chime(double hertz) {
	return bell(hertz, 2.6);
}

/// A phrase grows towards its third bar and then breathes out.
constexpr std::array kSwell = {0.9f, 1.0f, 1.1f, 0.9f};

void playTune(Stage& stage, const Player& player, auto instrument, const char* staff, double start) {
	const auto tune = bars(staff);
	for (size_t bar = 0; bar < tune.size(); ++bar)
		for (size_t beat = 0; beat < tune[bar].size(); ++beat)
			if (tune[bar][beat] != "-")
				stage.play(player, instrument(pitch(tune[bar][beat])), start + secondsTo(bar, beat),
				           kSwell.at(bar));
}

void playHand(Stage& stage, const Phrase& phrase, double start) {
	constexpr float kAfterTheFirst = 0.7f; // strength of a bar's other notes
	const auto chords = bars(phrase.chords);
	for (size_t bar = 0; bar < chords.size(); ++bar)
		for (size_t beat = 0; phrase.hand[beat]; ++beat) {
			const size_t string = phrase.hand[beat] - '1';
			if (string < chords[bar].size())
				stage.play(kHand, pluck(pitch(chords[bar][string])), start + secondsTo(bar, beat),
				           (beat ? kAfterTheFirst : 1) * kSwell.at(bar));
		}
}

/// The strings hold a note through all bars that share it, and on into a rest.
void playStrings(Stage& stage, const Phrase& phrase, double start) {
	constexpr double kEarly = 0.3;  // seconds, since they swell slowly
	constexpr double kLonger = 1.0; // seconds, into the next chord
	const auto chords = bars(phrase.chords);
	for (size_t bar = 0; bar < chords.size(); ++bar)
		for (const std::string& note : chords[bar]) {
			const auto has = [&](const auto& chord) { return std::ranges::count(chord, note) > 0; };
			if (bar && has(chords[bar - 1]))
				continue;
			const auto end = std::find_if(chords.begin() + bar, chords.end(),
			                              [&](const auto& chord) { return !chord.empty() && !has(chord); });
			const double seconds = (end - chords.begin() - bar) * kBar;
			stage.play(kStrings, pad(pitch(note), seconds + kLonger), start + secondsTo(bar, 0) - kEarly);
		}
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
	for (const Phrase& phrase : kNight) {
		playHand(stage, phrase, start);
		playStrings(stage, phrase, start);
		playTune(stage, kHarp, pluck, phrase.harp, start);
		playTune(stage, kBox, chime, phrase.box, start);
		start += kPhrase;
	}

	auto& channels = stage.channels;
	channels[0].resize(std::max(channels[0].size(), channels[1].size()));
	channels[1].resize(channels[0].size());
	const auto echoes = room(channels, 2.0);
	for (size_t side = 0; side < 2; ++side) {
		mix(channels[side], echoes[side], 0, 0.5f);
		closeLoop(channels[side], samplesIn(start));
	}
	return channels;
}

} // namespace audio
