// Fingers as children have them.

#include "engine/core/Random.h"
#include "engine/input/EventDispatcher.h"
#include "menus/GameLevelSelectScene.h"
#include "tests/support/Pupil.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr int kVowels = 0;
constexpr int kLongestLetter = 8;

using Stroke = std::vector<Vec2>;

// One way to move a finger, used as the test's parameter. The lambdas in the table capture
// nothing, or they wouldn't convert to this plain function pointer.
struct Finger {
	const char* name;
	void (*trace)(Pupil& pupil, const Stroke& stroke);
};
// GoogleTest finds this by its name and prints the finger's name with a failure, instead of the
// bytes of the struct.
void PrintTo(const Finger& finger, std::ostream* out) {
	*out << finger.name;
}

/// Follows the stroke; `way` says where the finger is for each point that it passes.
template <typename Way>
void follow(Pupil& pupil, const Stroke& stroke, std::size_t pointsAMove, const Way& way) {
	// `way` is called anew for every touch, also for the two at the last point. It may therefore
	// let time pass, move another finger or add chance. The stroke must hold at least one point.
	pupil.press(way(stroke.front()));
	for (std::size_t i = 0; i < stroke.size(); i += pointsAMove)
		pupil.drag(way(stroke[i]));
	pupil.drag(way(stroke.back()));
	pupil.lift(way(stroke.back()));
}
Vec2 straight(Vec2 point) {
	return point;
}

// However the finger moves, each entry has to take the stroke to its end, since the test expects
// one more finished stroke after every call.
const Finger kFingers[] = {
	{"Quick", [](Pupil& pupil, const Stroke& stroke) { follow(pupil, stroke, 8, straight); }},
	{"Slow",
     [](Pupil& pupil, const Stroke& stroke) {
		 follow(pupil, stroke, 1, [&](Vec2 point) {
			 // Three steps of waiting before each touch, with the touch's own step making four for
			 // every point.
			 pupil.stage.run(0.05f);
			 return point;
		 });
	 }},
	{"Shaky",
     [](Pupil& pupil, const Stroke& stroke) {
		 // Up to 9 units off on each axis, so nearly 13 at worst along the diagonal.
		 follow(pupil, stroke, 2,
	            [](Vec2 point) { return point + Vec2(randomFloat(-9.0f, 9.0f), randomFloat(-9.0f, 9.0f)); });
	 }},
	{"Lifted",
     [](Pupil& pupil, const Stroke& stroke) {
		 for (std::size_t from = 0; from < stroke.size(); from += 12) {
			 // Parts begin 12 points apart but hold 13, so each starts where the last one ended. A
			 // stroke of 30 points gives 0 to 12, 12 to 24 and 24 to 29.
			 const std::size_t to = std::min(from + 13, stroke.size());
			 // The end is reached from the last element, because stroke[to] would lie outside the
			 // vector when the part ends with the stroke.
			 follow(pupil, Stroke(&stroke[from], &stroke[to - 1] + 1), 3, straight);
			 // The parts start at 0, 12, 24, 36 and so on, so the long pause comes after the first
			 // one and then after every fifth, at 60. The others are followed by 6 steps.
			 pupil.stage.run(from % 5 == 0 ? 2.5f : 0.1f);
		 }
	 }},
	{"Doubled",
     [](Pupil& pupil, const Stroke& stroke) {
		 const Vec2 elsewhere(20.0f, 20.0f);
		 pupil.press(elsewhere, 1);
		 // Finger 0 draws while finger 1 rests in the corner; before each touch of the drawing
		 // one, the resting one shifts by up to 9 units.
		 follow(pupil, stroke, 4, [&](Vec2 point) {
			 pupil.drag(elsewhere + Vec2(randomFloat(0.0f, 9.0f), 0.0f), 1);
			 return point;
		 });
		 pupil.lift(elsewhere, 1);
	 }},
	{"OffTheScreen",
     [](Pupil& pupil, const Stroke& stroke) {
		 const std::size_t half = stroke.size() / 2;
		 follow(pupil, Stroke(stroke.begin(), stroke.begin() + static_cast<std::ptrdiff_t>(half)), 4,
	            straight);
		 // Between the two halves the finger comes down left of the screen and leaves far outside
		 // it. This must neither finish the stroke nor spoil what has been drawn.
		 pupil.press({-50.0f, 200.0f});
		 pupil.drag({-5000.0f, 9000.0f});
		 pupil.lift({-5000.0f, 9000.0f});
		 follow(pupil, Stroke(stroke.begin() + static_cast<std::ptrdiff_t>(half), stroke.end()), 4, straight);
	 }},
	{"CancelledBySystem",
     [](Pupil& pupil, const Stroke& stroke) {
		 const std::size_t half = stroke.size() / 2;
		 // This press is never lifted: the trip to the background comes in the middle of the
		 // stroke.
		 pupil.press(stroke.front());
		 for (std::size_t i = 0; i < half; i += 4)
			 pupil.drag(stroke[i]);
		 // The events pass through the queue and the window, one at a time, as they would from the
		 // system.
		 for (const Uint32 type : {SDL_APP_DIDENTERBACKGROUND, SDL_APP_DIDENTERFOREGROUND}) {
			 SDL_Event event = {};
			 event.type = type;
			 SDL_PushEvent(&event);
			 pupil.window->handleEvents();
		 }
		 pupil.drag({400.0f, 0.0f}); // the finger is unknown until it comes anew
		 // The second half starts with a new press, and the stroke must still be completed, once.
		 follow(pupil, Stroke(stroke.begin() + static_cast<std::ptrdiff_t>(half), stroke.end()), 4, straight);
	 }},
};

class FingerTest : public testing::TestWithParam<Finger> {};

} // namespace

TEST_P(FingerTest, CompletesEachStrokeOnce) {
	Pupil pupil;
	pupil.openLetter(kVowels, kLongestLetter);
	ASSERT_TRUE(pupil.waitForGuidedTracing());
	// The letter is traced twice, first with guidance and then from memory.
	for (int level = 0; level < 2; ++level) {
		// Emptied for each level, so the count starts at 0 again. The fireworks checked at the end
		// can thus only belong to the second level.
		pupil.stage.sounds.clear();
		int done = 0;
		for (const Stroke& stroke : pupil.strokes()) {
			GetParam().trace(pupil, stroke);
			// Checked after every stroke, so one that is missed shows as well as one that is
			// counted twice.
			EXPECT_EQ(pupil.stage.countOfSound("tracing_section_reached.mp3"), ++done);
		}
		pupil.stage.run(2.1f);
	}
	EXPECT_EQ(pupil.stage.countOfSound("fireworks.mp3"), 1);
}

// The name becomes part of the test's own, as in Any/FingerTest.CompletesEachStrokeOnce/Quick.
// GoogleTest wants these names unique and without spaces or dashes.
INSTANTIATE_TEST_SUITE_P(Any, FingerTest, testing::ValuesIn(kFingers),
                         [](const auto& finger) { return std::string(finger.param.name); });

TEST(Fingers, AWildOneCanComeBackToTheHand) {
	Pupil pupil;
	pupil.openLetter(kVowels, kLongestLetter);
	ASSERT_TRUE(pupil.waitForGuidedTracing());
	pupil.stage.sounds.clear();
	const Stroke stroke = pupil.strokes().front();
	// Goes from end to end, but with gaps too wide to count as following. The normal trace
	// afterwards must succeed from the start, with nothing reset in between.
	follow(pupil, stroke, 40, straight); // 80 units at a time
	EXPECT_EQ(pupil.stage.countOfSound("tracing_section_reached.mp3"), 0) << "the stroke has to be followed";
	pupil.trace(stroke);
	EXPECT_EQ(pupil.stage.countOfSound("tracing_section_reached.mp3"), 1);
}

TEST(Fingers, WhatIsTouchedShowsInTheNextPicture) {
	Pupil pupil;
	pupil.openLetter(kVowels, kLongestLetter);
	ASSERT_TRUE(pupil.waitForGuidedTracing());
	const Stroke stroke = pupil.strokes().front();
	// A painted spot is recognised by its looks: a visible sprite, enlarged beyond 1.4, less than
	// 60 units wide and within 1 unit of the stroke's fifth point.
	const auto isPainted = [&] {
		return find<Sprite>(pupil.screen(), [&](Sprite* sprite) {
				   return sprite->isVisibleInTree() && sprite->scaleX() > 1.4f &&
			              sprite->contentSize().width < 60.0f &&
			              middleOf(sprite).distanceTo(stroke[4]) < 1.0f;
			   }) != nullptr;
	};
	pupil.press(stroke[0]);
	EXPECT_FALSE(isPainted());
	// The drag lets just one step pass, so the paint has to be there after 1/60 s.
	pupil.drag(stroke[4]);
	EXPECT_TRUE(isPainted());
}

TEST(Fingers, DoNothingBeforeTheLetterHasDrawnItself) {
	Pupil pupil;
	pupil.openLetter(kVowels, kLongestLetter);
	for (int i = 0; i < 8; ++i) {
		pupil.trace(pupil.strokes().front());
		EXPECT_TRUE(isWithinReach(pupil.button("btn_sound_on.png"))) << "the side menu stays";
	}
	EXPECT_EQ(pupil.stage.countOfSound("letter_tracing.mp3"), 0);
}

TEST(Fingers, ThatRestKeepTheSideMenuAway) {
	Pupil pupil;
	pupil.openLetter(kVowels, kLongestLetter);
	const Vec2 heel(780.0f, 30.0f);
	const Vec2 wrist(700.0f, 20.0f);
	pupil.press(heel, 1); // before the letter may be traced
	ASSERT_TRUE(pupil.waitForGuidedTracing());
	const auto menuIsShown = [&] {
		// A second passes before the look, to give the menu time to come back if it is going to.
		pupil.stage.run(1.0f);
		return pupil.button("btn_sound_on.png") != nullptr;
	};
	const Stroke stroke = pupil.strokes().front();
	pupil.press(stroke[0], 2);
	pupil.press(wrist, 3);
	pupil.lift(heel, 1);
	// Heel, drawing finger and wrist came down in this order, so the wrist is 3 for the dispatcher
	// too. The call goes past the window, and no time passes with it.
	EventDispatcher::get().touchCancelled(3); // the window numbers fingers from 1 on, as they come
	EXPECT_FALSE(menuIsShown()) << "a finger still draws";
	pupil.lift(stroke[0], 2);
	EXPECT_TRUE(menuIsShown());
}

TEST(Fingers, AHandThatRestsOnAButtonPressesNothingAfterAnotherHasDrawn) {
	Pupil pupil;
	for (std::size_t button = 0; button < 4; ++button) {
		SCOPED_TRACE(button);
		pupil.openLetter(kVowels, 0);
		ASSERT_TRUE(pupil.waitForGuidedTracing());
		pupil.tap(pupil.button("btn_menu.png"));
		pupil.stage.run(0.2f);
		// Looked up in every round, since each openLetter() starts a new scene with buttons of its
		// own.
		const Node* const buttons[] = {pupil.button("btn_replay.png"), pupil.button("btn_menu.png"),
		                               pupil.backButton(), labelWith(pupil.screen(), "အာ")};
		const Vec2 hand = middleOf(buttons[button]);
		// The hand goes down before the first stroke and stays through both levels, so its lift
		// comes after all the drawing.
		pupil.press(hand, 1);
		pupil.traceLetter();
		pupil.stage.run(2.1f); // until it is to be traced from memory
		pupil.traceLetter();
		ASSERT_TRUE(pupil.waitForSound("fireworks.mp3"));
		// Emptied just before the lift, so that any sound found afterwards was caused by the lift.
		pupil.stage.sounds.clear();
		pupil.lift(hand, 1);
		EXPECT_FALSE(Director::get().isInTransition());
		EXPECT_TRUE(pupil.stage.sounds.empty());
	}
}

TEST(Fingers, BackWaitsForTheOneThatDrawsButNotForOneThatRests) {
	Pupil pupil;
	pupil.openLetter(kVowels, 0);
	ASSERT_TRUE(pupil.waitForGuidedTracing());
	const Stroke stroke = pupil.strokes().front();
	const Vec2 back = middleOf(pupil.backButton());
	pupil.press(stroke[0], 1);
	pupil.press(back, 2);
	// The drawing finger moves on while back is held, so letting go of back must not leave the
	// screen.
	pupil.drag(stroke[4], 1);
	pupil.lift(back, 2);
	EXPECT_FALSE(Director::get().isInTransition());

	pupil.press(back, 2);
	// This time the drawing finger is reported where it already was, and a third one comes down
	// before back is let go. Now the screen has to be left.
	pupil.drag(stroke[4], 1);
	pupil.press({700.0f, 20.0f}, 3);
	pupil.lift(back, 2);
	EXPECT_TRUE(Director::get().isInTransition());
}

/// At each moment of a letter's way, with a finger on the glass or without.
TEST(Leaving, EndsEverythingAtAnyMoment) {
	Pupil pupil;
	LocalizationManager::getInstance()->setCurrentLanguageSelectedCategory("vowels");
	LocalizationManager::getInstance()->loadLettersModalForCurrentlySelectedCategory();
	int nodes = 0;
	for (int moment = 0; moment < 60; ++moment) {
		SCOPED_TRACE(moment);
		pupil.openLetter(kVowels, 0);
		// The 60 rounds leave at moments 0.37 s apart, from 0 to 21.83 s, not counting the time
		// that tracing itself takes.
		float left = static_cast<float>(moment) * 0.37f;
		const float guided = 9.0f; // seconds, when the letter has drawn itself
		// Moments beyond 9 s are split around the tracing: round 30 has 11.1 s, so it runs 9 s,
		// traces the letter and runs another 2.1 s.
		pupil.stage.run(std::min(left, guided));
		if (left > guided)
			pupil.traceLetter();
		pupil.stage.run(std::max(left - guided, 0.0f));
		// In odd rounds finger 1 stays on the glass while finger 0 taps back. It is lifted only on
		// the next screen, which must take that without harm.
		if (moment % 2 == 1)
			pupil.press(pupil.strokes().front().front(), 1);

		pupil.tap(pupil.backButton());
		ASSERT_TRUE(Director::get().isInTransition());
		// The tap's own sound is forgotten here; whatever is heard later would come from something
		// that outlived the tracing screen.
		pupil.stage.sounds.clear();
		pupil.stage.run(1.1f);
		ASSERT_TRUE(pupil.shown<GameLevelSelectScene>());
		pupil.lift({}, 1);
		pupil.stage.run(3.0f);
		// The message is only put together when the check fails, and then the list has a front
		// element.
		EXPECT_TRUE(pupil.stage.sounds.empty()) << pupil.stage.sounds.front().fileName;
		// The first round sets the measure. Any later round that ends with another number of nodes
		// has kept some or lost some.
		if (moment == 0)
			nodes = Node::count();
		EXPECT_EQ(Node::count(), nodes) << "nodes are kept in vain";
	}
}
