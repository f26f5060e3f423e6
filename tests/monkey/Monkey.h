#pragma once

#include "app/Application.h"
#include "engine/core/Geometry.h"
#include "tests/support/Stage.h"
#include "tracing/TracingLetterSpriteHolder.h"

#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

/// Plays like a small child left alone with the game: taps, swipes and drags with several fingers, traces a
/// letter now and then, is interrupted by calls, closes the game and starts it again. It also comes to the
/// screens that no button opens. The same seed plays the same game.
class Monkey {
public:
	/// The game has been launched. Only a monkey that looks has pictures drawn, now and then, which takes
	/// most of its time.
	Monkey(Stage& stage, Application& application, unsigned seed, bool looks);

	/// Does one thing, which takes up to some seconds of the game's time.
	void play();
	/// Goes back to the home screen, by touch alone wherever the screen has a way out. False when it finds no
	/// way.
	bool goHome();

	/// Of the game's time, from the start.
	double seconds() const { return seconds_; }
	/// How often each screen was met, and each letter's closing show.
	const std::map<std::string, int>& met() const { return met_; }
	/// Lines of the log that speak of something missing, damaged or failed.
	const std::set<std::string>& complaints() const { return complaints_; }

private:
	using Path = std::vector<engine::Vec2>; // of one finger, a point a step of time

	// Chance.
	int pick(int low, int high) { return std::uniform_int_distribution(low, high)(random_); }
	float pick(float low, float high) { return std::uniform_real_distribution(low, high)(random_); }
	bool happens(int percent) { return pick(1, 100) <= percent; }
	engine::Vec2 pickPoint();

	// Time.
	void step();
	void rest(float seconds);
	void beInterrupted();

	// Hands.
	void touch(const std::vector<Path>& fingers);
	Path swipe();
	void tapSomethingToPress();
	void traceLetter();
	Path pathAlong(const TracingLetterSpriteHolder& letter, const CurrentTracingLine& line);

	// From screen to screen.
	void lookAround();
	void openHiddenScreen();
	void startAgain();

	Stage& stage_;
	Application& application_;
	std::mt19937 random_;
	bool looks_;
	double seconds_ = 0.0;
	double nextPicture_ = 0.0;                  // at this time
	const engine::Scene* lastScreen_ = nullptr; // only to tell it from the next one
	std::map<std::string, int> met_;
	std::set<std::string> complaints_;
};
