#pragma once

#include "app/Application.h"
#include "engine/core/Geometry.h"

#include <SDL.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace host {

/// The window that the game is played in: its place on the screen, its OpenGL ES 2 context, and the events
/// that the system sends to it. The game has one; tests may open another beside it.
class Window {
public:
	enum class Place {
		Desktop,
		Phone,   // the system's window: it fills the screen, and is the frame whatever was asked for
		Nowhere, // never shown; its picture can be read all the same
	};

	/// The frame is the screen that the game is laid out for, in pixels. A desktop shows it at that size, or
	/// as large as there is room. Null, with a log line, when there is no display or no OpenGL ES 2.
	static std::unique_ptr<Window> open(const std::string& title, engine::Size frame,
	                                    Place place = Place::Desktop,
	                                    const Application::GraphicsFormat& format = {});
	~Window();
	Window(const Window&) = delete;
	Window& operator=(const Window&) = delete;

	engine::Size frame() const { return frame_; }
	/// The part of the window that shows the frame, in pixels from the window's lower-left corner. It keeps
	/// the frame's shape: a window of another shape has bars at two sides.
	engine::Rect picture() const;
	/// The picture that the desktop shows for the window; without the file the desktop takes one of its own.
	void setIcon(const std::string& imagePath);

	/// Brings the game all events that have come since the last call, touches to the event dispatcher. The
	/// left mouse button is a finger. A touch that begins beside the picture is none.
	void handleEvents();
	/// Sleeps until there is an event, half a second at most: for a game that rests.
	void waitForEvent();
	/// Whether the player has asked to close the window.
	bool isClosing() const { return isClosing_; }

	/// Called when the game can no longer be seen, and when it can be again.
	std::function<void()> onBackground;
	std::function<void()> onForeground;

	/// Shows what has been drawn, and waits until the display is ready for the next picture.
	void present();

private:
	struct Finger {
		SDL_TouchID device;
		SDL_FingerID finger;
	};

	Window() = default;
	bool start(const std::string& title, engine::Size frame, Place place,
	           const Application::GraphicsFormat& format);
	void handle(const SDL_Event& event);
	void handleWindowEvent(const SDL_WindowEvent& event);
	void handleMouseButton(const SDL_MouseButtonEvent& event);
	void handleFinger(const SDL_TouchFingerEvent& event);
	void setInBackground(bool inBackground);
	engine::Size sizeInPixels() const;
	/// From shares of the window's width and height, from its top-left corner, to pixels from the lower-left
	/// one.
	engine::Vec2 pixelAt(float x, float y) const;
	engine::Vec2 pixelOfMouse(int x, int y) const;
	engine::Vec2 toWorld(engine::Vec2 pixel) const;
	void beginTouch(int id, engine::Vec2 pixel);

	bool hasVideo_ = false;
	SDL_Window* window_ = nullptr;
	SDL_GLContext context_ = nullptr;
	engine::Size frame_;
	std::vector<std::optional<Finger>> fingers_; // a finger's place in the list is its number for the game
	Uint64 lastPresent_ = 0;
	bool isClosing_ = false;
	bool inBackground_ = false;
};

} // namespace host
