/*
 * Checks the tree of nodes, the way from a node's own points to the world and back, and the
 * callbacks a node schedules. The schedule tests let callbacks add letters to one string, whose
 * order is the order of the calls. Much of this is about changes made in the middle of a step or
 * of entering a scene, when the lists being walked through change under the walker.
 */
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Layer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kStep = 1.0f / 60.0f;

std::string orderOf(const Node& parent) {
	std::string order;
	for (const Ref<Node>& child : parent.children())
		order += child->name();
	return order;
}

Ref<Node> named(const char* name) {
	Ref<Node> node = Node::create();
	node->setName(name);
	return node;
}

TEST(NodeTree, KeepsChildrenInDrawingOrder) {
	const Ref<Node> parent = Node::create();
	const std::pair<const char*, int> arrivals[] = {{"a", 0},  {"b", 5}, {"c", 0},
	                                                {"d", -1}, {"e", 5}, {"f", -1}};
	for (const auto& [name, zOrder] : arrivals)
		parent->addChild(named(name), zOrder);
	// Sorted by z-order, and by arrival where that is equal: d and f at -1, a and c at 0, b and e
	// at 5.
	EXPECT_EQ(orderOf(*parent), "dfacbe");
}

TEST(NodeTree, HoldsNoNodeTwiceAndNoCircle) {
	const Ref<Node> first = Node::create();
	const Ref<Node> second = Node::create();
	const Ref<Node> child = Node::create();
	first->addChild(child);
	second->addChild(child);
	EXPECT_TRUE(first->children().empty());
	EXPECT_EQ(child->parent(), second.get());
	// Each of these three calls is ignored: a parent can't go below its own child, a node can't
	// hold itself, and null adds nothing.
	child->addChild(second);
	child->addChild(child);
	child->addChild(nullptr);
	EXPECT_TRUE(child->children().empty());
}

TEST(NodePlace, PutsPointsWhereTheyAreSeen) {
	struct Case {
		const char* what;
		Vec2 anchor;
		bool anchorCounts;
		Vec2 scale;
		float rotation;
		Vec2 corner; // where the node's lower-left corner goes
		Vec2 opposite;
	};
	// Parent and node together put the position at (100, 100). A quarter turn clockwise takes the
	// far corner (40, 20) to (20, -40), so it is seen at (120, 60). Where the anchor doesn't
	// count, the lower-left corner sits at the position, yet turns still go about the anchor.
	const Case cases[] = {
		{"plain", {0, 0}, true, {1, 1}, 0, {100, 100}, {140, 120}},
		{"by its centre", {0.5f, 0.5f}, true, {1, 1}, 0, {80, 90}, {120, 110}},
		{"larger about its centre", {0.5f, 0.5f}, true, {2, 2}, 0, {60, 80}, {140, 120}},
		{"mirrored", {0.5f, 0.5f}, true, {-1, 1}, 0, {120, 90}, {80, 110}},
		{"a quarter clockwise", {0, 0}, true, {1, 1}, 90, {100, 100}, {120, 60}},
		{"a layer", {0.5f, 0.5f}, false, {1, 1}, 0, {100, 100}, {140, 120}},
		{"a layer turned about its centre", {0.5f, 0.5f}, false, {1, 1}, 180, {140, 120}, {100, 100}},
	};
	for (const Case& test : cases) {
		const Ref<Node> parent = Node::create();
		const Ref<Node> node = Node::create();
		parent->addChild(node);
		parent->setPosition(0.0f, 1.0f);
		node->setContentSize({40.0f, 20.0f});
		node->setPosition(100.0f, 99.0f);
		node->setAnchor(test.anchor);
		node->setAnchorCounts(test.anchorCounts);
		node->setScale(test.scale.x, test.scale.y);
		node->setRotation(test.rotation);
		EXPECT_LT(node->toWorldSpace({}).distanceTo(test.corner), 0.001f) << test.what;
		EXPECT_LT(node->toWorldSpace({40.0f, 20.0f}).distanceTo(test.opposite), 0.001f) << test.what;
		EXPECT_LT(node->toNodeSpace(test.opposite).distanceTo({40.0f, 20.0f}), 0.001f) << test.what;
		EXPECT_TRUE(node->containsWorldPoint((test.corner + test.opposite) / 2.0f)) << test.what;
		// The far corner mirrored through the near one lies outside: (60, 80) in the plain case.
		EXPECT_FALSE(node->containsWorldPoint(test.corner * 2.0f - test.opposite)) << test.what;
		const Rect box = node->boundingBox();
		EXPECT_NEAR(box.minX(), std::min(test.corner.x, test.opposite.x), 0.001f) << test.what;
		// The box is in the parent's coordinates, and the parent stands 1 above the world's
		// origin.
		EXPECT_NEAR(box.maxY(), std::max(test.corner.y, test.opposite.y) - 1.0f, 0.001f) << test.what;
	}
}

class ScheduleTest : public testing::Test {
protected:
	ScheduleTest() {
		Director::get().runScene(scene);
		scene->addChild(node);
	}
	std::function<void()> note(const char* what) {
		// Keeps only the pointer, so the text must outlive the callback, as a literal does.
		return [this, what] { events += what; };
	}

	std::string events; // outlives the stage, whose end may still write to it
	Stage stage;
	Ref<Scene> scene = Scene::create();
	Ref<Node> node = Node::create();
};

TEST_F(ScheduleTest, CallsWhenTheTimeHasCome) {
	node->scheduleOnce("once", 0.5f, note("o"));
	node->scheduleEvery("often", 0.2f, [this](float) { events += "e"; });
	stage.run(0.5f - kStep);
	// After 29 steps, about 0.483 s, the repeated call has come at 0.2 and 0.4 s, and the single
	// one is a step away.
	EXPECT_EQ(events, "ee");
	stage.run(kStep);
	EXPECT_EQ(events, "eeo");
	node->unschedule("often");
	stage.run(1.0f);
	EXPECT_EQ(events, "eeo");
}

TEST_F(ScheduleTest, ReplacesByKeyAndKeepsTheNameless) {
	node->scheduleOnce("key", 0.1f, note("a"));
	node->scheduleOnce("key", 0.2f, note("b"));
	node->scheduleOnce("", 0.3f, note("c"));
	node->scheduleOnce("", 0.3f, note("d"));
	stage.run(1.0f);
	EXPECT_EQ(events, "bcd");
}

TEST_F(ScheduleTest, CallsInTheOrderOfTimeWithinOneStep) {
	node->scheduleOnce("", 0.08f, note("b"));
	node->scheduleOnce("", 0.04f, note("a"));
	// One step covers both times, so they have to be sorted by when they are due and not by when
	// they were scheduled.
	Director::get().step(0.1f);
	EXPECT_EQ(events, "ab");
}

TEST_F(ScheduleTest, CallsEachStepWithItsSeconds) {
	float sum = 0.0f;
	int calls = 0;
	node->scheduleEvery("each", 0.0f, [&](float seconds) {
		sum += seconds;
		++calls;
	});
	stage.run(1.0f);
	EXPECT_EQ(calls, 60);
	EXPECT_NEAR(sum, 1.0f, 0.001f);
}

TEST_F(ScheduleTest, LetsACallbackEndEverything) {
	const auto removeNode = [this](float) {
		events += "r";
		node->removeFromParent();
		// Drops the last reference while the node is still going through its callbacks. The second
		// callback is due in the same step, as is the action, and neither may come any more.
		node = nullptr;
	};
	node->scheduleEvery("a", 0.01f, removeNode);
	node->scheduleEvery("b", 0.01f, removeNode);
	node->runAction(call(note("x")));
	stage.run(0.1f);
	EXPECT_EQ(events, "r");
}

TEST_F(ScheduleTest, LetsACallbackReplaceItself) {
	node->scheduleEvery("key", 0.1f, [this](float) {
		events += "a";
		node->scheduleOnce("key", 0.1f, note("b"));
	});
	stage.run(1.0f);
	EXPECT_EQ(events, "ab");
}

TEST_F(ScheduleTest, WaitsUntilTheNodeRuns) {
	const Ref<Node> waiting = Node::create();
	waiting->scheduleOnce("", 0.1f, note("s"));
	waiting->runAction(sequence({delay(0.1f), call(note("a"))}));
	stage.run(1.0f);
	EXPECT_EQ(events, "");
	node->addChild(waiting);
	// The second spent outside the scene doesn't count: the full 0.1 s starts here.
	stage.run(0.1f - kStep);
	EXPECT_EQ(events, "");
	stage.run(kStep);
	EXPECT_EQ(events, "sa");
}

TEST_F(ScheduleTest, EndsForGoodWithRemoval) {
	const Ref<Node> child = Node::create();
	node->addChild(child);
	child->scheduleOnce("", 0.1f, note("s"));
	child->runAction(sequence({delay(0.1f), call(note("a"))}));
	const Ref<Node> parent = node;
	parent->removeFromParent();
	scene->addChild(parent);
	// Removing the parent has ended the child's callback and action as well, and coming back
	// doesn't revive them.
	stage.run(1.0f);
	EXPECT_EQ(events, "");
	EXPECT_TRUE(child->isRunning());
}

TEST_F(ScheduleTest, SurvivesChildrenThatChangeTheTreeAsTheyEnter) {
	class Restless : public Node {
	public:
		void onEnter() override {
			Node::onEnter();
			++entered;
			if (Node* next = parent()->childNamed("next"))
				next->removeFromParent();
			// Lands in front of the node that is just entering and shifts the list. A walk by
			// index would then meet this node again and enter it twice. One child has gone and one
			// has come, so there are still three, and the new one must run too.
			parent()->addChild(Node::create(), -1);
		}
		int entered = 0;
	};
	const Ref<Node> group = Node::create();
	const Ref<Restless> restless = makeRef<Restless>();
	group->addChild(restless);
	group->addChild(named("next"));
	group->addChild(named("last"));
	scene->addChild(group);
	EXPECT_EQ(restless->entered, 1);
	EXPECT_EQ(group->children().size(), 3u);
	for (const Ref<Node>& child : group->children())
		EXPECT_TRUE(child->isRunning());
}

} // namespace
