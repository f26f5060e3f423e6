#pragma once

#include "engine/audio/Audio.h"
#include "engine/core/Geometry.h"
#include "engine/platform/Platform.h"
#include "engine/scene/Director.h"

#include <functional>
#include <mutex>
#include <string>
#include <vector>

/// The engine set up for a test: a frame of the given size, the game's resources, an empty writable folder of
/// its own that goes with it, simulated time, simulated fingers. It draws only when a screenshot is asked
/// for. Each test runs in a process of its own, so the services start afresh.
class Stage {
public:
	explicit Stage(engine::Size frame = {1600.0f, 900.0f},
	               engine::PlatformKind platform = engine::PlatformKind::Android);
	~Stage();

	/// Lets the game run in steps of 1/60 s.
	void run(float seconds);
	/// Called after each of them.
	std::function<void()> afterStep;

	// Fingers, in world space. Each touch phase is followed by one step of time.
	void press(engine::Vec2 point, int finger = 0);
	void drag(engine::Vec2 point, int finger = 0);
	void lift(engine::Vec2 point, int finger = 0);
	void tap(engine::Vec2 point);
	/// Taps the middle of a node.
	void tap(const engine::Node* node);
	/// Presses at the first point, moves through the others in even steps, lifts at the last.
	void swipe(const std::vector<engine::Vec2>& points, float seconds = 0.3f);

	/// Draws the running scene and returns its pixels, 4 bytes each, from the upper left.
	std::vector<std::uint8_t> draw();
	/// Draws the running scene into `screenshots/<name>.png` of the build folder and returns how many
	/// different colours it holds, so that a test can tell a picture from an empty screen.
	int screenshot(const std::string& name);

	const std::string& writableFolder() const { return writableFolder_; }

	/// What the game wrote to its log, and the sounds that it started, since the stage was set.
	std::vector<std::string> log;
	std::vector<engine::Audio::Start> sounds;
	bool hasLogged(const std::string& part) const;
	/// The log's lines since the last call. Only this may be asked while other threads may write some.
	std::vector<std::string> takeLog();
	int countOfSound(const std::string& fileName) const;

private:
	std::string writableFolder_;
	std::mutex logMutex_;
};
