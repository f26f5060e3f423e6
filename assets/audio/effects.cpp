#include "assets/audio/sounds.h"

#include "assets/audio/Instruments.h"

#include <initializer_list>
#include <random>

namespace audio {
namespace {

// Loudness in decibels. Letters are spoken at −18 (assets/languages): nothing may cover them.
constexpr float kEvent = -23;   // something has happened on the screen
constexpr float kTouch = -27;   // the answer to a finger
constexpr float kGrain = -34;   // comes many times a second while a finger moves
constexpr float kPreview = -24; // comes as often, and the game plays it at a fifth of its volume
constexpr float kUnheard = -40; // loaded by the game, never played

/// Notes that follow each other, of C, D, E, G and A, which all keys of the music have, so that an effect
/// never jars with it.
Track run(std::initializer_list<const char*> notes, double apart, double ring) {
	Track track;
	double at = 0;
	for (const char* note : notes) {
		mix(track, bell(pitch(note), ring), at, 0.5f);
		at += apart;
	}
	return track;
}

Track withRoom(Track track, double seconds, float volume) {
	const auto echo = room({track}, seconds);
	mix(track, echo[0], 0, volume);
	return track;
}

/// A soft tick of one pitch that bears being heard ten times a second.
Track grain(const char* note, double seconds) {
	Track track = bell(pitch(note), seconds);
	fadeEnds(track, 0.004, seconds * 0.7);
	return track;
}

/// A brush over snow, so long and soft that one stroke flows into the next, however unevenly they come. It is
/// above the music's notes, and where the ear notices least that all strokes are the same.
Track brush() {
	Track track = breath(2600, 2600, 0.4, 0.3);
	fadeEnds(track, 0.15, 0.15);
	return track;
}

Track buttonClick() {
	Track track = glide(620, 380, 0.09);
	fadeEnds(track, 0.004, 0.08);
	mix(track, harp(pitch("G5"), 0.25), 0.01, 0.25f);
	return track;
}

Track pageTurn() {
	Track track = breath(900, 3200, 0.9, 0.42);
	fadeEnds(track, 0.18, 0.22);
	Track landing = breath(1500, 500, 0.8, 0.12);
	fadeEnds(landing, 0.01, 0.1);
	mix(track, landing, 0.34, 0.7f);
	return track;
}

/// A letter comes flying in on a little wind, and a bell says that it is there. All of it is over when the
/// voice names the letter.
Track movingIn() {
	Track track = breath(700, 1900, 0.35, 0.3);
	fadeEnds(track, 0.12, 0.18);
	mix(track, run({"G5", "C6"}, 0.09, 0.4), 0.12, 0.4f);
	return withRoom(track, 0.3, 0.15f);
}

Track magic() {
	Track track = run({"C5", "E5", "G5", "A5", "C6", "D6", "E6", "G6", "A6", "C7"}, 0.065, 0.9);
	return withRoom(track, 1.4, 0.5f);
}

double between(double low, double high, std::minstd_rand& random) {
	return std::uniform_real_distribution<double>(low, high)(random);
}

Track rocket(double seconds, std::minstd_rand& random) {
	Track track = breath(800, between(1500, 1900, random), 0.06, seconds);
	fadeEnds(track, 0.2, 0.08);
	return track;
}

/// A soft thud, and sparks that rain down.
Track bang(std::minstd_rand& random) {
	constexpr int kSparks = 14;
	Track track;
	Track thud = breath(between(200, 300, random), 70, 0.9, 0.5);
	fadeEnds(thud, 0.004, 0.48);
	mix(track, thud, 0, 1.6f);
	for (int spark = 0; spark < kSparks; ++spark) {
		Track crackle = breath(between(2500, 5000, random), 2500, 0.5, 0.03);
		fadeEnds(crackle, 0.002, 0.026);
		const double fallen = between(0, 1, random);
		mix(track, crackle, 0.07 + fallen * 0.9, 0.25f * static_cast<float>(1 - fallen));
	}
	return track;
}

/// Far away, over the hills: a bang for each burst in the sky. Some rockets are heard as they rise.
Track fireworks() {
	constexpr double kBurst = 0.56; // seconds: burst / emissionRate in particle_fireworks.plist
	constexpr int kBursts = 10;     // in its duration
	std::minstd_rand random(11);
	Track track;
	for (int burst = 1; burst <= kBursts; ++burst) {
		const double start = burst * kBurst;
		const auto nearness = static_cast<float>(between(0.2, 1, random));
		if (burst % 4 == 1)
			mix(track, rocket(kBurst, random), start - kBurst, 0.5f);
		mix(track, bang(random), start, nearness);
	}
	return withRoom(track, 1.6, 0.5f);
}

/// Small hands clapping to a merry tune on the glockenspiel.
Track cheer() {
	std::minstd_rand random(5);
	std::uniform_real_distribution<double> late(0, 0.022);
	Track track = run({"C6", "E6", "G6"}, 0.14, 0.8);
	mix(track, run({"E6", "G6", "C7"}, 0.14, 1.1), 0.56, 1.0f);
	mix(track, bell(pitch("G6"), 1.3), 0.84, 0.4f);
	for (const double beat : {0.0, 0.28, 0.56, 0.84, 0.98, 1.12, 1.40})
		for (int child = 0; child < 5; ++child) {
			Track clap = breath(1100 + 170 * child, 1000 + 150 * child, 0.55, 0.07);
			fadeEnds(clap, 0.001, 0.066);
			mix(track, clap, beat + late(random), 0.32f);
		}
	return withRoom(track, 0.9, 0.35f);
}

} // namespace

std::vector<Effect> effects() {
	struct Recipe {
		const char* file;
		Track track;
		float loudness;
	};
	Recipe recipes[] = {
		{"letter_tracing.mp3", grain("G5", 0.09), kGrain},
		{"letter_stroke_preview.mp3", brush(), kPreview},
		// Higher than the voice, which names a finished letter at the same moment.
		{"tracing_section_reached.mp3", withRoom(run({"G6", "C7", "E7"}, 0.085, 0.8), 0.7, 0.3f), kTouch},
		{"button_click.mp3", buttonClick(), kTouch},
		{"page_turn.mp3", pageTurn(), kTouch},
		{"letter_preview_moving_in.mp3", movingIn(), kEvent},
		{"start_tracing_magical_effect.mp3", magic(), kEvent},
		{"fireworks.mp3", fireworks(), kEvent},
		{"sucess_letter_tracing.mp3", cheer(), kEvent},
		{"letter_tracing_beep.wav", grain("C6", 0.12), kTouch},
		{"letter_tracing_melody.wav", run({"C5", "E5", "G5"}, 0.12, 0.4), kTouch},
		{"letter_tracing_tick.wav", grain("G6", 0.04), kGrain},
		{"bg_music.wav", bell(pitch("C5"), 0.2), kUnheard},
		{"audio/SoundEffectsFX009/FX090.mp3", bell(pitch("G5"), 0.2), kUnheard},
	};

	std::vector<Effect> effects;
	for (Recipe& recipe : recipes) {
		trim(recipe.track, 0.001f);
		fadeEnds(recipe.track, 0.002, 0.01);
		level({&recipe.track, 1}, recipe.loudness);
		effects.push_back({recipe.file, std::move(recipe.track)});
	}
	return effects;
}

} // namespace audio
