/*
 * Checks how the director changes scenes, counts time and fits the design area into a frame.
 * Several tests run scenes that write into one shared string, so a single comparison shows what
 * happened and in which order. For a scene "a", "a" is a tick of 0.1 s, "a[" the start of a touch,
 * "]" its end, "x" its cancelling and "~a" the scene's destruction.
 */
#include "engine/files/Files.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Layer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

/// Writes down what happens to it.
class NotedScene : public Scene {
public:
	NotedScene(std::string name, std::string& events) : name_(std::move(name)), events_(events) {
		scheduleEvery("tick", 0.1f, [this](float) { events_ += name_; });
		const auto listener = makeRef<TouchListener>();
		listener->began = [this](const Touch&, const TouchEvent&) {
			events_ += name_ + "[";
			return true;
		};
		listener->ended = [this](const Touch&, const TouchEvent&) { events_ += "]"; };
		listener->cancelled = [this](const Touch&, const TouchEvent&) { events_ += "x"; };
		EventDispatcher::get().addListener(listener, this);
	}
	~NotedScene() override { events_ += "~" + name_; }

private:
	std::string name_;
	std::string& events_;
};

class DirectorTest : public testing::Test {
protected:
	Ref<Scene> scene(const char* name) { return makeRef<NotedScene>(name, events); }

	// Scenes hold a reference to this string and write to it even as they are destroyed, so it
	// stands before the stage and outlives it.
	std::string events;
	Stage stage;
	Director& director = Director::get();
};

TEST_F(DirectorTest, ChangesScenes) {
	for (const Transition transition : {Transition::Fade, Transition::PageTurnForward,
	                                    Transition::PageTurnBackward, Transition::SplitRows}) {
		events.clear();
		director.runScene(scene("a"));
		stage.run(0.1f);
		EventDispatcher::get().touchBegan(0, {10.0f, 10.0f});
		EXPECT_TRUE(director.replaceScene(scene("b"), transition, 0.25f));
		EXPECT_FALSE(director.replaceScene(scene("c"), transition, 0.25f)) << "during a transition";
		EventDispatcher::get().touchEnded(0, {10.0f, 10.0f});
		stage.tap({10.0f, 10.0f});
		stage.run(0.2f);
		EXPECT_TRUE(director.isInTransition());
		// The touch on a is cancelled as the change starts, c is refused and freed, and the tap
		// reaches neither scene. Only b ticks, at 0.1 and 0.2 s. The search skips earlier notes,
		// such as a's first tick.
		EXPECT_EQ(events.substr(events.find("a[")), "a[x~cbb");
		stage.run(0.05f);
		EXPECT_FALSE(director.isInTransition());
		stage.tap({10.0f, 10.0f});
		// Now a is freed and b takes touches. The b between the brackets is a tick that falls
		// while the finger is down.
		EXPECT_EQ(events.substr(events.find("a[")), "a[x~cbb~ab[b]");
	}
	EXPECT_FALSE(director.replaceScene(nullptr, Transition::Fade, 0.25f));
	EXPECT_FALSE(director.replaceScene(director.runningScene(), Transition::Fade, 0.25f));
}

TEST_F(DirectorTest, FreesASceneOnlyAfterItsOwnCallback) {
	for (const bool withTransition : {true, false}) {
		events.clear();
		const Ref<Scene> leaving = scene("a");
		// A plain pointer, as a Ref held by the callback would keep the scene alive through its
		// own action, and "~a" would never come.
		Scene* raw = leaving.get();
		leaving->runAction(call([=, this] {
			if (withTransition)
				director.replaceScene(Scene::create(), Transition::Fade, 0.0f);
			else
				director.runScene(Scene::create());
			// Reads the scene after it was replaced, so the director must keep it until this
			// callback has returned.
			events += raw->hasLeft() ? "left" : "";
		}));
		director.runScene(leaving);
		const_cast<Ref<Scene>&>(leaving) = nullptr;
		stage.run(0.5f);
		EXPECT_EQ(events, "left~a");
		EXPECT_FALSE(director.isInTransition());
	}
}

/// Half a second of silence.
std::string wavFile() {
	constexpr std::uint32_t kRate = 8000;
	constexpr std::uint32_t kLength = kRate / 2;
	std::string file;
	// Lowest byte first, as the format wants it: 8000 in 4 bytes becomes 40 1F 00 00.
	const auto add = [&file](std::uint32_t number, int bytes) {
		for (int i = 0; i < bytes; ++i)
			file += static_cast<char>(number >> (8 * i) & 255);
	};
	file += "RIFF";
	// Counts what follows this number: 4 bytes for "WAVE", 24 for the format block, 8 for the head
	// of the data, then the samples.
	add(36 + kLength, 4);
	file += "WAVEfmt ";
	add(16, 4);
	add(1, 2); // plain samples
	add(1, 2); // channel
	add(kRate, 4);
	add(kRate, 4);
	add(1, 2);
	add(8, 2); // bits
	file += "data";
	add(kLength, 4);
	// Samples of 8 bits have no sign, so silence is 128 and not 0.
	return file.append(kLength, '\x80');
}

TEST_F(DirectorTest, StopsTheSoundsOfALeavingScene) {
	Files::get().write(stage.writableFolder() + "tone.wav", wavFile());
	Files::get().addSearchFolder(stage.writableFolder());
	const int music = Audio::get().play("tone.wav", true);
	const int praise = Audio::get().play("tone.wav", true);
	const Ref<Scene> leaving = Scene::create();
	leaving->ownSound(praise);
	director.runScene(leaving);
	EXPECT_TRUE(Audio::get().isPlaying(praise));
	director.replaceScene(Scene::create(), Transition::Fade, 1.0f);
	// No step has passed, so an owned sound stops as the change begins and not when its 1 s is
	// over.
	EXPECT_FALSE(Audio::get().isPlaying(praise));
	EXPECT_TRUE(Audio::get().isPlaying(music));
}

TEST_F(DirectorTest, CountsAStallAsATenthOfASecond) {
	director.runScene(scene("a"));
	director.step(60.0f);
	// Just one tick: uncut, 60 s would cover 600 intervals of 0.1 s.
	EXPECT_EQ(events, "a");
	director.step(60.0f);
	EXPECT_EQ(events, "aa");
}

TEST_F(DirectorTest, RestsWhilePaused) {
	director.runScene(scene("a"));
	EventDispatcher::get().touchBegan(0, {10.0f, 10.0f});
	director.pause();
	stage.run(1.0f);
	EXPECT_EQ(events, "a[x");
	director.resume();
	stage.run(0.1f);
	EXPECT_EQ(events, "a[xa");
}

TEST_F(DirectorTest, CropsTheDesignAreaToTheFrame) {
	struct Case {
		Size frame;
		Rect visible;
	};
	// The larger of the two scales counts, so the area fills the frame and loses equal strips on
	// two sides. A frame of 2000 × 900 takes max(2.5, 2) = 2.5 and shows 900 / 2.5 = 360 of 450
	// units, with 45 cut off below and above.
	const Case cases[] = {
		{{1600.0f, 900.0f}, {0.0f, 0.0f, 800.0f, 450.0f}},
		{{2000.0f, 900.0f}, {0.0f, 45.0f, 800.0f, 360.0f}},
		{{1200.0f, 900.0f}, {100.0f, 0.0f, 600.0f, 450.0f}},
	};
	director.setDesignResolution({800.0f, 450.0f});
	for (const Case& test : cases) {
		director.setFrameSize(test.frame);
		EXPECT_EQ(director.visibleRect(), test.visible);
		// Frame points count downwards from the upper left, world points upwards.
		EXPECT_EQ(director.frameToWorld({0.0f, 0.0f}), Vec2(test.visible.minX(), test.visible.maxY()));
		const Vec2 point(123.0f, 321.0f);
		EXPECT_LT(director.worldToFrame(director.frameToWorld(point)).distanceTo(point), 0.01f);
		director.setPictureSize({1366.0f, 768.0f});
		EXPECT_EQ(director.visibleRect(), test.visible) << "a small picture shows as much as a large one";
	}
}

TEST_F(DirectorTest, DrawsEachTransition) {
	const auto filled = [](Colour colour) {
		const Ref<Scene> scene = Scene::create();
		scene->addChild(ColourLayer::create(colour));
		return scene;
	};
	const std::pair<const char*, Transition> transitions[] = {{"fade", Transition::Fade},
	                                                          {"page_forward", Transition::PageTurnForward},
	                                                          {"page_backward", Transition::PageTurnBackward},
	                                                          {"rows", Transition::SplitRows}};
	for (const auto& [name, transition] : transitions) {
		director.runScene(filled({255, 0, 0}));
		director.replaceScene(filled({0, 0, 255}), transition, 1.0f);
		stage.run(0.4f);
		EXPECT_GE(stage.screenshot(std::string("transition_") + name),
		          transition == Transition::Fade ? 1 : 2);
	}
}

} // namespace
