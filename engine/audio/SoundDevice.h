#pragma once

#include <atomic>
#include <chrono>
#include <future>
#include <optional>
#include <string>

union SDL_Event;

namespace engine {

/// What SDL plays sounds on: stereo, 16 bits a sample. Headphones can be pulled out and sound servers
/// restart; a device that is missing or gone is looked for again each second. That can take long, so it
/// happens on a thread of its own.
class SoundDevice {
public:
	static constexpr int kSampleRate = 44100;

	/// False, with a log line, when there is none yet.
	bool open();
	/// False when a sound server hangs: SDL is still waiting for it, and has to be left alone.
	bool close();
	bool isOpen() const { return isOpen_; }

	enum class News { None, Opened, Lost };
	/// After `Lost`, nothing that SDL plays may be kept; it is closed in the next step.
	News step(float seconds);

private:
	static int watch(void* device, SDL_Event* event);
	void startOpening();
	bool hasOpened(std::chrono::milliseconds patience);

	std::future<std::optional<std::string>> opening_; // why it has failed, if it has
	std::atomic<bool> isLost_ = false;
	float untilNextTry_ = 0.0f; // seconds
	bool isWanted_ = false;
	bool isOpen_ = false;
	bool isReported_ = false;
};

} // namespace engine
