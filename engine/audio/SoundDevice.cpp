#include "engine/audio/SoundDevice.h"

#include "engine/core/Log.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <thread>
#include <utility>

namespace engine {

namespace {

constexpr int kBufferSamples = 1024;         // 23 ms: a touch is heard when it is felt
constexpr float kTimeBetweenTries = 1.0f;    // seconds
constexpr std::chrono::seconds kPatience{5}; // with a sound server, while no picture waits for it

/// SDL picks its sound server when its audio starts, so a fresh device needs a fresh start.
void closeSdlAudio() {
	Mix_CloseAudio();
	if (SDL_WasInit(SDL_INIT_AUDIO))
		SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

/// Returns the reason of a failure. SDL converts what the device can't take, so that decoded sounds fit every
/// device.
std::optional<std::string> openSdlAudio() {
	closeSdlAudio();
	const int failed =
		Mix_OpenAudioDevice(SoundDevice::kSampleRate, AUDIO_S16SYS, 2, kBufferSamples, nullptr, 0);
	return failed ? std::optional<std::string>(Mix_GetError()) : std::nullopt;
}

/// SDL keeps its last error for each thread, and frees that by itself only for threads of its own.
struct ThreadThatUsesSdl {
	~ThreadThatUsesSdl() { SDL_TLSCleanup(); }
};

/// On a thread that nobody has to wait for: one that hangs must not keep the program from ending.
template <typename Result>
std::future<Result> onThread(Result (*work)()) {
	std::packaged_task<Result()> task([work] {
		const ThreadThatUsesSdl thread;
		return work();
	});
	std::future<Result> result = task.get_future();
	std::thread(std::move(task)).detach();
	return result;
}

} // namespace

bool SoundDevice::open() {
	if (!std::exchange(isWanted_, true)) {
		SDL_InitSubSystem(SDL_INIT_EVENTS); // else they end with SDL's audio, which forgets who watches them
		SDL_AddEventWatch(watch, this);
	}
	if (!isOpen_ && !opening_.valid())
		startOpening();
	return isOpen_ || hasOpened(kPatience);
}

bool SoundDevice::close() {
	isOpen_ = false;
	if (!isWanted_)
		return true;
	if (opening_.valid() && opening_.wait_for(kPatience) != std::future_status::ready)
		return false;
	opening_ = {};
	if (onThread(closeSdlAudio).wait_for(kPatience) != std::future_status::ready)
		return false;
	SDL_DelEventWatch(watch, this);
	SDL_QuitSubSystem(SDL_INIT_EVENTS);
	isWanted_ = false;
	return true;
}

/// Comes from SDL's audio thread as well.
int SoundDevice::watch(void* device, SDL_Event* event) {
	const bool isOurs = event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture &&
	                    event->adevice.which != 0; // of a device that nobody has opened
	if (isOurs)
		static_cast<SoundDevice*>(device)->isLost_ = true;
	return 0;
}

void SoundDevice::startOpening() {
	isLost_ = false; // from here on: a device can be gone again before the game has seen it open
	opening_ = onThread(openSdlAudio);
}

bool SoundDevice::hasOpened(std::chrono::milliseconds patience) {
	if (opening_.wait_for(patience) != std::future_status::ready)
		return false;
	const std::optional<std::string> failure = opening_.get();
	if (failure && !isReported_)
		log("There is no sound device; the game plays on in silence (%s)", failure->c_str());
	isReported_ = failure.has_value();
	isOpen_ = !failure;
	untilNextTry_ = kTimeBetweenTries;
	return isOpen_;
}

SoundDevice::News SoundDevice::step(float seconds) {
	if (opening_.valid())
		return hasOpened(std::chrono::milliseconds(0)) ? News::Opened : News::None;
	if (isOpen_) {
		if (!isLost_)
			return News::None;
		log("The sound device has gone; the game looks for another");
		isOpen_ = false;
		isReported_ = true;
		untilNextTry_ = 0.0f;
		return News::Lost;
	}
	untilNextTry_ -= seconds;
	if (isWanted_ && untilNextTry_ <= 0.0f)
		startOpening();
	return News::None;
}

} // namespace engine
