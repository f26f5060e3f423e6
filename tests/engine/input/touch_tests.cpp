/*
 * Checks who hears a touch, in which order, and how claiming, swallowing and cancelling change
 * that. The fixture runs a scene and offers helpers that tie listeners to nodes; touches are fed
 * straight to the dispatcher by finger number and place. Most listeners add a short note to one
 * shared string, so that a single comparison covers both the calls and their order. Named events,
 * which go through the same dispatcher, are tested at the end.
 */
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Scene.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

namespace {

class TouchTest : public testing::Test {
protected:
	TouchTest() { Director::get().runScene(scene); }

	/// Writes its name and the phase ("b", "m", "e", "c") for each event that it hears.
	Ref<TouchListener> listener(const std::string& name, bool claims, bool swallows) {
		const auto result = makeRef<TouchListener>();
		// Makes the callback for one phase. It keeps the bare pointer to the phase, which is fine
		// for literals as they last as long as the program. The began callback is written out on
		// its own because it has to return whether the touch is claimed.
		const auto note = [this, name](const char* phase) {
			return [this, name, phase](const Touch&, const TouchEvent&) { events += name + phase + " "; };
		};
		result->swallowsTouches = swallows;
		result->began = [this, name, claims](const Touch&, const TouchEvent&) {
			events += name + "b ";
			return claims;
		};
		result->moved = note("m");
		result->ended = note("e");
		result->cancelled = note("c");
		return result;
	}
	// The parent keeps the node alive, so a test may ignore the returned Ref unless it wants to
	// change the node later.
	Ref<Node> nodeWithListener(const std::string& name, Node* parent, int zOrder, bool claims = false,
	                           bool swallows = false) {
		const Ref<Node> node = Node::create();
		parent->addChild(node, zOrder);
		dispatcher.addListener(listener(name, claims, swallows), node.get());
		return node;
	}

	std::string events; // outlives the stage, whose end may still write to it
	Stage stage;
	EventDispatcher& dispatcher = EventDispatcher::get();
	// Declared after the stage, so it is created once the stage stands and let go before the stage
	// ends.
	Ref<Scene> scene = Scene::create();
};

TEST_F(TouchTest, AsksWhatIsDrawnOnTopFirst) {
	const Ref<Node> low = nodeWithListener("low", scene.get(), 0);
	const Ref<Node> high = nodeWithListener("high", scene.get(), 3);
	nodeWithListener("late", scene.get(), 0);
	nodeWithListener("child", low.get(), 0);
	nodeWithListener("under", high.get(), -1);
	nodeWithListener("over", high.get(), 1);
	// Mirroring and squashing a node must leave the order alone, as they don't change what is
	// drawn on top.
	high->setScale(-1.0f, 0.5f);
	dispatcher.addListener(listener("first", false, false), -5);
	dispatcher.addListener(listener("last", false, false), 5);
	// Listeners with a negative number come before the scene and those with a positive one after
	// it. Within the scene, high (3) comes before low and late (both 0), and late before low
	// because it was added later. A child comes before its parent unless its order is negative:
	// over, high, under.
	dispatcher.touchBegan(0, {});
	EXPECT_EQ(events, "firstb overb highb underb lateb childb lowb lastb ");
}

TEST_F(TouchTest, FollowsClaimedTouchesAndSwallowsThem) {
	nodeWithListener("below", scene.get(), 0, true);
	nodeWithListener("swallows", scene.get(), 1, true, true);
	nodeWithListener("claims", scene.get(), 2, true);
	// Swallowing counts only for a touch that is claimed, so this one lets it pass. "claims" takes
	// it without swallowing, "swallows" stops it, and neither "below" nor the listener for all
	// fingers hears of it.
	nodeWithListener("refuses", scene.get(), 3, false, true);
	const auto all = makeRef<TouchesListener>();
	all->began = [this](const std::vector<Touch>&, const TouchEvent&) { events += "all "; };
	dispatcher.addListener(all, scene.get());

	dispatcher.touchBegan(0, {1.0f, 1.0f});
	dispatcher.touchMoved(0, {2.0f, 1.0f});
	dispatcher.touchEnded(0, {3.0f, 1.0f});
	EXPECT_EQ(events, "refusesb claimsb swallowsb claimsm swallowsm claimse swallowse ");
	events.clear();
	dispatcher.touchMoved(0, {2.0f, 1.0f});
	dispatcher.touchEnded(7, {2.0f, 1.0f});
	EXPECT_EQ(events, "") << "touches that haven't begun";
	dispatcher.touchBegan(0, {});
	// The same finger begins again without having ended: those who claimed the first touch hear a
	// cancel, and then all are asked anew.
	dispatcher.touchBegan(0, {});
	EXPECT_EQ(events, "refusesb claimsb swallowsb claimsc swallowsc refusesb claimsb swallowsb ");
}

TEST_F(TouchTest, SkipsPlacesThatAreNoNumbers) {
	const float nan = std::numeric_limits<float>::quiet_NaN();
	const float infinity = std::numeric_limits<float>::infinity();
	const auto own = listener("", true, true);
	Vec2 end;
	own->ended = [&](const Touch& touch, const TouchEvent&) { end = touch.location; };
	dispatcher.addListener(own, scene.get());
	dispatcher.touchBegan(0, {nan, 1.0f});
	// The begin at nan was dropped, so this move belongs to no touch.
	dispatcher.touchMoved(0, {1.0f, 1.0f});
	EXPECT_EQ(events, "");
	dispatcher.touchBegan(0, {1.0f, 2.0f});
	dispatcher.touchMoved(0, {1.0f, -infinity});
	// The end has to arrive even without a usable place. It carries the last good one, (1, 2),
	// since the move to -infinity was skipped too.
	dispatcher.touchEnded(0, {infinity, nan});
	EXPECT_EQ(events, "b ");
	EXPECT_EQ(end, Vec2(1.0f, 2.0f));
}

TEST_F(TouchTest, TellsListenersOfAllFingersWhatIsNotSwallowed) {
	std::vector<Touch> heard;
	const auto all = makeRef<TouchesListener>();
	const auto note = [&](const std::vector<Touch>& touches, const TouchEvent&) {
		heard.insert(heard.end(), touches.begin(), touches.end());
	};
	all->began = all->moved = all->ended = note;
	dispatcher.addListener(all, scene.get());
	// This one claims the touch but doesn't swallow it, so the listener for all fingers still
	// hears each phase.
	nodeWithListener("a", scene.get(), 0, true);
	dispatcher.touchBegan(3, {1.0f, 2.0f});
	dispatcher.touchMoved(3, {4.0f, 6.0f});
	dispatcher.touchEnded(3, {5.0f, 6.0f});
	ASSERT_EQ(heard.size(), 3u);
	// From (1, 2) to (4, 6) is (3, 4); the start stays at (1, 2) until the end.
	EXPECT_EQ(heard[1].delta(), Vec2(3.0f, 4.0f));
	EXPECT_EQ(heard[2].start, Vec2(1.0f, 2.0f));
	EXPECT_EQ(heard[2].location, Vec2(5.0f, 6.0f));
}

TEST_F(TouchTest, BearsNodesThatGoWhileTheyAreTouched) {
	const Ref<Node> other = nodeWithListener("other", scene.get(), 0, true);
	const auto remover = makeRef<TouchListener>();
	// The test keeps no Ref to this node, only a bare pointer. Removing it from its parent can
	// therefore destroy it while the began callback of its own listener is still running.
	Node* own = new Node;
	scene->addChild(Ref<Node>::adopt(own), 1);
	remover->began = [&, own](const Touch&, const TouchEvent&) {
		events += "began ";
		other->removeFromParent();
		own->removeFromParent();
		return true;
	};
	remover->moved = remover->ended = [&](const Touch&, const TouchEvent&) { events += "wrong "; };
	dispatcher.addListener(remover, own);
	dispatcher.touchBegan(0, {});
	dispatcher.touchMoved(0, {});
	dispatcher.touchEnded(0, {});
	// Although began claimed the touch, its node is gone, so neither moved nor ended follows.
	// "other" was removed before its turn and isn't asked at all.
	EXPECT_EQ(events, "began ");
}

TEST_F(TouchTest, CancelsATouchWhoseBeginChangesTheScene) {
	const auto leaver = listener("leaver", true, true);
	leaver->began = [&](const Touch&, const TouchEvent&) {
		// Touches are switched off before the claim is returned. The claim still counts, so the
		// listener gets a cancel, and the later end reaches nobody.
		dispatcher.setTouchesEnabled(false);
		return true;
	};
	dispatcher.addListener(leaver, scene.get());
	dispatcher.touchBegan(0, {});
	dispatcher.touchEnded(0, {});
	EXPECT_EQ(events, "leaverc ");
}

TEST_F(TouchTest, SendsNamedEvents) {
	int sum = 0;
	const auto hear = [&](const char* name) {
		const auto result = makeRef<NamedListener>();
		result->eventName = name;
		// The data has no type on its way, so sender and listener must agree on it: here, a
		// pointer to an int.
		result->received = [&](const void* data) { sum += *static_cast<const int*>(data); };
		return result;
	};
	const Ref<NamedListener> first = hear("progress");
	dispatcher.addListener(first, 1);
	dispatcher.addListener(hear("progress"), scene.get());
	dispatcher.addListener(hear("other"), 1);
	const int value = 5;
	dispatcher.send("progress", &value);
	// Two listeners for "progress" add 5 each; the one for "other" stays silent.
	EXPECT_EQ(sum, 10);
	// One is removed by itself and the other through its node, so the next send adds nothing.
	dispatcher.removeListener(first.get());
	dispatcher.removeListenersOf(scene.get());
	dispatcher.send("progress", &value);
	EXPECT_EQ(sum, 10);
}

} // namespace
