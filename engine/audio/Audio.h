#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

/// Sounds that may not pile up. A start under a profile is refused while `maxInstances` of its sounds
/// still play, and for `minDelay` seconds after the last start.
struct PlaybackProfile {
	std::string name;
	int maxInstances = 0;
	float minDelay = 0.0f;
};

/// Plays sound files by name. Each start has an id of its own, by which it can be made quieter or stopped.
/// Time is the game's: the director moves it on, so a profile behaves the same in a test as in a player's
/// hands. What is heard never jumps: volumes glide to their new values, and stopped sounds fade out. Without
/// a sound device everything goes on in silence, told once in the log, until there is one.
class Audio {
public:
	static constexpr int kInvalidId = -1;

	static Audio& get();

	/// Opens the sound device. False when there is none yet: as one that gets lost later, it is looked for
	/// again each second, and what loops is heard from then on.
	bool openDevice();
	/// All sounds fade out and end. False when a sound server hangs, and SDL with it: the program then has to
	/// end without closing SDL.
	bool closeDevice();

	/// Gets a file ready, so that its first play doesn't wait. That happens in the next steps of time, a file
	/// a step, so a screen may ask for many at once.
	void preload(const std::string& fileName);
	/// Files may have changed: those that don't play are read anew when they are next needed.
	void forgetFiles();
	/// The id of this playback; `kInvalidId` when the file can't be played or the profile refuses.
	int play(const std::string& fileName, bool looped = false, float volume = 1.0f,
	         const PlaybackProfile* profile = nullptr);
	/// An id that no longer plays is ignored, here and below.
	void setVolume(int id, float volume);
	void stop(int id);
	bool isPlaying(int id) const;
	/// The one that was set last, though it may still be on its way there.
	float volume(int id) const;

	/// All playbacks rest and go on later from where they were.
	void pause();
	void resume();
	void step(float seconds);

	/// Hears of each sound that starts: for tests, and for whoever wants to follow the game by its log.
	struct Start {
		int id;
		std::string fileName;
		float volume;
		bool looped;
	};
	void setStartObserver(std::function<void(const Start&)> observer);

private:
	Audio();
	~Audio();
	struct Insides;
	std::unique_ptr<Insides> insides_;
};

} // namespace engine
