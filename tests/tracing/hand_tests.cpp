// The hand shows the way; it must not hide it.

#include "engine/render/ParticleSystem.h"
#include "tests/support/Pupil.h"
#include "tracing/LetterTracingScene.h"
#include "tracing/LettersManagerSingleton.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

using namespace engine;

namespace {

// At 450 pixels high, a frame pixel is one unit of the stage's first design size, which keeps the
// many pictures small to compare.
constexpr Device kLowResolution{"low", {800.0f, 450.0f}, PlatformKind::Android};
constexpr float kEnoughToSee = 0.5f; // share of the marker

// Counts pixels whose red, green or blue differ and ignores opacity. Both pictures must have the
// same size.
int differingPixels(const std::vector<std::uint8_t>& a, const std::vector<std::uint8_t>& b) {
	int count = 0;
	for (std::size_t i = 0; i < a.size(); i += 4)
		count += !std::equal(&a[i], &a[i] + 3, &b[i]);
	return count;
}

// Particles could cover the marker or the hand, and the pixel counts would then tell of them
// instead.
void hideParticles(Node* node) {
	if (dynamic_cast<ParticleSystem*>(node))
		node->setVisible(false);
	for (const Ref<Node>& child : node->children())
		hideParticles(child.get());
}

} // namespace

TEST(Hand, LeavesTheGoalInSightWhereverItLies) {
	Game game(kLowResolution);
	const Ref<LetterModal> letter = makeRef<LetterModal>();
	GameManager::getInstance()->setSelectedLetterModal(letter.get());
	// Static, so that the lambda below can read it without a capture. Each new holder gets the
	// value that is set at the time.
	static Vec2 goalFromStart;
	LettersManagerSingleton::getInstance()->setLetterShapes(
		[](const std::string&, const std::string&, Sprite* letterSprite) {
			// One stroke of two points, from the holder's origin to the goal.
			const std::vector<LettersManagerSingleton::Points> stroke = {{{}, goalFromStart}};
			return LettersManagerSingleton::getInstance()->generateAllLinePathForPointArray(stroke, stroke,
		                                                                                    letterSprite);
		});
	// Four distances in twelve directions make 48 cases. A distance of 40 at 90 degrees puts the
	// goal at (0, 40).
	for (const float distance : {15.0f, 40.0f, 65.0f, 90.0f}) {
		for (int degrees = 0; degrees < 360; degrees += 30) {
			SCOPED_TRACE(std::to_string(distance) + " units away, at " + std::to_string(degrees) +
			             " degrees");
			const float angle = static_cast<float>(degrees) * std::numbers::pi_v<float> / 180.0f;
			goalFromStart = Vec2(std::cos(angle), std::sin(angle)) * distance;
			const Ref<Scene> sky = makeRef<Scene>();
			// Created after goalFromStart is set, as its line is built from that value.
			const auto holder = makeRef<TracingLetterSpriteHolder>();
			holder->createCurrentTracingSpriteForLevel(TracingLevelBlind, "");
			holder->setAnchor(0.0f, 0.0f); // where the stroke begins
			holder->setPosition(Director::get().visibleRect().centre());
			sky->addChild(holder);
			hideParticles(sky.get());
			Director::get().runScene(sky);

			Sprite* goal = holder->getCurrentTracingLineObj()->traceDots.back()->dotSprite;
			// The hand is known by its z-order of 1000.
			Sprite* hand =
				find<Sprite>(holder.get(), [](Sprite* sprite) { return sprite->zOrder() == 1000; });
			// Draws with the marker and without it, and counts what changed: that is how much of
			// it can be seen. No time passes between the two pictures, so nothing else moves.
			const auto goalPixels = [&] {
				goal->setVisible(true);
				const auto with = game.stage.draw();
				goal->setVisible(false);
				return static_cast<float>(differingPixels(with, game.stage.draw()));
			};
			// Measured with the hand still shown; the second measurement, after hiding it, gives
			// the whole marker. If that is 200 pixels, more than 100 must have been visible beside
			// the hand.
			const float inSight = goalPixels();
			hand->setVisible(false);
			EXPECT_GT(inSight, kEnoughToSee * goalPixels());
		}
	}
}

TEST(Hand, IsSeenWhereTheStrokeGoesOn) {
	Pupil pupil(kLowResolution);
	pupil.openLetter(0, 2);
	ASSERT_TRUE(pupil.waitForGuidedTracing());
	hideParticles(pupil.screen());
	auto* hand = find<Sprite>(
		pupil.screen(), [](Sprite* sprite) { return sprite->zOrder() == 1000 && sprite->isVisibleInTree(); });
	ASSERT_TRUE(hand);
	const auto expectItNear = [&](Vec2 point) {
		// The position is relative to the hand's parent, so the parent converts it to world space.
		EXPECT_LT(hand->parent()->toWorldSpace(hand->position()).distanceTo(point), 20.0f);
		const auto with = pupil.stage.draw();
		// Hiding the hand has to change more than 500 pixels, which proves that it is really drawn
		// and not just flagged as visible. It is shown again for the next check.
		hand->setVisible(false);
		EXPECT_GT(differingPixels(with, pupil.stage.draw()), 500);
		hand->setVisible(true);
	};
	const auto stroke = pupil.strokes().front();
	expectItNear(stroke[0]);
	pupil.press(stroke[0]);
	const std::size_t half = stroke.size() / 2;
	// Every point up to the middle is dragged through and the finger stays down, so the hand must
	// have moved along to where the stroke continues.
	for (std::size_t i = 1; i <= half; ++i)
		pupil.drag(stroke[i]);
	expectItNear(stroke[half]);
}
