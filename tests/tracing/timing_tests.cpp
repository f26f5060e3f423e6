// When things happen on the tracing screen.

#include "letters/WritingSystem.h"
#include "tests/support/Pupil.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kStep = 1.0f / 60.0f;
// About 0.042 seconds, so an event may be off by two frames but not by three.
constexpr float kTolerance = 2.5f * kStep;

struct Event {
	float time;
	std::string sound;
};

/// The letter "A" of English, with strokes of 104, 104 and 46 points. The clock starts with the screen.
class TimingTest : public testing::Test {
protected:
	void open(bool blindMode) {
		// There is only a toggle, so the present state is asked first. Mode and language are both
		// set before the letter opens.
		if (GameManager::getInstance()->isBlindModeEnabled() != blindMode)
			GameManager::getInstance()->toggleBlindMode();
		GameManager::getInstance()->saveCurrentlyLearningLangaugeCode("en");
		auto letter = makeRef<LetterModal>();
		letter->letter = letter->alias = "A";
		letter->sprite = "my_က.png";
		letter->sound = "my_ka.mp3";
		pupil.openLetter(letter);
		// Collects the sounds of the opening itself at time 0.
		take();
	}
	// The end is a time on the clock and not a duration. The half step absorbs the rounding error
	// of the summed steps, which could otherwise add a frame. The clock moves on before the sounds
	// are taken, so each is stamped with the end of its frame.
	void runTo(float end) {
		while (time + kStep * 0.5f < end) {
			pupil.stage.run(kStep);
			time += kStep;
			take();
		}
	}
	void take() {
		for (const Audio::Start& sound : pupil.stage.sounds)
			events.push_back({time, sound.fileName});
		// Emptied after copying, or the next frame would record the same sounds again.
		pupil.stage.sounds.clear();
	}
	// Compares count, order and times after dropping two sounds that these tests do not time. The
	// recorded events are then cleared, so a later call in the same test sees only what came
	// after.
	void expectOnly(const std::vector<Event>& expected) {
		std::erase_if(events, [](const Event& event) {
			return event.sound == "letter_stroke_preview.mp3" || event.sound == "letter_tracing.mp3";
		});
		std::string heard;
		for (const Event& event : events)
			heard += std::to_string(event.time) + " " + event.sound + "\n";
		// On a mismatch this leaves the function, which keeps the loop below within both lists.
		ASSERT_EQ(events.size(), expected.size()) << heard;
		for (std::size_t i = 0; i < expected.size(); ++i) {
			EXPECT_EQ(events[i].sound, expected[i].sound) << heard;
			EXPECT_NEAR(events[i].time, expected[i].time, kTolerance) << expected[i].sound;
		}
		events.clear();
	}
	/// Traces the letter, and starts the clock anew at its end.
	void trace() {
		const auto strokes = letters::pointsOf(*letters::english.find("A")).tracePoints;
		const Size image = SpriteFrameCache::get().frame("my_က.png")->size;
		for (const auto& stroke : strokes) {
			std::vector<Vec2> onScreen;
			for (const Vec2 point : stroke)
				onScreen.push_back(point + Director::get().visibleRect().centre() - image.centre());
			pupil.trace(onScreen);
		}
		pupil.stage.sounds.clear();
		events.clear();
		time = kStep * 6.0f; // a stroke is complete a little before its end
	}

	Pupil pupil;
	float time = 0.0f;
	std::vector<Event> events;
};

} // namespace

TEST_F(TimingTest, TheLetterFliesInAndDrawsItself) {
	open(true);
	runTo(8.0f);
	// Each stroke ends with its own section sound. The second, of 104 points, takes 3.59 - 2.77 =
	// 0.82 seconds, and the shorter third, of 46, takes 0.53.
	expectOnly({{0.0f, "page_turn.mp3"},
	            {1.0f, "letter_preview_moving_in.mp3"},
	            {1.55f, "my_ka.mp3"},
	            {2.77f, "tracing_section_reached.mp3"},
	            {3.59f, "tracing_section_reached.mp3"},
	            {4.12f, "tracing_section_reached.mp3"},
	            {5.37f, "start_tracing_magical_effect.mp3"},
	            {6.87f, "my_ka.mp3"}});
}

TEST_F(TimingTest, TheShowFollowsOnGuidedTracingWithoutBlindMode) {
	open(false);
	runTo(8.0f);
	trace();
	runTo(5.0f);
	expectOnly({{1.0f, "my_ka.mp3"}, {2.0f, "fireworks.mp3"}, {2.0f, "sucess_letter_tracing.mp3"}});
}

TEST_F(TimingTest, BlindModeAsksForTheLetterOnceMore) {
	open(true);
	runTo(8.0f);
	trace();
	runTo(5.0f);
	// The first tracing brings only the spoken letter. The show waits for the second one, which
	// starts it a second earlier than without blind mode and without the letter being spoken
	// again.
	expectOnly({{1.0f, "my_ka.mp3"}});
	trace();
	runTo(5.0f);
	expectOnly({{1.0f, "fireworks.mp3"}, {1.0f, "sucess_letter_tracing.mp3"}});
}

TEST_F(TimingTest, TheGuidedLetterFadesWithAllItsPaint) {
	open(true);
	runTo(8.0f);
	trace();
	auto* letter = find<TracingLetterSpriteHolder>(
		pupil.screen(), [](TracingLetterSpriteHolder* holder) { return holder->isVisible(); });
	runTo(1.9f); // of the 2 seconds that it takes
	const std::vector<std::uint8_t> with = pupil.stage.draw();
	// The clock stands still between the two pictures, so they differ only by what the letter and
	// its paint add.
	letter->setVisible(false);
	const std::vector<std::uint8_t> without = pupil.stage.draw();
	int strongest = 0;
	for (std::size_t i = 0; i < with.size(); ++i)
		strongest = std::max(strongest, std::abs(with[i] - without[i]));
	// Some trace must be left just before the end, but a weak one. Paint that did not fade along
	// would stand out by 150 or more.
	EXPECT_GT(strongest, 0);
	EXPECT_LT(strongest, 150) << "it is gone at one blow";
}

TEST_F(TimingTest, AQuickChildHearsTheLetterOnceAtTheEnd) {
	open(false);
	runTo(5.9f); // the preview's last word is due at 6.87 s
	// The tracing starts before the preview has spoken its last word. A word that was not called
	// off could turn up as an extra event.
	trace();
	runTo(5.0f);
	expectOnly({{1.0f, "my_ka.mp3"}, {2.0f, "fireworks.mp3"}, {2.0f, "sucess_letter_tracing.mp3"}});
}

TEST_F(TimingTest, TheHintComesAfterTwoSecondsWithoutATouch) {
	open(true);
	// The hint is known by its z-order. Being visible is not enough: a nearly transparent one
	// counts as hidden.
	const auto isHintShown = [this] {
		return find<Sprite>(pupil.screen(), [](Sprite* sprite) {
				   return sprite->zOrder() == 999 && sprite->isVisibleInTree() && sprite->opacity() > 100;
			   }) != nullptr;
	};
	runTo(5.8f);
	EXPECT_FALSE(isHintShown());
	runTo(6.0f);
	EXPECT_TRUE(isHintShown()) << "it waits for the child";
	const Vec2 beside = Director::get().visibleRect().centre() + Vec2(-300.0f, 0.0f);
	pupil.press(beside);
	EXPECT_FALSE(isHintShown());
	pupil.lift(beside);
	// This press comes less than two seconds after the first, so the wait that began with the lift
	// must be dropped.
	pupil.press(beside); // before it comes again
	pupil.stage.run(5.0f);
	EXPECT_FALSE(isHintShown()) << "not while a finger is there";
	pupil.lift(beside);
	pupil.stage.run(1.9f);
	EXPECT_FALSE(isHintShown());
	// Now 2.1 seconds after the lift, just past the two that the hint waits.
	pupil.stage.run(0.2f);
	EXPECT_TRUE(isHintShown());
}
