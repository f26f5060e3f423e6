// Which dots a touch reaches, and what a stroke shows on each level.

#include "tests/support/Game.h"
#include "tracing/LettersManagerSingleton.h"
#include "tracing/TracingLetterSpriteHolder.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Far from every dot, so a returned place equal to this one means that the touch reached nothing.
constexpr Vec2 kHand{-500.0f, -500.0f}; // where the guidance hand stands before the touch

// Builds strokes straight from points, without the tracing screen around them. The tests set a
// stroke's progress through its public fields, touch it, and read back its index, its completion
// and which dot sprites are visible.
class StrokeTest : public testing::Test {
protected:
	/// A straight stroke to the right from (0, 0).
	Ref<CurrentTracingLine> stroke(int dots, float spacing) {
		CurrentTracingLine::Points points;
		for (int i = 0; i < dots; ++i)
			points.push_back({static_cast<float>(i) * spacing, 0.0f});
		// Dot i lies at (i * spacing, 0), so 40 dots with a spacing of 10 end at x = 390.
		return LettersManagerSingleton::getInstance()->createLineSegmentForPoints(
			points, points, letter.get(), "pattern_stroke_1.png");
	}
	void show() {
		const Ref<Scene> scene = Scene::create();
		scene->addChild(letter);
		Director::get().runScene(scene);
	}
	/// Shows a letter of three strokes, each of which a numbered button draws.
	Ref<TracingLetterSpriteHolder> letterWithButtons() {
		auto letters = LocalizationManager::getInstance()->getLettersModalForCategory("vowels");
		GameManager::getInstance()->setSelectedLetterModal(letters[0].get());
		auto holder = makeRef<TracingLetterSpriteHolder>();
		holder->createCurrentTracingSpriteForLevel(TracingLevelStepButtons, letters[0]->sprite);
		holder->setPosition(Director::get().visibleRect().centre());
		// Takes the place of the plain sprite, so that show() puts this holder into the scene.
		letter = holder;
		show();
		return holder;
	}
	// Both ends of the range are included, and a dot counts as painted when its sprite is visible.
	bool isPainted(const Ref<CurrentTracingLine>& line, int from, int to) const {
		for (int i = from; i <= to; ++i)
			if (!line->traceDots[static_cast<std::size_t>(i)]->dotSprite->isVisible())
				return false;
		return true;
	}

	Game game;
	// Declared after the game, so it is created once the game stands and released before the game
	// goes.
	Ref<Sprite> letter = Sprite::create();
};

} // namespace

// A touch can reach the current dot and the nine after it, at a distance of up to 45, and of two
// equally near dots the later wins. At index 5 the touch at x = 1400 reaches dot 14, while dot 15
// is out of reach. Once ten or fewer steps remain to the last dot the stroke completes: of 40
// dots, dot 29 leaves 39 - 29 = 10, so the index jumps to 38 and the hand to the last dot at 3900.
// Dot 28 leaves 11 and does not complete.
TEST_F(StrokeTest, ATouchReachesTheNearestOfTheNextTenDots) {
	const struct {
		const char* what;
		int dots;
		float spacing;
		int reached; // before the touch
		Vec2 touch;
		int reaches;
		Vec2 hand;
		bool completes;
	} cases[] = {
		{"just near enough", 40, 100.0f, 0, {0.0f, 45.0f}, 0, {0.0f, 0.0f}, false},
		{"just too far", 40, 100.0f, 0, {0.0f, 45.01f}, 0, kHand, false},
		{"the later of two", 40, 10.0f, 0, {15.0f, 0.0f}, 2, {20.0f, 0.0f}, false},
		{"nine ahead", 40, 100.0f, 5, {1400.0f, 0.0f}, 14, {1400.0f, 0.0f}, false},
		{"ten ahead", 40, 100.0f, 5, {1500.0f, 0.0f}, 5, kHand, false},
		{"behind", 40, 100.0f, 5, {400.0f, 0.0f}, 5, kHand, false},
		{"ten from the last", 40, 100.0f, 28, {2900.0f, 0.0f}, 38, {3900.0f, 0.0f}, true},
		{"eleven from the last", 40, 100.0f, 27, {2800.0f, 0.0f}, 28, {2800.0f, 0.0f}, false},
		{"a short stroke, touched anywhere", 11, 100.0f, 0, {0.0f, 9000.0f}, 9, {1000.0f, 0.0f}, true},
		{"a longer one, touched elsewhere", 12, 100.0f, 0, {0.0f, 9000.0f}, 0, kHand, false},
		{"two dots", 2, 100.0f, 0, {0.0f, 9000.0f}, 0, {100.0f, 0.0f}, true},
	};
	for (const auto& touched : cases) {
		SCOPED_TRACE(touched.what);
		const Ref<CurrentTracingLine> line = stroke(touched.dots, touched.spacing);
		// Sets the progress without painting anything, so the dots up to here are still hidden
		// when the touch comes.
		line->currentDotIndex = touched.reached;
		EXPECT_EQ(line->getNearestPointFromCurrentTouch(touched.touch, kHand), touched.hand);
		EXPECT_EQ(line->currentDotIndex, touched.reaches);
		EXPECT_EQ(line->lineCompleted, touched.completes);
		// A touch that reaches a dot paints everything from the start up to the new index, skipped
		// dots included. One that misses paints nothing, which leaves dot 0 hidden and makes this
		// false.
		EXPECT_EQ(isPainted(line, 0, touched.reaches), touched.hand != kHand);
		EXPECT_FALSE(line->traceDots.back()->dotSprite->isVisible()) << "the end marker's own affair";
	}
}

TEST_F(StrokeTest, ADotIsTappedNearTheHand) {
	for (const auto& [distance, completes] : {std::pair(50.0f, true), std::pair(50.01f, false)}) {
		const Ref<CurrentTracingLine> dot = stroke(1, 0.0f);
		// Hand and dot both stand at the origin, so the returned place is the same in both cases
		// and only lineCompleted tells them apart. The limit of 50 is itself near enough.
		EXPECT_EQ(dot->getNearestPointFromCurrentTouch({distance, 0.0f}, {}), Vec2());
		EXPECT_EQ(dot->lineCompleted, completes);
		EXPECT_FALSE(isPainted(dot, 0, 0));
	}
}

TEST_F(StrokeTest, PaintedDotsShrinkToBeadsAndInFiguresToALine) {
	for (const auto& [language, size] : {std::pair("my", 0.5f), std::pair("drawing", 0.1f)}) {
		// The language decides the final size, so it is set before the stroke is made and touched.
		GameManager::getInstance()->saveCurrentlyLearningLangaugeCode(language);
		const Ref<CurrentTracingLine> line = stroke(40, 10.0f);
		show();
		line->getNearestPointFromCurrentTouch({50.0f, 0.0f}, kHand);
		// The touch at x = 50 reaches dot 5, so dot 3 is painted in passing. It appears at 1.5
		// times its size and shrinks from there.
		const Sprite* dot = line->traceDots[3]->dotSprite;
		EXPECT_EQ(dot->scaleX(), 1.5f);
		game.stage.run(2.6f);
		EXPECT_FLOAT_EQ(dot->scaleX(), size);
	}
}

TEST_F(StrokeTest, ShowsTheWayAsTheLevelHasIt) {
	const struct {
		TracingLetterLevel level;
		bool marksTheEnd, showsArrows, showsHint;
	} cases[] = {
		{TracingLevelPreview, false, false, false},
		{TracingLevelStepButtons, true, false, false},
		{TracingLevelGuided, true, true, true},
		{TracingLevelBlind, true, false, false},
	};
	for (const auto& [level, marksTheEnd, showsArrows, showsHint] : cases) {
		SCOPED_TRACE(level);
		// Each level gets a letter of its own, or the search for arrows below could find those of
		// the level before.
		letter = Sprite::create();
		const Ref<CurrentTracingLine> line = stroke(40, 10.0f);
		line->setThisLineSequenceIndex(1);
		show();
		// Clears earlier sounds, so that the count covers the preparation alone.
		game.stage.sounds.clear();
		line->prepareForTracingAndSetupAnimations(letter.get(), level);
		EXPECT_EQ(game.stage.countOfSound("tracing_section_reached.mp3"), 1);

		// Half the stroke is done: dot 20 lies at x = 200, and the hint has to start there and not
		// at 0.
		line->currentDotIndex = 20;
		line->animateAutoShowPath();
		// The second call is deliberate. It must not stack another action on the hint, hence the
		// count of 1 below.
		line->animateAutoShowPath();
		const Sprite* hint = line->getAutoTracingIndicator();
		EXPECT_EQ(hint->isVisible(), showsHint);
		EXPECT_EQ(hint->runningActionCount(), showsHint ? 1 : 0);
		EXPECT_EQ(hint->position().x, showsHint ? 200.0f : 0.0f) << "it shows what is left of the stroke";
		const auto arrow = SpriteFrameCache::get().frame("path_dot_grident.png");
		const Sprite* shownArrow = find<Sprite>(
			letter.get(), [&](Sprite* sprite) { return sprite->frame() == arrow && sprite->isVisible(); });
		ASSERT_EQ(shownArrow != nullptr, showsArrows);
		// Compares two places a quarter of a second apart. The stroke runs to the right, so a
		// growing x means movement towards its end.
		const auto runsOn = [this](const Sprite* sprite) {
			game.stage.run(0.25f);
			const float before = sprite->position().x;
			game.stage.run(0.25f);
			return sprite->position().x > before;
		};
		// The short circuit matters: on levels without arrows shownArrow is null and must not be
		// read.
		EXPECT_TRUE(!showsArrows || runsOn(shownArrow)) << "arrows lead to the stroke's end";
		EXPECT_TRUE(!showsHint || runsOn(hint)) << "so does the hint";
		EXPECT_EQ(line->traceDots.back()->dotSprite->isVisible(), marksTheEnd);

		// Once the stroke is done, asking for the hint again must leave it hidden, on the guided
		// level too.
		line->currentTraceSucess();
		line->animateAutoShowPath();
		EXPECT_FALSE(hint->isVisible());
	}
}

TEST_F(StrokeTest, ItsEndCallsTheFingerUntilItIsThere) {
	const Ref<CurrentTracingLine> line = stroke(40, 10.0f);
	show();
	line->prepareForTracingAndSetupAnimations(letter.get(), TracingLevelGuided);
	// The particle system hangs somewhere below the last dot's sprite.
	const auto* rings = find<ParticleSystem>(line->traceDots.back()->dotSprite);
	ASSERT_TRUE(rings);
	game.stage.run(2.5f);
	EXPECT_GT(rings->particleCount(), 0);
	line->currentTraceSucess();
	// Leaves time for the rings already in the air to die out after success.
	game.stage.run(2.5f);
	EXPECT_EQ(rings->particleCount(), 0);
}

TEST_F(StrokeTest, NumberedButtonsDrawTheLetter) {
	struct Listener : LetterTracingLevelCompletionDelegate {
		void tracingCompletedForLevel(int level) override { levels.push_back(level); }
		std::vector<int> levels;
	} listener;
	const Ref<TracingLetterSpriteHolder> holder = letterWithButtons();
	holder->setLetterTracingLevelCompletionDelegate(&listener);
	for (int number = 0; number < 3; ++number) {
		// Checked before each button, so the level may be reported only after the third stroke.
		EXPECT_TRUE(listener.levels.empty());
		// Labels count from zero, and the label for the next stroke must be there once the one
		// before has been drawn.
		const Label* label = labelWith(holder.get(), std::to_string(number));
		ASSERT_TRUE(label);
		game.stage.tap(label);
		game.stage.tap(label); // an eager finger skips nothing
		game.stage.run(3.5f);
	}
	EXPECT_EQ(listener.levels, std::vector<int>{TracingLevelStepButtons});
}

TEST_F(StrokeTest, NumberedButtonsOfFormerStrokesDoNothing) {
	const Ref<TracingLetterSpriteHolder> holder = letterWithButtons();
	MenuItem* former = find<MenuItem>(holder.get());
	ASSERT_TRUE(former);
	// Building the points anew makes the button found above a leftover. If pressing it still drew
	// a stroke, the button "1" would appear within the 3.5 seconds, as it does in the test before.
	holder->constructCurrentLetterPoints();
	former->activate();
	game.stage.run(3.5f);
	EXPECT_FALSE(labelWith(holder.get(), "1"));
}
