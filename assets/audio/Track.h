#pragma once

#include <filesystem>
#include <span>
#include <vector>

namespace audio {

constexpr int kRate = 44100; // samples a second

/// One channel of sound, each sample from −1 to 1.
using Track = std::vector<float>;

inline size_t samplesIn(double seconds) {
	return static_cast<size_t>(seconds * kRate);
}

/// Adds a sound at a time, making the track longer where it must be.
void mix(Track& track, const Track& sound, double atSeconds, float volume = 1.0f);

/// Cuts off what is quieter than the threshold at both ends, then lets the rest rise and fall softly.
void trim(Track& track, float threshold);
void fadeEnds(Track& track, double inSeconds, double outSeconds);

/// How strong a sound is on average.
float rootMeanSquare(std::span<const float> samples);
/// How loud the loudest 0.4 s of one or two channels seem to the ear, in decibels below full scale (ITU-R
/// BS.1770, momentary loudness). What is shorter counts as if silence followed, as the ear hears it.
float loudness(std::span<const Track> channels);
/// Brings a sound to a loudness, and its highest peaks down to −2 dB.
void level(std::span<Track> channels, float decibels);

/// Writes one or two channels, as MP3 or as WAV by the file's extension. Throws std::runtime_error.
void save(const std::filesystem::path& file, const std::vector<Track>& channels);

} // namespace audio
