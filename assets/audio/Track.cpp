/*
 * Joins, trims, fades, measures, levels and writes tracks of samples. Sounds are put together with
 * mix, level sets their strength by what loudness measures, and save writes them out. The editing
 * functions change tracks in place, and nothing is remembered between calls. Where several
 * channels go in together, the first one's length stands for all, so they must be equally long.
 */
#include "assets/audio/Track.h"

#include <sndfile.hh>

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <numeric>
#include <stdexcept>

namespace audio {
namespace {

constexpr float kHighestPeak = 0.79f;    // −2 dB: room for what MP3 adds to a peak
constexpr double kPeakFade = 0.01;       // seconds
constexpr double kMp3Compression = 0.55; // from 0, the largest file, to 1

struct Filter {
	double b0, b1, b2, a1, a2;

	// Works in place, so x1 and x2 keep the last two inputs after the output has overwritten them.
	// Each run starts from silence, so one channel leaves nothing behind for the next.
	void run(std::vector<double>& samples) const {
		double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
		for (double& sample : samples) {
			const double y = b0 * sample + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
			x2 = x1, x1 = sample;
			y2 = y1, y1 = y;
			sample = y;
		}
	}
};

/// The two filters by which the loudness standard imitates the ear: a lift above 1.7 kHz, a cut below 40 Hz.
Filter headFilter() {
	// Follows kRate, so the lift stays at its frequency if the rate changes. Low tones pass
	// unchanged, high ones grow by 4 dB, about 1.58 times.
	const double k = std::tan(std::numbers::pi * 1681.97 / kRate);
	const double q = 0.70718, lift = std::pow(10.0, 4.0 / 20), middle = std::pow(lift, 0.49967);
	const double a0 = 1 + k / q + k * k;
	return {(lift + middle * k / q + k * k) / a0, 2 * (k * k - lift) / a0,
	        (lift - middle * k / q + k * k) / a0, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

Filter bassFilter() {
	const double k = std::tan(std::numbers::pi * 38.135 / kRate), q = 0.50033;
	const double a0 = 1 + k / q + k * k;
	return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

/// Turns a sound down for a moment around each peak that is too high, too softly for the ear to notice.
void lowerPeaks(std::span<Track> channels) {
	const int length = static_cast<int>(channels[0].size()), reach = static_cast<int>(samplesIn(kPeakFade));
	Track volume(length, 1.0f);
	for (const Track& channel : channels)
		for (int peak = 0; peak < length; ++peak) {
			// A sample of 1.58 has an excess of 0.5 and comes down to 0.79. A zero sample gives
			// minus infinity and is skipped.
			const float excess = 1 - kHighestPeak / std::abs(channel[peak]);
			if (excess <= 0)
				continue;
			for (int i = std::max(peak - reach, 0); i < std::min(peak + reach, length); ++i) {
				const float nearness = 0.5f + 0.5f * std::cos(std::numbers::pi_v<float> * (i - peak) / reach);
				// The lowest volume wins where peaks lie close together. All channels share it, so
				// the sound does not lean to one side.
				volume[i] = std::min(volume[i], 1 - excess * nearness);
			}
		}
	for (Track& channel : channels)
		std::ranges::transform(channel, volume, channel.begin(), std::multiplies<>());
}

} // namespace

void mix(Track& track, const Track& sound, double atSeconds, float volume) {
	const size_t start = samplesIn(atSeconds);
	track.resize(std::max(track.size(), start + sound.size()));
	for (size_t i = 0; i < sound.size(); ++i)
		track[start + i] += sound[i] * volume;
}

void trim(Track& track, float threshold) {
	const auto isHeard = [=](float sample) { return std::abs(sample) > threshold; };
	// With nothing above the threshold, this search runs to the front and the whole track is
	// erased.
	track.erase(std::find_if(track.rbegin(), track.rend(), isHeard).base(), track.end());
	track.erase(track.begin(), std::find_if(track.begin(), track.end(), isHeard));
}

void fadeEnds(Track& track, double inSeconds, double outSeconds) {
	const auto fade = [&](double seconds, auto at) {
		// A track shorter than the fade is faded over its whole length. Where both fades overlap,
		// their factors multiply.
		const size_t count = std::min(samplesIn(seconds), track.size());
		for (size_t i = 0; i < count; ++i)
			at(i) *= 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * i / count);
	};
	fade(inSeconds, [&](size_t i) -> float& { return track[i]; });
	fade(outSeconds, [&](size_t i) -> float& { return track[track.size() - 1 - i]; });
}

float rootMeanSquare(std::span<const float> samples) {
	const float energy = std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0f);
	return std::sqrt(energy / static_cast<float>(std::max<std::size_t>(samples.size(), 1)));
}

float loudness(std::span<const Track> channels) {
	const size_t window = samplesIn(0.4), step = samplesIn(0.02);
	std::vector<double> energy(std::max(channels[0].size(), window));
	for (const Track& channel : channels) {
		std::vector<double> heard(channel.begin(), channel.end());
		headFilter().run(heard);
		bassFilter().run(heard);
		for (size_t i = 0; i < heard.size(); ++i)
			energy[i] += heard[i] * heard[i];
	}

	double loudest = 0;
	// Windows of 17640 samples start 882 apart, so they overlap and a short loud moment is not
	// split between two.
	for (size_t start = 0; start + window <= energy.size(); start += step) {
		const auto first = energy.begin() + start;
		loudest = std::max(loudest, std::accumulate(first, first + window, 0.0) / window);
	}
	// The tiny addend keeps the logarithm finite: silence measures about −120.7.
	return static_cast<float>(-0.691 + 10 * std::log10(loudest + 1e-12));
}

void level(std::span<Track> channels, float decibels) {
	// From −29 to −23 is 6 dB, a factor of about 2.
	const float volume = std::pow(10.0f, (decibels - loudness(channels)) / 20);
	for (Track& channel : channels)
		for (float& sample : channel)
			sample *= volume;
	// Comes after the gain, because the limit is absolute. Sounds with high peaks can end a little
	// below the loudness asked for.
	lowerPeaks(channels);
}

void save(const std::filesystem::path& file, const std::vector<Track>& channels) {
	std::filesystem::create_directories(file.parent_path());
	const int format = file.extension() == ".mp3" ? SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III
	                                              : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
	SndfileHandle out(file.string(), SFM_WRITE, format, static_cast<int>(channels.size()), kRate);
	if (out.error())
		throw std::runtime_error(file.string() + ": " + out.strError());
	double compression = kMp3Compression;
	int mode = SF_BITRATE_MODE_VARIABLE;
	// Both settings must be made before the first samples are written.
	out.command(SFC_SET_BITRATE_MODE, &mode, sizeof mode);
	out.command(SFC_SET_COMPRESSION_LEVEL, &compression, sizeof compression);

	const size_t frames = channels[0].size();
	std::vector<float> interleaved(frames * channels.size());
	// With two channels, value 5 is frame 2 of channel 1.
	for (size_t i = 0; i < interleaved.size(); ++i)
		interleaved[i] = channels[i % channels.size()][i / channels.size()];
	if (out.writef(interleaved.data(), frames) != static_cast<sf_count_t>(frames))
		throw std::runtime_error(file.string() + ": " + out.strError());
}

} // namespace audio
