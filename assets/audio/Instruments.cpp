#include "assets/audio/Instruments.h"

#include <array>
#include <cmath>
#include <numbers>
#include <random>

namespace audio {
namespace {

constexpr double kTurn = 2 * std::numbers::pi;

struct Partial {
	double ratio; // to the note's own pitch
	double volume;
	double ring; // share of the note's ringing time
};

/// Adds a sine that keeps a share `decay` of its volume from sample to sample. Each sample follows from the
/// two before it, which is many times quicker than asking for each sine.
void addSine(Track& track, double hertz, double volume, double decay = 1) {
	const double turn = kTurn * hertz / kRate;
	if (turn > 2.8)
		return; // beyond what the sample rate can carry
	const double a = 2 * decay * std::cos(turn), b = decay * decay;
	double previous = 0, sample = volume * std::sin(turn);
	for (float& out : track) {
		out += static_cast<float>(previous);
		const double next = a * sample - b * previous;
		previous = sample;
		sample = next;
	}
}

Track strike(double hertz, double ringSeconds, std::initializer_list<Partial> partials,
             double attackSeconds) {
	Track track(samplesIn(ringSeconds));
	for (const Partial& partial : partials)
		addSine(track, hertz * partial.ratio, partial.volume,
		        std::pow(0.001, 1 / (ringSeconds * partial.ring * kRate)));
	fadeEnds(track, attackSeconds, ringSeconds * 0.2);
	return track;
}

/// The delay lines of a room, in samples, without common factors so that no echo stands out.
constexpr std::array<int, 8> kWalls = {1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};

} // namespace

double pitch(std::string_view note) {
	constexpr std::array<int, 7> kSteps = {9, 11, 0, 2, 4, 5, 7}; // A to G, above C
	int step = kSteps.at(note.front() - 'A') + 12 * (note.back() - '0');
	if (note.size() == 3)
		step += note[1] == 'b' ? -1 : 1;
	return 440 * std::pow(2.0, (step - 57) / 12.0);
}

Track bell(double hertz, double ringSeconds) {
	return strike(hertz, ringSeconds,
	              {{1, 0.8, 1}, {1.002, 0.2, 0.9}, {2, 0.12, 0.5}, {3.01, 0.08, 0.25}, {5.4, 0.05, 0.08}},
	              0.003);
}

Track harp(double hertz, double ringSeconds) {
	return strike(
		hertz, ringSeconds,
		{{1, 0.45, 0.55}, {1.0008, 0.25, 1}, {2, 0.28, 0.6}, {3, 0.11, 0.4}, {4, 0.06, 0.3}, {5, 0.025, 0.2}},
		0.008);
}

Track pad(double hertz, double seconds) {
	Track track(samplesIn(seconds));
	for (const double detune : {0.997, 1.0, 1.0035})
		for (const int harmonic : {1, 2, 3})
			addSine(track, hertz * detune * harmonic, 0.3 / (harmonic * harmonic));
	fadeEnds(track, 1.2, 1.4);
	return track;
}

Track glide(double fromHertz, double toHertz, double seconds) {
	Track track(samplesIn(seconds));
	double phase = 0;
	for (size_t i = 0; i < track.size(); ++i) {
		track[i] = static_cast<float>(std::sin(phase) + 0.15 * std::sin(2 * phase));
		phase += kTurn * fromHertz * std::pow(toHertz / fromHertz, double(i) / track.size()) / kRate;
	}
	return track;
}

Track breath(double fromHertz, double toHertz, double width, double seconds) {
	std::minstd_rand random(7);
	std::uniform_real_distribution<double> noise(-1, 1);
	Track track(samplesIn(seconds));
	double low = 0, band = 0;
	for (size_t i = 0; i < track.size(); ++i) {
		const double hertz = fromHertz * std::pow(toHertz / fromHertz, double(i) / track.size());
		const double reach = 2 * std::sin(std::numbers::pi * hertz / kRate);
		low += reach * band;
		band += reach * (noise(random) - low - width * band);
		track[i] = static_cast<float>(band * width);
	}
	return track;
}

std::vector<Track> room(const std::vector<Track>& dry, double seconds) {
	const size_t length = dry[0].size() + samplesIn(seconds);
	std::vector<Track> wet(2, Track(length));
	std::array<std::vector<float>, kWalls.size()> lines;
	std::array<float, kWalls.size()> keep{}, soft{};
	for (size_t w = 0; w < kWalls.size(); ++w) {
		lines[w].resize(kWalls[w]);
		keep[w] = static_cast<float>(std::pow(0.001, kWalls[w] / (seconds * kRate)));
	}

	for (size_t i = 0; i < length; ++i) {
		float sum = 0;
		for (size_t w = 0; w < kWalls.size(); ++w) {
			const float echo = lines[w][i % kWalls[w]];
			soft[w] += 0.45f * (echo - soft[w]); // snow swallows the high tones first
			sum += soft[w];
			wet[w % 2][i] += (w % 4 < 2 ? 0.35f : -0.35f) * echo;
		}
		for (size_t w = 0; w < kWalls.size(); ++w) {
			const Track& source = dry[w % dry.size()];
			const float in = i < source.size() ? source[i] : 0.0f;
			lines[w][i % kWalls[w]] = in * 0.5f + keep[w] * (soft[w] - sum * 2 / kWalls.size());
		}
	}
	return wet;
}

} // namespace audio
