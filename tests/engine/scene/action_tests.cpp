/*
 * Runs actions on nodes of a live scene and checks when they end, which values they leave and what
 * their callbacks may do. The tests move time on themselves, so lengths turn into exact counts of
 * steps: 0.5 s is 30 steps of 1/60 s. Where several cases share the fixture's sprite, each action
 * has ended or is stopped before the next one starts, as a leftover would move the sprite too.
 */
#include "engine/render/ProgressTimer.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Actions.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kStep = 1.0f / 60.0f;

// A group leads its members by their seconds, so an ease can't bend its time. It doesn't compile.
static_assert(!std::is_convertible_v<Ref<Action>, Ref<Tween>>);

/// A stage with one sprite in a running scene.
class ActionTest : public testing::Test {
protected:
	ActionTest() {
		Director::get().runScene(scene);
		scene->addChild(node);
		node->setPosition(100.0f, 50.0f);
	}

	/// Steps until nothing runs any more; the number of steps.
	int stepsUntilIdle(int most = 1000) {
		// The limit ends the loop for an action that never finishes; the longest one here needs
		// 900 steps.
		int steps = 0;
		while (node->runningActionCount() > 0 && steps < most) {
			Director::get().step(kStep);
			++steps;
		}
		return steps;
	}

	Stage stage;
	Ref<Scene> scene = Scene::create();
	Ref<Sprite> node = Sprite::create();
	int calls = 0;
	std::function<void()> count = [this] { ++calls; };
};

TEST_F(ActionTest, EndsWhenItsSecondsSay) {
	struct Case {
		const char* what;
		Ref<Action> action;
		int steps;
	};
	ActionList many;
	// Together they last 300 × 0.01 + 300 × 0.04 = 15 s, or 900 steps. If each had to wait for a
	// new step, they would take 1 and 3 steps, 1200 in all, so the rest of a step must pass on to
	// the next member.
	for (int i = 0; i < 600; ++i) // each ends in the middle of a step
		many.push_back(i % 2 ? delay(0.01f) : moveBy(0.04f, {1.0f, 0.0f}));
	// Even an action without length runs until the next step, hence 1 and not 0. A delay below 0
	// takes nothing from its neighbour.
	const Case cases[] = {
		{"a delay", delay(0.5f), 30},
		{"nothing", sequence({}), 1},
		{"a call", call(count), 1},
		{"a delay below 0", sequence({delay(-1.0f), delay(0.5f)}), 30},
		{"calls around delays", sequence({call(count), delay(0.25f), call(count), delay(0.25f), call(count)}),
	     30},
		{"a group after a group", sequence({sequence({delay(0.11f)}), delay(0.39f)}), 30},
		{"six hundred short ones", sequence(std::move(many)), 900},
		{"an eased move", easeInOut(moveBy(0.5f, {1.0f, 0.0f}), 2.0f), 30},
	};
	for (const Case& test : cases) {
		node->runAction(test.action);
		EXPECT_EQ(stepsUntilIdle(), test.steps) << test.what;
	}
	EXPECT_EQ(calls, 4);
}

TEST_F(ActionTest, RepeatsForeverWithoutDrift) {
	// A round lasts 0.1 s and calls at 0.07 s, inside a step. The 1000th call is due at 99.97 s,
	// so a lag of more than 0.03 s would lose it.
	node->runAction(repeatForever(sequence({delay(0.07f), call(count), delay(0.03f)})));
	stage.run(100.0f);
	EXPECT_EQ(calls, 1000);
}

TEST_F(ActionTest, RepeatsWhatTakesNoTimeOnceAStep) {
	// A round without length uses up none of the step, so the repeat must stop after one round or
	// it would never return.
	node->runAction(repeatForever(call(count)));
	stage.run(1.0f);
	EXPECT_EQ(calls, 60);
}

TEST_F(ActionTest, LeavesTheNodeAtTheEndValue) {
	// At 19.8 steps, 0.33 s ends inside a step, so the last update must stop at the end value. The
	// comparisons are exact, and relative actions build on what the run before has left.
	const auto run = [this](const Ref<Action>& action) {
		node->runAction(action);
		stage.run(0.5f);
	};
	run(moveTo(0.33f, {300.1f, 7.7f}));
	EXPECT_EQ(node->position(), Vec2(300.1f, 7.7f));
	run(moveBy(0.33f, {-0.1f, 2.3f}));
	EXPECT_EQ(node->position(), Vec2(300.1f - 0.1f, 7.7f + 2.3f));
	run(jumpTo(0.33f, {10.0f, 20.0f}, 50.0f, 3));
	EXPECT_EQ(node->position(), Vec2(10.0f, 20.0f));
	run(cardinalSplineTo(0.33f, {{0.0f, 0.0f}, {10.0f, 30.0f}, {40.0f, 5.0f}}, 0.0f));
	EXPECT_EQ(node->position(), Vec2(40.0f, 5.0f));
	run(place({1.0f, 2.0f}));
	EXPECT_EQ(node->position(), Vec2(1.0f, 2.0f));
	run(easeElasticInOut(scaleTo(0.33f, -0.7f), 0.3f));
	EXPECT_EQ(Vec2(node->scaleX(), node->scaleY()), Vec2(-0.7f, -0.7f));
	run(rotateTo(0.33f, -3.0f));
	EXPECT_EQ(node->rotation(), -3.0f);
	run(rotateBy(0.33f, 720.0f));
	EXPECT_EQ(node->rotation(), 717.0f);
	run(fadeOut(0.33f));
	EXPECT_EQ(node->opacity(), 0);
	run(fadeIn(0.33f));
	EXPECT_EQ(node->opacity(), 255);
	run(tintBy(0.33f, 123, 0, -5));
	// Sums wrap at 256: red goes from 255 + 123 = 378 to 122.
	EXPECT_EQ(node->colour(), Colour(122, 255, 250));
	run(tintTo(0.33f, {1, 2, 3}));
	EXPECT_EQ(node->colour(), Colour(1, 2, 3));
	run(blink(0.33f, 4));
	EXPECT_TRUE(node->isVisible());
}

TEST_F(ActionTest, GoesThroughTheMiddle) {
	struct Case {
		const char* what;
		Ref<Action> action;
		Vec2 position;
	};
	const Case cases[] = {
		{"a move", moveTo(1.0f, {200.0f, 150.0f}), {150.0f, 100.0f}},
		{"a move by a distance", moveBy(1.0f, {10.0f, 20.0f}), {105.0f, 60.0f}},
		{"the top of a jump", jumpTo(1.0f, {200.0f, 50.0f}, 30.0f, 1), {150.0f, 80.0f}},
		{"the ground between two jumps", jumpTo(1.0f, {200.0f, 50.0f}, 30.0f, 2), {150.0f, 50.0f}},
		{"the middle point of a curve",
	     cardinalSplineTo(1.0f, {{0.0f, 0.0f}, {7.0f, 9.0f}, {20.0f, 0.0f}}, 0.0f),
	     {7.0f, 9.0f}},
		{"the middle of an ease", easeInOut(moveTo(1.0f, {200.0f, 50.0f}), 2.0f), {150.0f, 50.0f}},
	};
	for (const Case& test : cases) {
		node->setPosition(100.0f, 50.0f);
		node->runAction(test.action);
		stage.run(0.5f);
		EXPECT_LT(node->position().distanceTo(test.position), 0.01f) << test.what;
		node->stopAllActions();
	}
}

TEST_F(ActionTest, EasesByTheirCurves) {
	// With a rate of 2, a quarter of the time gives 0.5 × (2 × 0.25)² = 0.125 of the way. A clone
	// that lost its ease would be at 25.
	const Ref<Action> eased = easeInOut(moveTo(1.0f, {100.0f, 0.0f}), 2.0f);
	for (const Ref<Action>& action : {eased, eased->clone()}) {
		node->setPosition(0.0f, 0.0f);
		node->runAction(action);
		stage.run(0.25f);
		EXPECT_NEAR(node->position().x, 12.5f, 0.01f);
		node->stopAllActions();
	}

	node->setPosition(0.0f, 0.0f);
	node->runAction(easeElasticInOut(moveTo(1.0f, {100.0f, 0.0f}), 0.45f));
	float least = 0.0f;
	float most = 0.0f;
	while (node->runningActionCount() > 0) {
		stage.run(kStep);
		least = std::min(least, node->position().x);
		most = std::max(most, node->position().x);
	}
	EXPECT_LT(least, -1.0f);
	EXPECT_GT(most, 101.0f);
	EXPECT_EQ(node->position().x, 100.0f);
}

TEST_F(ActionTest, TurnsTheShorterWay) {
	node->setRotation(350.0f);
	node->runAction(rotateTo(1.0f, 10.0f));
	stage.run(0.5f);
	// Over 360 the node is at 0 degrees by half time, the long way round at 180. The remainder
	// makes 0 and 360 equal.
	EXPECT_NEAR(std::remainder(node->rotation(), 360.0f), 0.0f, 0.01f);
}

TEST_F(ActionTest, FillsAProgressTimer) {
	const Ref<ProgressTimer> timer = ProgressTimer::create(Sprite::create());
	scene->addChild(timer);
	timer->setPercentage(20.0f);
	timer->runAction(progressTo(1.0f, 100.0f));
	stage.run(0.5f);
	EXPECT_NEAR(timer->percentage(), 60.0f, 0.01f);
	stage.run(0.5f);
	EXPECT_EQ(timer->percentage(), 100.0f);
}

TEST_F(ActionTest, RunsACopyOfAnActionThatHasRun) {
	const Ref<Action> step = sequence({moveBy(0.5f, {10.0f, 0.0f}), call(count)});
	const Ref<Node> other = Node::create();
	scene->addChild(other);
	// The first node takes the action itself. As it is in use from then on, the other node gets a
	// copy with its own start and progress.
	EXPECT_EQ(node->runAction(step), step.get());
	EXPECT_NE(other->runAction(step), step.get());
	stage.run(0.5f);
	EXPECT_EQ(node->position().x, 110.0f);
	EXPECT_EQ(other->position().x, 10.0f);
	node->runAction(step);
	stage.run(0.5f);
	EXPECT_EQ(node->position().x, 120.0f);
	EXPECT_EQ(calls, 3);
}

// What a callback may do to the node that runs it. Afterwards nothing more of the old actions may come.
TEST_F(ActionTest, StopsAtOnceWhereACallbackEndsIt) {
	struct Case {
		const char* what;
		std::function<void()> deed;
	};
	Node* target = nullptr;
	const Case cases[] = {
		{"removes its node", [&] { target->removeFromParent(); }},
		{"removes all nodes", [&] { scene->removeAllChildren(); }},
		{"stops all actions", [&] { target->stopAllActions(); }},
		{"removes its node and adds it again",
	     [&] {
			 const Ref<Node> kept(target);
			 target->removeFromParent();
			 scene->addChild(kept);
		 }},
		{"changes the scene",
	     [&] {
			 scene = Scene::create();
			 Director::get().replaceScene(scene, Transition::Fade, 0.0f);
		 }},
	};
	for (const Case& test : cases) {
		for (int form = 0; form < 3; ++form) {
			int deeds = 0;
			int later = 0;
			// The scene takes over the only reference, so a deed may free the node while its
			// callback still runs. Nothing may use the pointer after that.
			target = new Node;
			scene->addChild(Ref<Node>::adopt(target));
			const Ref<Action> deed = call([&] {
				++deeds;
				test.deed();
			});
			const Ref<Action> after = call([&] { ++later; });
			// In the second form about 16 rounds fit into one step, so a repeat that missed the
			// end would do the deed again at once.
			const Ref<Action> forms[] = {
				sequence({deed, after}),
				repeatForever(sequence({delay(0.001f), deed, after})),
				sequence({sequence({deed, after}), after}),
			};
			target->runAction(forms[form]);
			target->runAction(sequence({delay(0.0f), after->clone()}));
			stage.run(0.1f);
			EXPECT_EQ(deeds, 1) << test.what << ", form " << form;
			EXPECT_EQ(later, 0) << test.what << ", form " << form;
		}
	}
}

TEST_F(ActionTest, BeginsWithTheStepAfterItWasRun) {
	// The outer call comes in step 1, so the inner sequence starts with step 2 and its delay fills
	// steps 2 to 31. After 2 + 28 steps the last call is still to come; one more step brings it.
	node->runAction(call([this] { node->runAction(sequence({call(count), delay(0.5f), call(count)})); }));
	stage.run(kStep);
	EXPECT_EQ(calls, 0);
	stage.run(kStep);
	EXPECT_EQ(calls, 1);
	stage.run(0.5f - 2.0f * kStep);
	EXPECT_EQ(calls, 1);
	stage.run(kStep);
	EXPECT_EQ(calls, 2);
}

} // namespace
