#include "assets/languages/Speech.h"

#include <espeak-ng/speak_lib.h>

#include <stdexcept>

namespace languages {
namespace {

constexpr const char* kTimbre = "+f2"; // a woman's voice
constexpr int kWordsAMinute = 120;     // a child hears each sound
constexpr int kSlowWordsAMinute = 80;  // the slowest that the voice can do
constexpr double kShort = 0.4;         // seconds; what would be over sooner is spoken slowly
constexpr float kLoudness = -18;       // decibels
constexpr float kSilence = 0.004f;     // quieter samples at the ends are cut off

int collect(short* samples, int count, espeak_EVENT* events) {
	auto& spoken = *static_cast<std::vector<short>*>(events->user_data);
	if (samples)
		spoken.insert(spoken.end(), samples, samples + count);
	return 0;
}

/// The voice speaks at half the rate of our sounds: puts a sample between each two, on a smooth curve.
audio::Track atTwiceTheRate(const std::vector<short>& samples) {
	audio::Track track;
	track.reserve(samples.size() * 2);
	const auto at = [&](size_t i) { return i < samples.size() ? samples[i] / 32768.0f : 0.0f; };
	for (size_t i = 0; i < samples.size(); ++i) {
		track.push_back(at(i));
		track.push_back((9 * (at(i) + at(i + 1)) - at(i - 1) - at(i + 2)) / 16);
	}
	return track;
}

/// Takes out the slow swings that come with the voice's hissed consonants: no sound, but a thump in a
/// loudspeaker.
void steady(audio::Track& track) {
	float before = 0, steadied = 0;
	for (float& sample : track) {
		steadied = 0.992f * steadied + sample - before; // keeps what is above 56 Hz
		before = sample;
		sample = steadied;
	}
}

/// Starts the speaker once for the whole run. Stopping it again can wait for ever on a thread of its own.
void start() {
	static const int rate = espeak_Initialize(AUDIO_OUTPUT_SYNCHRONOUS, 0, nullptr, 0);
	if (rate * 2 != audio::kRate)
		throw std::runtime_error("espeak-ng doesn't start, or speaks at another rate than 22,050 Hz");
	espeak_SetSynthCallback(collect);
}

void choose(const std::string& voice) {
	static std::string current;
	if (voice == current)
		return;
	if (espeak_SetVoiceByName((voice + kTimbre).c_str()) != EE_OK)
		throw std::runtime_error("espeak-ng has no voice named " + voice);
	current = voice;
}

audio::Track say(const std::string& text, int wordsAMinute) {
	espeak_SetParameter(espeakRATE, wordsAMinute, 0);
	std::vector<short> samples;
	espeak_Synth(text.c_str(), text.size() + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8 | espeakPHONEMES,
	             nullptr, &samples);
	audio::Track track = atTwiceTheRate(samples);
	steady(track);
	audio::trim(track, kSilence);
	return track;
}

} // namespace

audio::Track speak(const std::string& voice, const std::string& text) {
	start();
	choose(voice);
	audio::Track track = say(text, kWordsAMinute);
	if (track.size() < audio::samplesIn(kShort))
		track = say(text, kSlowWordsAMinute);
	audio::fadeEnds(track, 0.004, 0.09); // the voice stops short where a person would let a vowel fade
	audio::level({&track, 1}, kLoudness);
	return track;
}

} // namespace languages
