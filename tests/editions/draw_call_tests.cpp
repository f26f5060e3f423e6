// What a picture costs a phone's graphics is first of all its draw calls.

#include "engine/render/Renderer.h"
#include "engine/ui/ListView.h"
#include "menus/GameLevelSelectScene.h"
#include "tests/support/Pupil.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr int kMostDrawCalls = 25;
// A small frame is painted in no time, and has as many draw calls as a large one.
constexpr Device kTinyPhone{"tiny phone", {160.0f, 90.0f}, PlatformKind::Android};

} // namespace

TEST(Edition, DrawsEachPictureOfTheRoadInFewCalls) {
	Pupil pupil(kTinyPhone);
	if (!GameManager::getInstance()->isBlindModeEnabled())
		GameManager::getInstance()->toggleBlindMode();
	Renderer renderer;
	int most = 0;
	pupil.stage.afterStep = [&] {
		Director::get().draw(renderer);
		most = std::max(most, renderer.drawCallsOfLastFrame());
	};
	const auto expectFew = [&](const char* part) {
		EXPECT_GT(most, 0) << part;
		EXPECT_LE(most, kMostDrawCalls) << part;
		most = 0;
	};

	pupil.stage.run(3.0f);
	expectFew("home");
	const auto* categories = find<ListView>(
		pupil.screen(), [](ListView* list) { return list->isVisible() && !list->items().empty(); });
	pupil.open(categories->items().front().get());
	auto* grid = pupil.shown<SlidingMenuGrid>();
	ASSERT_TRUE(grid);
	for (const int page : {2, 1}) {
		grid->gotoPage(page);
		pupil.stage.run(0.5f);
	}
	expectFew("letter grid");
	pupil.open(find<MenuItem>(grid, [](MenuItem* item) { return item->tag() == 0; }));
	ASSERT_TRUE(pupil.shown<LetterTracingScene>());
	expectFew("fly-in");
	ASSERT_TRUE(pupil.waitForGuidedTracing());
	expectFew("preview");
	pupil.traceLetter();
	expectFew("guided tracing");
	pupil.stage.run(2.1f);
	pupil.traceLetter();
	expectFew("blind tracing");
	ASSERT_TRUE(pupil.waitForSound("fireworks.mp3"));
	pupil.stage.run(5.0f);
	expectFew("show");
}
