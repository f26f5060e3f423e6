#include "assets/languages/Speech.h"

#include <espeak-ng/speak_lib.h>

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

namespace languages {
namespace {

constexpr const char* kTimbre = "+teacher"; // teacher.voice
constexpr float kLoudness = -18;            // decibels
constexpr int kVolume = 60;                 // of 100, at which the voice overdrives some consonants
constexpr float kSilence = 0.0024f;         // quieter samples at the ends are cut off
constexpr double kVowelFade = 0.09;         // seconds
constexpr double kConsonantFade = 0.01;     // seconds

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
	static const int rate = espeak_Initialize(AUDIO_OUTPUT_SYNCHRONOUS, 0, VOICES_FOLDER, 0);
	if (rate * 2 != audio::kRate)
		throw std::runtime_error("espeak-ng doesn't start, or speaks at another rate than 22,050 Hz");
	espeak_SetSynthCallback(collect);
}

void choose(const Voice& voice) {
	static std::string current;
	if (voice.name != current && espeak_SetVoiceByName((voice.name + kTimbre).c_str()) != EE_OK)
		throw std::runtime_error("espeak-ng has no voice named " + voice.name);
	current = voice.name;
	espeak_SetParameter(espeakVOLUME, kVolume, 0);
	espeak_SetParameter(espeakRATE, voice.wordsAMinute, 0);
	espeak_SetParameter(espeakRANGE, voice.pitchRange, 0);
}

std::vector<short> synthesise(const std::string& text) {
	std::vector<short> samples;
	espeak_Synth(text.c_str(), text.size() + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8 | espeakPHONEMES,
	             nullptr, &samples);
	return samples;
}

/// The phonemes that the voice makes of a text.
std::string phonemesOf(const std::string& text) {
	char* written = nullptr;
	std::size_t size = 0;
	std::FILE* const trace = open_memstream(&written, &size);
	espeak_SetPhonemeTrace(1, trace);
	synthesise(text);
	espeak_SetPhonemeTrace(0, nullptr);
	std::fclose(trace);
	std::string phonemes(written, size);
	std::free(written);
	phonemes.erase(phonemes.find_last_not_of(" \n") + 1);
	return phonemes;
}

/// The voice drops what follows a phoneme that it lacks, and says nothing about it. A hum at the end, which
/// all voices know, shows whether it got there.
void checkPhonemes(const std::string& text) {
	for (std::size_t start = 0; (start = text.find("[[", start)) != std::string::npos;) {
		const std::size_t end = std::min(text.find("]]", start), text.size());
		const std::string asked = text.substr(start, end - start);
		const std::string known = phonemesOf(asked + "_:m_:m_:m]]");
		std::string heard = known;
		std::erase_if(heard, [](unsigned char sign) { return !std::isalpha(sign); });
		if (!heard.ends_with("mmm"))
			throw std::runtime_error("the voice knows only " + known + " of " + asked + "]]");
		start = end;
	}
}

audio::Track say(const std::string& text) {
	audio::Track track = atTwiceTheRate(synthesise(text));
	steady(track);
	audio::trim(track, kSilence);
	return track;
}

/// The voice stops short where a person would let a vowel fade. Final consonants are soft already: a long
/// fade would take them away.
void fadeOut(audio::Track& track) {
	const std::size_t tail = std::min(audio::samplesIn(kVowelFade), track.size());
	const bool endsSoftly =
		audio::rootMeanSquare({track.end() - tail, track.end()}) < 0.5f * audio::rootMeanSquare(track);
	audio::fadeEnds(track, 0.004, endsSoftly ? kConsonantFade : kVowelFade);
}

} // namespace

audio::Track speak(const Voice& voice, const std::string& text) {
	start();
	choose(voice);
	checkPhonemes(text);
	audio::Track track = say(text);
	if (track.empty())
		throw std::runtime_error("the voice says nothing to " + text);
	fadeOut(track);
	audio::level({&track, 1}, kLoudness);
	return track;
}

} // namespace languages
