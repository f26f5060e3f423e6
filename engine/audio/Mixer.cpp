/*
 * Sums the channels' sounds and the music into the device's buffer, each under a gliding volume of
 * its own and then all under a common one. On the device's thread, `take` adds each piece of a
 * channel to `sum_`, and `finish` adds that to the music and clears it for the next buffer. The
 * game's thread starts and halts channels and sets the faders' targets; `mutex_` guards the faders
 * between the two.
 */
#include "engine/audio/Mixer.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

namespace {

constexpr float kGlide = 0.5f;       // seconds from one volume to another
constexpr float kFadeOut = 0.08f;    // seconds until a stopped sound is silent
constexpr float kRest = 0.03f;       // seconds until all is silent
constexpr Uint32 kLongestWait = 100; // milliseconds
constexpr std::size_t kEars = 2;

// Sums too loud for 16 bits are cut off instead of wrapping round: 40000 becomes 32767.
std::int16_t toSample(float value) {
	return static_cast<std::int16_t>(std::lrint(std::clamp(value, -32768.0f, 32767.0f)));
}

} // namespace

void Mixer::attach() {
	{
		const std::lock_guard lock(mutex_); // SDL may go on mixing as on the device before
		all_ = Fader();
		voices_.fill(Voice());
	}
	Mix_AllocateChannels(kChannels);
	Mix_SetPostMix(finish, this);
}

// On the device's thread. For each buffer, SDL mixes the music, takes the channels' samples in turn, and
// finishes.

void Mixer::take(int channel, void* samples, int bytes, void* mixer) {
	Mixer& my = *static_cast<Mixer*>(mixer);
	auto* source = static_cast<std::int16_t*>(samples);
	const std::size_t count = static_cast<std::size_t>(bytes) / sizeof *source;
	const std::lock_guard lock(my.mutex_);
	Voice& voice = my.voices_[static_cast<std::size_t>(channel)];
	// A channel may come in pieces within one buffer, as when a short loop starts over: after a
	// piece of 1500 samples, the next is added from index 1500 on.
	my.sum_.resize(std::max(my.sum_.size(), voice.taken + count));
	for (std::size_t i = 0; i < count; i += kEars) {
		// One step for both ears, as a fader counts pairs of samples.
		const float volume = voice.volume.next();
		for (std::size_t ear = i; ear < i + kEars; ++ear)
			my.sum_[voice.taken + ear] += volume * source[ear];
	}
	voice.taken += count;
	// SDL still mixes what is left here into the buffer; zeros keep the sound from being heard
	// twice.
	std::fill_n(source, count, std::int16_t{0});
}

void Mixer::finish(void* mixer, Uint8* samples, int bytes) {
	Mixer& my = *static_cast<Mixer*>(mixer);
	auto* result = reinterpret_cast<std::int16_t*>(samples); // so far the music alone
	const std::size_t count = static_cast<std::size_t>(bytes) / sizeof *result;
	const std::lock_guard lock(my.mutex_);
	my.sum_.resize(std::max(my.sum_.size(), count));
	for (std::size_t i = 0; i < count; i += kEars) {
		const float music = my.voices_[kMusic].volume.next();
		const float all = my.all_.next();
		for (std::size_t ear = i; ear < i + kEars; ++ear)
			result[ear] = toSample((music * result[ear] + my.sum_[ear]) * all);
	}
	std::ranges::fill(my.sum_, 0.0f);
	for (Voice& voice : my.voices_)
		voice.taken = 0;
}

// On the game's thread.

bool Mixer::isFree(int channel) const {
	return channel == kMusic ? !Mix_PlayingMusic() : !Mix_Playing(channel);
}

void Mixer::start(int channel, float volume) {
	const std::lock_guard lock(mutex_);
	Voice& voice = voices_[static_cast<std::size_t>(channel)];
	voice.volume = Fader(volume);
	voice.isFadingOut = false;
}

// The old sound is halted first, so that it isn't heard at the new volume. `take` is registered
// before the channel plays, so that not even the first buffer gets past the fader.
void Mixer::play(int channel, Mix_Chunk* samples, float volume, bool looped) {
	Mix_HaltChannel(channel); // which also forgets its effects
	start(channel, volume);
	Mix_RegisterEffect(channel, take, nullptr, this);
	Mix_PlayChannel(channel, samples, looped ? -1 : 0);
}

bool Mixer::playMusic(Mix_Music* music, float volume) {
	start(kMusic, volume);
	Mix_VolumeMusic(MIX_MAX_VOLUME);
	return Mix_PlayMusic(music, -1) == 0;
}

void Mixer::glide(Fader& fader, float volume, float seconds) {
	const std::lock_guard lock(mutex_);
	fader.glideTo(volume, seconds);
}

bool Mixer::isSilent(const Fader& fader) const {
	const std::lock_guard lock(mutex_);
	return fader.isSilent();
}

void Mixer::setVolume(int channel, float volume) {
	glide(voices_[static_cast<std::size_t>(channel)].volume, volume, kGlide);
}

void Mixer::fadeOut(int channel) {
	Voice& voice = voices_[static_cast<std::size_t>(channel)];
	glide(voice.volume, 0.0f, kFadeOut);
	voice.isFadingOut = true;
}

void Mixer::step() {
	for (int channel = 0; channel <= kMusic; ++channel) {
		Voice& voice = voices_[static_cast<std::size_t>(channel)];
		// The flag tells a stopped sound from one that was merely set to volume 0, which plays on.
		if (!voice.isFadingOut || !isSilent(voice.volume))
			continue;
		voice.isFadingOut = false;
		if (channel == kMusic)
			Mix_HaltMusic();
		else
			Mix_HaltChannel(channel);
	}
}

void Mixer::hush() {
	glide(all_, 0.0f, kRest);
	const Uint64 start = SDL_GetTicks64();
	// The device's thread moves the fader; when nothing is being mixed, the time limit ends the
	// wait.
	while (!isSilent(all_) && SDL_GetTicks64() - start < kLongestWait)
		SDL_Delay(1);
}

void Mixer::pause() {
	hush();
	Mix_Pause(-1);
	Mix_PauseMusic();
}

void Mixer::resume() {
	Mix_Resume(-1);
	Mix_ResumeMusic();
	glide(all_, 1.0f, kRest);
}

} // namespace engine
