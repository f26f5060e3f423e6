/*
 * Feeds made-up SDL events into a real window and compares, as one string, what a touch listener
 * hears of them. The helpers queue events, and hear() makes the window handle the queue and hands
 * over the text, so events are pushed first and heard afterwards. Tests of the game loop run
 * host::play on the test's own thread while a second thread sleeps, pushes events and at last
 * closes the window. Further tests check where a window is placed and how its frame relates to its
 * picture.
 */
#include "app/Application.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Renderer.h"
#include "host/Play.h"
#include "host/Window.h"
#include "host/WindowPlace.h"
#include "tests/support/Stage.h"

#include <GLES2/gl2.h>
#include <gtest/gtest.h>

#include <atomic>
#include <cmath>
#include <functional>
#include <thread>

using engine::Director;
using engine::EventDispatcher;
using engine::Touch;
using engine::TouchEvent;
using host::Window;

namespace {

/// A window of 800 × 450 pixels, as many as there are units, and a listener that writes down what it hears.
class WindowTest : public testing::Test {
protected:
	// Ends by handling the events that opening the window has queued, so they can't mix with those
	// the test pushes.
	void SetUp() override {
		ASSERT_TRUE(window);
		const auto write = [this](const char* what) {
			return [this, what](const Touch& touch, const TouchEvent&) {
				heard += what + std::to_string(touch.id) + " " +
				         std::to_string(std::lround(touch.location.x)) + "," +
				         std::to_string(std::lround(touch.location.y)) + "; ";
			};
		};
		listener->began = [write](const Touch& touch, const TouchEvent& event) {
			write("began ")(touch, event);
			return true;
		};
		listener->moved = write("moved ");
		listener->ended = write("ended ");
		listener->cancelled = write("cancelled ");
		EventDispatcher::get().addListener(listener, -1);
		window->handleEvents();
	}
	void TearDown() override { EventDispatcher::get().removeListener(listener.get()); }

	// Motion and button events keep their position in different members of the SDL_Event union, so
	// the type decides which is filled. Rows count from the top.
	void mouse(Uint32 type, int x, int y, Uint32 which = 0, Uint8 button = SDL_BUTTON_LEFT) {
		SDL_Event event = {};
		event.type = type;
		if (type == SDL_MOUSEMOTION) {
			event.motion.which = which;
			event.motion.x = x;
			event.motion.y = y;
		} else {
			event.button.which = which;
			event.button.button = button;
			event.button.x = x;
			event.button.y = y;
		}
		SDL_PushEvent(&event);
	}

	// SDL gives finger positions as fractions of the window: 0.5 is the middle, and a y of 1 the
	// lower edge.
	void finger(Uint32 type, SDL_FingerID id, float x, float y, SDL_TouchID device = 5) {
		SDL_Event event = {};
		event.type = type;
		event.tfinger.touchId = device;
		event.tfinger.fingerId = id;
		event.tfinger.x = x;
		event.tfinger.y = y;
		SDL_PushEvent(&event);
	}

	void windowEvent(Uint8 kind) {
		SDL_Event event = {};
		event.type = SDL_WINDOWEVENT;
		event.window.event = kind;
		SDL_PushEvent(&event);
	}

	void close() {
		SDL_Event event = {};
		event.type = SDL_QUIT;
		SDL_PushEvent(&event);
	}

	/// Plays while somebody else does something, and then closes the window. Returns how many seconds it
	/// took.
	float playWhile(const std::function<void()>& somebodyActs) {
		Application& application = initApplication();
		engine::Renderer renderer;
		// The quit event follows whatever the other thread does, and host::play has to return on
		// it, or the test would hang.
		std::thread somebody([&] {
			somebodyActs();
			close();
		});
		const Uint64 start = SDL_GetTicks64();
		host::play(application, *window, renderer);
		somebody.join();
		return static_cast<float>(SDL_GetTicks64() - start) / 1000.0f;
	}

	/// What the listener has heard since the last call.
	std::string hear() {
		window->handleEvents();
		return std::exchange(heard, {});
	}

	Stage stage{{800.0f, 450.0f}};
	std::unique_ptr<Window> window = Window::open("Test", {800.0f, 450.0f}, Window::Place::Nowhere);
	engine::Ref<engine::TouchListener> listener = engine::makeRef<engine::TouchListener>();
	std::string heard;
};

} // namespace

// Touches count y from the lower edge: a press at row 50 of 450 is heard at 400. The mouse is
// number 0, and moving it with no button down says nothing.
TEST_F(WindowTest, TheMouseIsAFinger) {
	mouse(SDL_MOUSEMOTION, 1, 1);
	mouse(SDL_MOUSEBUTTONDOWN, 100, 50);
	mouse(SDL_MOUSEMOTION, 110, 60);
	mouse(SDL_MOUSEBUTTONUP, 120, 450);
	EXPECT_EQ(hear(), "began 0 100,400; moved 0 110,390; ended 0 120,0; ");
	mouse(SDL_MOUSEBUTTONDOWN, 100, 50, 0, SDL_BUTTON_RIGHT);
	EXPECT_EQ(hear(), "");
}

// SDL's long finger ids become small numbers from 1 on, and a number is free again once its finger
// lifts: the third finger gets 1. SDL also makes mouse events out of touches and touches out of
// mouse events, marked by SDL_TOUCH_MOUSEID and SDL_MOUSE_TOUCHID; hearing those would count one
// touch twice. Finger 77 never went down, so its lifting is dropped.
TEST_F(WindowTest, FingersHaveNumbersOfTheirOwnAndComeOnce) {
	finger(SDL_FINGERDOWN, 9000000001, 0.5f, 0.5f);
	mouse(SDL_MOUSEBUTTONDOWN, 400, 225, SDL_TOUCH_MOUSEID);
	finger(SDL_FINGERDOWN, 9000000002, 0.25f, 0.0f);
	finger(SDL_FINGERDOWN, 1, 0.25f, 0.0f, SDL_MOUSE_TOUCHID);
	EXPECT_EQ(hear(), "began 1 400,225; began 2 200,450; ");
	finger(SDL_FINGERUP, 9000000001, 0.5f, 0.5f);
	finger(SDL_FINGERMOTION, 9000000002, 0.25f, 1.0f);
	finger(SDL_FINGERDOWN, 9000000003, 1.0f, 1.0f);
	finger(SDL_FINGERUP, 77, 0.0f, 0.0f);
	EXPECT_EQ(hear(), "ended 1 400,225; moved 2 200,0; began 1 800,0; ");
}

TEST_F(WindowTest, TellsOfBackgroundOnceAndCancelsTouches) {
	int background = 0;
	int foreground = 0;
	window->onBackground = [&background] { ++background; };
	window->onForeground = [&foreground] { ++foreground; };

	finger(SDL_FINGERDOWN, 3, 0.5f, 0.5f);
	// Minimizing and hiding both mean background but count as one step. The touch is cancelled at
	// its last place, and its later motion isn't heard.
	windowEvent(SDL_WINDOWEVENT_MINIMIZED);
	windowEvent(SDL_WINDOWEVENT_HIDDEN);
	finger(SDL_FINGERMOTION, 3, 0.6f, 0.5f);
	EXPECT_EQ(hear(), "began 1 400,225; cancelled 1 400,225; ");
	EXPECT_EQ(background, 1);
	EXPECT_EQ(foreground, 0);
	EXPECT_TRUE(SDL_IsScreenSaverEnabled());
	windowEvent(SDL_WINDOWEVENT_RESTORED);
	windowEvent(SDL_WINDOWEVENT_SHOWN);
	hear();
	EXPECT_EQ(foreground, 1);
	EXPECT_FALSE(SDL_IsScreenSaverEnabled()) << "a child watches a letter draw itself, and touches nothing";
}

TEST_F(WindowTest, TheGameRestsUntilItIsSeen) {
	// A local class can't use the function's automatic variables, hence static. isSeen is atomic
	// because the other thread sets it while visit reads it, and it is set before the event that
	// wakes the game, so the first picture finds it true.
	static std::atomic<bool> isSeen = false;
	static int pictures = 0;
	struct Scene : engine::Scene {
		void visit(engine::Renderer&, const engine::Transform&, float) override {
			EXPECT_TRUE(isSeen);
			++pictures;
		}
	};
	Director::get().runScene(engine::makeRef<Scene>());
	windowEvent(SDL_WINDOWEVENT_HIDDEN);
	playWhile([this] {
		SDL_Delay(100);
		isSeen = true;
		windowEvent(SDL_WINDOWEVENT_SHOWN);
	});
	EXPECT_GT(pictures, 0) << "it never wakes";
}

TEST_F(WindowTest, TheGameKeepsTimeAndPlace) {
	struct Scene : engine::Scene {
		Scene() { scheduleUpdate(); }
		void update(float seconds) override { played += seconds; }
		void visit(engine::Renderer&, const engine::Transform&, float) override {
			// The viewport is read back in whole pixels, so the comparison below also needs
			// picture() to be whole.
			GLint place[4];
			glGetIntegerv(GL_VIEWPORT, place);
			picture = engine::Rect(place[0], place[1], place[2], place[3]);
		}
		float played = 0.0f; // seconds
		engine::Rect picture;
	};
	const auto scene = engine::makeRef<Scene>();
	Director::get().runScene(scene);
	SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 500, 400); // smaller than the frame, and too high
	const float passed = playWhile([] { SDL_Delay(200); });
	EXPECT_GT(scene->played, 0.0f);
	EXPECT_LE(scene->played, passed);
	EXPECT_EQ(scene->picture, window->picture());
}

TEST_F(WindowTest, KeepsItsPictureWhole) {
	// The picture keeps its shape in the middle, with 100 pixels on either side: the mouse at 100
	// is at the picture's 0, and the finger at 0.5 × 1000 = 500 is at 400.
	SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 1000, 450); // 200 pixels too wide
	mouse(SDL_MOUSEBUTTONDOWN, 100, 0);
	finger(SDL_FINGERDOWN, 1, 0.5f, 1.0f);
	EXPECT_EQ(hear(), "began 0 0,450; began 1 400,0; ");
	SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 400, 400); // 175 pixels too high
	// At half size the picture is 225 pixels high, and the 87.5 below it are rounded to 88. Row
	// 312 is 88 above the window's lower edge, which is the picture's y 0.
	mouse(SDL_MOUSEMOTION, 400, 400 - 88);
	EXPECT_EQ(hear(), "moved 0 800,0; ");
	EXPECT_EQ(window->picture(), engine::Rect(0.0f, 88.0f, 400.0f, 225.0f));

	SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 400, 226); // a bar of one row is one all the same
	EXPECT_EQ(window->picture(), engine::Rect(0.0f, 1.0f, 400.0f, 225.0f));
	EXPECT_EQ(window->frame(), engine::Size(800.0f, 450.0f));
}

TEST_F(WindowTest, TouchesBeginOnThePicture) {
	SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 1000, 450); // with bars of 100 pixels
	// Pixel 99 is the last of the left bar, and 0.95 × 1000 lies in the right one. A touch that
	// begins there stays unheard even on the picture, while one begun on the picture is followed
	// beyond its edge.
	mouse(SDL_MOUSEBUTTONDOWN, 99, 225);
	mouse(SDL_MOUSEMOTION, 500, 225);
	mouse(SDL_MOUSEBUTTONUP, 500, 225);
	finger(SDL_FINGERDOWN, 1, 0.95f, 0.5f);
	finger(SDL_FINGERMOTION, 1, 0.5f, 0.5f);
	finger(SDL_FINGERUP, 1, 0.5f, 0.5f);
	EXPECT_EQ(hear(), "");
	mouse(SDL_MOUSEBUTTONDOWN, 100, 225);
	mouse(SDL_MOUSEMOTION, 50, 225);
	mouse(SDL_MOUSEBUTTONUP, 0, 225);
	EXPECT_EQ(hear(), "began 0 0,225; moved 0 -50,225; ended 0 -100,225; ");
}

TEST_F(WindowTest, LetsGoOfTheMouseWhenAnotherWindowTakesOver) {
	mouse(SDL_MOUSEBUTTONDOWN, 100, 225);
	windowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
	mouse(SDL_MOUSEMOTION, 200, 225);
	EXPECT_EQ(hear(), "began 0 100,225; cancelled 0 100,225; ");
	EXPECT_TRUE(SDL_GetHintBoolean(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, SDL_FALSE))
		<< "the click that brings the game back counts";
}

TEST_F(WindowTest, StaysWhenAnotherOneCloses) {
	Window::open("Other", {320.0f, 180.0f}, Window::Place::Nowhere).reset();
	mouse(SDL_MOUSEBUTTONDOWN, 100, 225);
	EXPECT_EQ(hear(), "began 0 100,225; ");
	EXPECT_EQ(window->picture().size, engine::Size(800.0f, 450.0f));
}

TEST(WindowPlace, LeavesRoomForTheTitleBar) {
	const host::WindowBorders borders{5, 20, 5, 5};
	// In the second case 741 - 20 - 5 leaves 716 rows, and 716 × 16 / 9 gives 1272 columns. The
	// window is then centred with its borders: 5 + (1366 - 1272 - 10) / 2 = 47 across, and 27 + 20
	// = 47 down.
	const struct {
		engine::Size frame;
		SDL_Rect room, inside;
	} cases[] = {
		{{1600.0f, 900.0f}, {0, 0, 1920, 1080}, {160, 97, 1600, 900}},
		{{1600.0f, 900.0f}, {0, 27, 1366, 741}, {47, 47, 1272, 716}}, // below a panel
		{{1600.0f, 900.0f}, {0, 0, 1280, 800}, {5, 50, 1270, 714}},
	};
	for (const auto& [frame, room, expected] : cases) {
		SCOPED_TRACE(room.w);
		const SDL_Rect inside = host::placeInRoom(frame, room, borders);
		EXPECT_TRUE(SDL_RectEquals(&inside, &expected))
			<< inside.x << "," << inside.y << " " << inside.w << "x" << inside.h;
	}
}

/// The window's size says how large the picture is, never what is on it.
TEST(WindowFrame, IsWhatWasAskedForExceptOnAPhone) {
	setenv("SDL_VIDEODRIVER", "offscreen", 1);
	const engine::Size asked(6400.0f, 3600.0f); // more than the driver's screen has
	const auto desktop = Window::open("Desktop", asked, Window::Place::Desktop);
	ASSERT_TRUE(desktop);
	// A desktop window keeps the frame asked for and shrinks its picture; a phone's frame is
	// itself smaller, and the picture fills it.
	EXPECT_EQ(desktop->frame(), asked);
	EXPECT_LT(desktop->picture().size.width, asked.width);
	const auto phone = Window::open("Phone", asked, Window::Place::Phone);
	ASSERT_TRUE(phone);
	EXPECT_EQ(phone->picture(), engine::Rect({}, phone->frame()));
	EXPECT_LT(phone->frame().width, asked.width);
}

TEST_F(WindowTest, Closes) {
	EXPECT_FALSE(window->isClosing());
	close();
	hear();
	EXPECT_TRUE(window->isClosing());
}
