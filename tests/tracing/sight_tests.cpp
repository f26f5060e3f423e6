// What a child sees of a letter, from its flight to the show.

#include "engine/render/ParticleSystem.h"
#include "tests/support/Pupil.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace {

constexpr Device kLowResolution{"low", {800.0f, 450.0f}, PlatformKind::Android};
constexpr int kPlainToSee = 60; // of 255, between a colour and the night behind it
constexpr int kWhite = 180;     // of 255, at least in each channel

class TracedLetter : public testing::Test {
protected:
	using Pixels = std::vector<std::uint8_t>;

	TracedLetter() : pupil(kLowResolution) {
		pupil.openLetter(0, 2);
		// This picture is the reference for every later measurement, so it has to be drawn before
		// the clock runs and the letter appears.
		night = pupil.stage.draw(); // the letter comes later
		strokes = pupil.strokes();
	}

	/// The share of the letter, along its strokes, where `isSo` holds of the pixel and the night's behind it.
	template <typename Predicate>
	float shareOfLetter(const Predicate& isSo) {
		const Pixels pixels = pupil.stage.draw();
		const auto width = static_cast<std::size_t>(kLowResolution.frame.width);
		std::vector<bool> points;
		for (const auto& stroke : strokes)
			for (const Vec2 point : stroke) {
				const Vec2 place = Director::get().worldToFrame(point);
				// Rows follow one another with four bytes a pixel, so at a width of 800 the place
				// (10, 2) starts at (2 * 800 + 10) * 4 = 6440. Nothing checks the index: each
				// stroke point must lie inside the frame.
				const std::size_t pixel =
					(static_cast<std::size_t>(place.y) * width + static_cast<std::size_t>(place.x)) * 4;
				points.push_back(isSo(&pixels[pixel], &night[pixel]));
			}
		// At least one point is needed. With none this is 0 / 0, a NaN, which fails greater-than
		// and less-than expectations alike.
		return static_cast<float>(std::ranges::count(points, true)) / static_cast<float>(points.size());
	}
	float letterInSight() {
		return shareOfLetter([](const std::uint8_t* pixel, const std::uint8_t* behind) {
			// One differing channel is enough: a difference of 60 still counts as hidden, 61 as
			// seen. The fourth byte is left out.
			return !std::equal(pixel, pixel + 3, behind,
			                   [](int a, int b) { return std::abs(a - b) <= kPlainToSee; });
		});
	}
	float letterInWhite() {
		return shareOfLetter([](const std::uint8_t* pixel, const std::uint8_t* /*behind*/) {
			// The darkest of the three channels decides, so a strong pure colour does not pass for
			// white.
			return *std::min_element(pixel, pixel + 3) > kWhite;
		});
	}
	/// How many effects play around the letter: snow, magic, glow, fireworks.
	long effects() const {
		// Looks at direct children of the screen only, and a system without live particles does
		// not count, so an effect that has died out drops from the sum even while its node stays.
		return std::ranges::count_if(pupil.screen()->children(), [](const Ref<Node>& child) {
			const auto* particles = dynamic_cast<ParticleSystem*>(child.get());
			return particles && particles->particleCount() > 0;
		});
	}

	Pupil pupil;
	Pixels night;
	letters::StrokePoints strokes;
};

} // namespace

TEST_F(TracedLetter, IsInSightExceptWhenItIsWrittenFromMemory) {
	pupil.stage.run(1.5f);
	EXPECT_GT(letterInSight(), 0.9f) << "it has flown in";
	ASSERT_TRUE(pupil.waitForSound("tracing_section_reached.mp3", static_cast<int>(strokes.size())));
	EXPECT_GT(letterInSight(), 0.9f) << "it has drawn itself";
	EXPECT_GT(letterInWhite(), 0.8f) << "with a white core";
	ASSERT_TRUE(pupil.waitForGuidedTracing());
	pupil.stage.run(2.0f);
	EXPECT_GT(letterInSight(), 0.9f) << "a finger follows it";
	pupil.traceLetter();
	// The guided letter has to fade before the darkness is measured. The next tracing then has to
	// bring the letter back by paint alone.
	pupil.stage.run(2.5f);
	EXPECT_LT(letterInSight(), 0.2f) << "a finger writes it from memory";
	pupil.traceLetter();
	EXPECT_GT(letterInSight(), 0.9f) << "the finger has painted it";
}

TEST_F(TracedLetter, IsCelebrated) {
	ASSERT_TRUE(pupil.waitForSound("start_tracing_magical_effect.mp3"));
	EXPECT_EQ(effects(), 1) << "it snows";
	pupil.stage.run(1.0f);
	EXPECT_EQ(effects(), 2) << "magic rises as the tracing begins";
	// Long enough for the magic to die out, which leaves the snow as the one effect.
	pupil.stage.run(9.0f);
	EXPECT_EQ(effects(), 1);
	pupil.traceLetter();
	pupil.stage.run(2.5f);
	pupil.traceLetter();
	pupil.stage.run(0.5f);
	EXPECT_EQ(effects(), 2) << "the sky glows";
	ASSERT_TRUE(pupil.waitForSound("fireworks.mp3"));
	pupil.stage.run(1.0f);
	EXPECT_EQ(effects(), 3) << "fireworks are seen as well";

	// The screen can hold several letters, so the visible one is picked.
	const auto* letter = find<TracingLetterSpriteHolder>(
		pupil.screen(), [](TracingLetterSpriteHolder* holder) { return holder->isVisible(); });
	float highest = 0.0f;
	// Looks twenty times over two seconds and keeps the highest place, since a single look could
	// catch the letter on its way up or down.
	for (int i = 0; i < 20; ++i) {
		pupil.stage.run(0.1f);
		highest = std::max(highest, letter->position().y);
	}
	EXPECT_GT(highest, Director::get().visibleRect().centre().y + 10.0f) << "the letter jumps for joy";
}
