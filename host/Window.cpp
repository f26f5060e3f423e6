/*
 * Opens an SDL window with an OpenGL ES 2 context and turns the system's events into touches and
 * changes of visibility for the game. Opening goes in a fixed order: hints, video, context
 * attributes, window, context; the destructor undoes what was reached in reverse. Each event
 * passes through handle, and a position goes from SDL's units to window pixels counted from below,
 * then through picture() to the game's world. The fingers' list and the background flag are shared
 * by the handlers, and going to the background clears the touches before the game is told.
 */
#include "host/Window.h"

#include "engine/core/Log.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "host/WindowPlace.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <string_view>

namespace host {

using engine::Director;
using engine::EventDispatcher;
using engine::Rect;
using engine::Size;
using engine::Vec2;

namespace {

constexpr int kMouse = 0;             // the mouse's number as a finger
constexpr int kFirstFinger = 1;       // those of a touch screen follow it
constexpr int kUsualRefreshRate = 60; // pictures a second, for a display that doesn't tell
constexpr int kLongestWait = 500;     // milliseconds
constexpr int kSmallestWidth = 320;   // pixels
constexpr int kSmallestHeight = 180;  // pixels

/// SDL falls back on a driver without a picture where there is no display. The game would then run unseen.
bool isSeen() {
	// Video must be running by now: SDL has no current driver before that.
	const std::string_view driver = SDL_GetCurrentVideoDriver();
	const char* wanted = SDL_getenv("SDL_VIDEODRIVER");
	// A driver named in the environment is taken as a wish, even one that shows nothing.
	return (wanted && *wanted) || (driver != "offscreen" && driver != "dummy" && driver != "evdev");
}

/// SDL counts how often its video was started, so that each window can end its own.
bool startVideo(Window::Place place) {
	// Override priority beats an SDL_VIDEODRIVER from the environment. The hint is reset right
	// after the start, so that a later window chooses its driver as usual.
	if (place == Window::Place::Nowhere)
		SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
	const bool isStarted = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
	SDL_ResetHint(SDL_HINT_VIDEODRIVER);
	if (!isStarted) {
		engine::log("No display can be opened: %s", SDL_GetError());
		return false;
	}
	if (place == Window::Place::Nowhere || isSeen())
		return true;
	engine::log("The game needs a display, and there is none");
	// The caller keeps hasVideo_ false after a failure, so the destructor won't end this start; it
	// has to be ended here.
	SDL_QuitSubSystem(SDL_INIT_VIDEO);
	return false;
}

// SDL applies these attributes when it creates a window and its context, so they must be set
// before createWindow.
void askFor(const Application::GraphicsFormat& format) {
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
	SDL_GL_SetAttribute(SDL_GL_RED_SIZE, format.redBits);
	SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, format.greenBits);
	SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, format.blueBits);
	SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, format.alphaBits);
	SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, format.depthBits);
	SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, format.stencilBits);
	SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, format.samples > 0 ? 1 : 0);
	SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, format.samples);
}

SDL_Rect placeOnDesktop(Size frame, const WindowBorders& borders) {
	SDL_Rect room = {};
	// When the desktop doesn't tell its room, the frame's own size stands in, and the window opens
	// unshrunk.
	if (SDL_GetDisplayUsableBounds(0, &room) != 0)
		room = {0, 0, static_cast<int>(frame.width), static_cast<int>(frame.height)};
	return placeInRoom(frame, room, borders);
}

SDL_Window* createWindow(const std::string& title, Size frame, Window::Place place) {
	constexpr Uint32 kUsual = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
	const auto create = [&](int width, int height, Uint32 flags) {
		return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
		                        flags);
	};
	// A phone's window ignores the size given here and takes the screen's. An unseen one gets the
	// frame's size unchanged, however small a display might be.
	if (place != Window::Place::Desktop)
		return create(static_cast<int>(frame.width), static_cast<int>(frame.height),
		              place == Window::Place::Phone ? kUsual | SDL_WINDOW_FULLSCREEN_DESKTOP : kUsual);

	// The borders can't be known until a window exists. It is therefore made as if it had none,
	// then measured, shrunk and moved to fit with them. If the desktop doesn't tell the borders,
	// the first size stays.
	SDL_Rect inside = placeOnDesktop(frame, {});
	SDL_Window* window = create(inside.w, inside.h, kUsual);
	WindowBorders borders;
	SDL_PumpEvents(); // the desktop has decorated the window by then
	if (window &&
	    SDL_GetWindowBordersSize(window, &borders.top, &borders.left, &borders.bottom, &borders.right) == 0) {
		inside = placeOnDesktop(frame, borders);
		SDL_SetWindowSize(window, inside.w, inside.h);
		SDL_SetWindowPosition(window, inside.x, inside.y);
	}
	return window;
}

Uint32 refreshTime(SDL_Window* window) {
	SDL_DisplayMode mode = {};
	// SDL gives a negative index when it can't tell the display; the first one is used then. If
	// the mode can't be read either, it stays zero and the usual rate counts: 1000 / 60 gives 16
	// ms.
	SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &mode);
	return 1000u / static_cast<Uint32>(mode.refresh_rate > 0 ? mode.refresh_rate : kUsualRefreshRate);
}

} // namespace

std::unique_ptr<Window> Window::open(const std::string& title, Size frame, Place place,
                                     const Application::GraphicsFormat& format) {
	// The constructor is private, out of reach of make_unique. If start fails halfway, the
	// destructor gives back what was opened.
	std::unique_ptr<Window> window(new Window());
	if (!window->start(title, frame, place, format))
		return nullptr;
	return window;
}

bool Window::start(const std::string& title, Size frame, Place place,
                   const Application::GraphicsFormat& format) {
	// A finger must not come a second time as a mouse, nor the mouse as a finger.
	SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
	SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
	SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
	SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // the first click counts, not only the second
	hasVideo_ = startVideo(place);
	if (!hasVideo_)
		return false;
	askFor(format);
	window_ = createWindow(title, frame, place);
	// A missing window leaves the context null as well, so the one check below covers both
	// failures.
	context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
	if (!context_) {
		engine::log("The game needs OpenGL ES 2: %s", SDL_GetError());
		return false;
	}
	// The screen's real size is known only now that the window exists; picture() divides by this
	// frame.
	frame_ = place == Place::Phone ? sizeInPixels() : frame;
	SDL_SetWindowMinimumSize(window_, kSmallestWidth, kSmallestHeight);
	// An unseen window has no display to wait for, though present() still spaces its pictures by
	// the clock.
	SDL_GL_SetSwapInterval(place == Place::Nowhere ? 0 : 1);
	return true;
}

Window::~Window() {
	// The context goes before its window, and both before the video that they need. Each step is
	// skipped if start never got that far.
	if (context_)
		SDL_GL_DeleteContext(context_);
	if (window_)
		SDL_DestroyWindow(window_);
	if (hasVideo_)
		SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Rect Window::picture() const {
	const Size window = sizeInPixels();
	// The tighter side decides. A frame of 1600x900 in a window of 1600x1000 gets the scale 1, not
	// 1.11, which leaves bars of 50 pixels above and below.
	const float scale = std::min(window.width / frame_.width, window.height / frame_.height);
	const Size size{std::round(frame_.width * scale), std::round(frame_.height * scale)};
	// Rounded up: the renderer paints bars around a picture that doesn't begin in the window's corner.
	return {std::ceil((window.width - size.width) / 2.0f), std::ceil((window.height - size.height) / 2.0f),
	        size.width, size.height};
}

Size Window::sizeInPixels() const {
	int width = 0;
	int height = 0;
	SDL_GL_GetDrawableSize(window_, &width, &height);
	return {static_cast<float>(width), static_cast<float>(height)};
}

void Window::setIcon(const std::string& imagePath) {
	png_image image = {};
	image.version = PNG_IMAGE_VERSION;
	if (!png_image_begin_read_from_file(&image, imagePath.c_str()))
		return;
	image.format = PNG_FORMAT_RGBA;
	std::vector<Uint8> pixels(PNG_IMAGE_SIZE(image));
	if (!png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr))
		return;
	// The surface only borrows the pixels, so the vector must outlive it. SDL keeps its own copy
	// for the window, and the surface can go at once.
	SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(
		pixels.data(), static_cast<int>(image.width), static_cast<int>(image.height), 32,
		static_cast<int>(PNG_IMAGE_ROW_STRIDE(image)), SDL_PIXELFORMAT_RGBA32);
	SDL_SetWindowIcon(window_, icon);
	SDL_FreeSurface(icon);
}

void Window::handleEvents() {
	SDL_Event event;
	while (SDL_PollEvent(&event))
		handle(event);
}

void Window::waitForEvent() {
	// With null for the event, SDL leaves it in the queue, where the next handleEvents finds it.
	SDL_WaitEventTimeout(nullptr, kLongestWait);
}

void Window::handle(const SDL_Event& event) {
	switch (event.type) {
	case SDL_QUIT:
		isClosing_ = true;
		break;
	case SDL_APP_DIDENTERBACKGROUND:
		setInBackground(true);
		break;
	case SDL_APP_DIDENTERFOREGROUND:
		setInBackground(false);
		break;
	case SDL_WINDOWEVENT:
		handleWindowEvent(event.window);
		break;
	case SDL_MOUSEBUTTONDOWN:
	case SDL_MOUSEBUTTONUP:
		handleMouseButton(event.button);
		break;
	case SDL_MOUSEMOTION:
		// Moves are passed on from beside the picture too, so a stroke that began inside can cross
		// a bar without breaking off.
		if (event.motion.which != SDL_TOUCH_MOUSEID)
			EventDispatcher::get().touchMoved(kMouse, toWorld(pixelOfMouse(event.motion.x, event.motion.y)));
		break;
	case SDL_FINGERDOWN:
	case SDL_FINGERMOTION:
	case SDL_FINGERUP:
		handleFinger(event.tfinger);
		break;
	default:
		break;
	}
}

void Window::handleWindowEvent(const SDL_WindowEvent& event) {
	switch (event.event) {
	case SDL_WINDOWEVENT_FOCUS_LOST:
		EventDispatcher::get().touchCancelled(kMouse); // the button may be let go over another window
		break;
	case SDL_WINDOWEVENT_MINIMIZED:
	case SDL_WINDOWEVENT_HIDDEN:
		setInBackground(true);
		break;
	case SDL_WINDOWEVENT_RESTORED:
	case SDL_WINDOWEVENT_MAXIMIZED:
	case SDL_WINDOWEVENT_SHOWN:
		setInBackground(false);
		break;
	default:
		break;
	}
}

void Window::handleMouseButton(const SDL_MouseButtonEvent& event) {
	// Only the left button touches. Its release isn't checked against the picture, so a touch ends
	// wherever the button is let go.
	if (event.which == SDL_TOUCH_MOUSEID || event.button != SDL_BUTTON_LEFT)
		return;
	const Vec2 pixel = pixelOfMouse(event.x, event.y);
	if (event.type == SDL_MOUSEBUTTONDOWN)
		beginTouch(kMouse, pixel);
	else
		EventDispatcher::get().touchEnded(kMouse, toWorld(pixel));
}

void Window::handleFinger(const SDL_TouchFingerEvent& event) {
	if (event.touchId == SDL_MOUSE_TOUCHID)
		return;
	auto place =
		std::find_if(fingers_.begin(), fingers_.end(), [&event](const std::optional<Finger>& finger) {
			// Two devices may use the same finger number, so only both together tell a finger.
			return finger && finger->device == event.touchId && finger->finger == event.fingerId;
		});
	if (place == fingers_.end()) {
		// After the list was cleared for the background, a finger still on the screen counts for
		// nothing until it comes down again.
		if (event.type != SDL_FINGERDOWN)
			return;
		// The first free place is taken: with fingers 1 and 2 down and 1 lifted, the next finger
		// is 1 again. A finger that comes down beside the picture holds a place as well.
		place = std::find(fingers_.begin(), fingers_.end(), std::nullopt);
		if (place == fingers_.end())
			place = fingers_.insert(place, std::nullopt);
		*place = Finger{event.touchId, event.fingerId};
	}

	const int id = kFirstFinger + static_cast<int>(place - fingers_.begin());
	const Vec2 pixel = pixelAt(event.x, event.y);
	if (event.type == SDL_FINGERDOWN) {
		beginTouch(id, pixel);
	} else if (event.type == SDL_FINGERMOTION) {
		EventDispatcher::get().touchMoved(id, toWorld(pixel));
	} else {
		// Emptied, not erased: erasing would move the later fingers up and change their numbers in
		// the middle of a touch.
		place->reset();
		EventDispatcher::get().touchEnded(id, toWorld(pixel));
	}
}

void Window::setInBackground(bool inBackground) {
	// Several events can tell the same, such as minimized and then hidden; the callbacks hear only
	// of a change.
	if (inBackground_ == inBackground)
		return;
	inBackground_ = inBackground;
	if (inBackground) {
		fingers_.clear();
		EventDispatcher::get().cancelAllTouches();
		SDL_EnableScreenSaver();
	} else {
		SDL_DisableScreenSaver();
	}
	// The new state is stored and the touches are cancelled before the game hears of it. A
	// callback that isn't set is skipped.
	if (const auto& tell = inBackground ? onBackground : onForeground)
		tell();
}

/// The dispatcher ignores what follows of a touch that hasn't begun.
void Window::beginTouch(int id, Vec2 pixel) {
	if (picture().contains(pixel))
		EventDispatcher::get().touchBegan(id, toWorld(pixel));
}

Vec2 Window::pixelAt(float x, float y) const {
	const Size window = sizeInPixels();
	// SDL counts downwards from the top and picture() upwards from the bottom: a share of 0.25 in
	// a height of 1000 becomes 750.
	return {x * window.width, (1.0f - y) * window.height};
}

/// The mouse counts in the desktop's points, of which a fine display has fewer than pixels.
Vec2 Window::pixelOfMouse(int x, int y) const {
	int width = 0;
	int height = 0;
	SDL_GetWindowSize(window_, &width, &height);
	// In a window 800 points wide with 1600 pixels, x = 400 is the share 0.5 and so pixel 800. The
	// lower limit of 1 prevents a division by zero.
	return pixelAt(static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
	               static_cast<float>(y) / static_cast<float>(std::max(height, 1)));
}

Vec2 Window::toWorld(Vec2 pixel) const {
	const Rect shown = picture();
	const Size frame = Director::get().frameSize();
	// The share of the picture is scaled to the director's frame, with y turned to count down from
	// the picture's top. In a picture 800 pixels wide for a frame of 1600, a pixel 400 from its
	// left edge lands at 800.
	return Director::get().frameToWorld({(pixel.x - shown.minX()) / shown.size.width * frame.width,
	                                     (shown.maxY() - pixel.y) / shown.size.height * frame.height});
}

void Window::present() {
	SDL_GL_SwapWindow(window_);
	// Some drivers don't wait for the display. The game would then
	// take a whole core to draw what nobody sees.
	const Uint32 refresh = refreshTime(window_);
	const Uint64 passed = SDL_GetTicks64() - lastPresent_;
	// At 16 ms a picture, 5 ms passed means a wait of 11. From 14 ms on there is none, as the
	// remainder is too short to matter.
	if (passed + 2 < refresh)
		SDL_Delay(refresh - static_cast<Uint32>(passed));
	// Taken after the wait, so that the next interval starts from here.
	lastPresent_ = SDL_GetTicks64();
}

} // namespace host
