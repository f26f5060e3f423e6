#pragma once

#include "host/Window.h"
#include "letters/Letter.h"
#include "tests/support/Game.h"

#include <SDL.h>

#include <memory>

/// A child who plays the game. Everything goes the way of a real finger: the system reports a touch, the
/// window takes it up, and the next step of the game shows what it did. Points are in world space.
class Pupil : public Game {
public:
	explicit Pupil(const Device& device = kPhone);

	// One event each, and one step of time after it.
	void press(engine::Vec2 point, int finger = 0) { touch(SDL_FINGERDOWN, point, finger); }
	void drag(engine::Vec2 point, int finger = 0) { touch(SDL_FINGERMOTION, point, finger); }
	void lift(engine::Vec2 point, int finger = 0) { touch(SDL_FINGERUP, point, finger); }
	void tap(engine::Vec2 point);
	void tap(const engine::Node* node);
	/// Taps something, and waits until the screen that it may open is there.
	void open(const engine::Node* node);

	/// The tracing screen's way back; the arrows below the letter look alike.
	engine::MenuItem* backButton() const;

	/// Opens the tracing screen with a letter of a category.
	void openLetter(int category, int letter);
	/// Gives the child a letter that the language doesn't have.
	void openLetter(const engine::Ref<LetterModal>& letter);

	/// Runs the game until a sound has started so many times since the stage was set; false when a minute has
	/// passed without.
	bool waitForSound(const std::string& fileName, int count = 1);
	/// Until the letter has drawn itself and a finger may trace it.
	bool waitForGuidedTracing();

	/// The strokes of the letter on the screen, as the child sees them.
	letters::StrokePoints strokes() const;
	/// Follows a stroke in one go.
	void trace(const std::vector<engine::Vec2>& stroke, int finger = 0);
	void traceLetter();

	std::unique_ptr<host::Window> window;

private:
	void touch(Uint32 type, engine::Vec2 point, int finger);
};
