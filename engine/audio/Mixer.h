#pragma once

#include "engine/audio/Fader.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <array>
#include <mutex>
#include <vector>

namespace engine {

/// Adds up all that plays. SDL_mixer changes volumes from one buffer to the next, which clicks. So its
/// channels hand their samples over, and they are added here, each under a volume that glides.
class Mixer {
public:
	static constexpr int kChannels = 32;
	static constexpr int kMusic = kChannels; // the channel of music that is streamed from its file

	/// To the device, each time one has been opened.
	void attach();

	/// A sound that fades out keeps its channel until it is silent.
	bool isFree(int channel) const;
	/// Cuts off what still plays there.
	void play(int channel, Mix_Chunk* samples, float volume, bool looped);
	/// Over and over. False when the music can't be decoded.
	bool playMusic(Mix_Music* music, float volume);
	void setVolume(int channel, float volume);
	void fadeOut(int channel);
	/// Lets go of the channels that have become silent.
	void step();

	/// Everything fades out, which is waited for, a tenth of a second at most.
	void hush();
	/// Everything rests, hushed first.
	void pause();
	void resume();

private:
	struct Voice {
		Fader volume;
		std::size_t taken = 0; // samples of the buffer under way
		bool isFadingOut = false;
	};
	static void take(int channel, void* samples, int bytes, void* mixer);
	static void finish(void* mixer, Uint8* samples, int bytes);
	void start(int channel, float volume);
	void glide(Fader& fader, float volume, float seconds);
	bool isSilent(const Fader& fader) const;

	// The device's thread mixes. SDL holds a lock of its own meanwhile, so SDL must not be called under this
	// one.
	mutable std::mutex mutex_;
	std::array<Voice, kChannels + 1> voices_;
	Fader all_;
	std::vector<float> sum_; // of the channels, for the buffer under way
};

} // namespace engine
