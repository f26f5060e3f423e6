// Someone is at home in the background's hut, and every screen shows it.

#include "engine/render/ParticleSystem.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "tests/support/Game.h"
#include "tracing/LetterTracingScene.h"
#include "widgets/PopupLayer.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Runs its tests once for each device listed at the end; the game is built for that device before
// the test starts.
class Background : public testing::TestWithParam<Device> {
protected:
	Background() : game(GetParam()) {}

	/// Only the hut's windows are warm; everything else in the background is blue.
	void expectLitWindows(const Ref<Scene>& screen) {
		Director::get().runScene(screen);
		game.stage.run(0.5f);
		// Particles move, and one that happened to cross a window would look like something
		// covering it.
		for (const Ref<Node>& child : screen->children())
			if (dynamic_cast<ParticleSystem*>(child.get()))
				child->setVisible(false);
		// Draws the same moment twice, first with the other nodes and then with the first child
		// alone, which has to be the background. No time passes in between, so a difference comes
		// from what stands in front.
		const std::vector<std::uint8_t> whole = game.stage.draw();
		const Ref<Node> background = screen->children().front();
		for (const Ref<Node>& child : screen->children())
			child->setVisible(child == background);
		const std::vector<std::uint8_t> empty = game.stage.draw();

		int warm = 0;
		int covered = 0;
		// Four bytes make a pixel, red at i and blue at i + 2. Red 200 with blue 90 is warm; if
		// red differs by more than 30 in the full picture, something covers the window.
		for (std::size_t i = 0; i < empty.size(); i += 4)
			if (empty[i] > empty[i + 2] + 30) {
				++warm;
				covered += std::abs(whole[i] - empty[i]) > 30;
			}
		EXPECT_GT(warm, 20) << "the frame cuts them off";
		EXPECT_EQ(covered, 0);
	}

	Game game;
};

} // namespace

TEST_P(Background, ShowsTheHutOnEveryScreen) {
	for (const bool leftToRight : {true, false}) {
		SCOPED_TRACE(leftToRight);
		// Changed before the screens are created, so each is built with the new direction.
		LocalizationManager::getInstance()->languages.front()->isLeftToRight = leftToRight;
		expectLitWindows(GameHomeAutomatedScene::createScene());
		expectLitWindows(GameLevelSelectScene::createScene());
		expectLitWindows(LetterTracingScene::createScene());
	}
}

TEST_P(Background, LiesBehindItsCopyInAPopup) {
	game.shown<GameHomeAutomatedScene>()->showExitAppPopup();
	game.stage.run(0.5f);
	const auto* popup = game.shown<PopupLayer>();
	const auto* sky = find<Sprite>(game.screen());
	const auto* copy = find<Sprite>(game.screen(), [&](Sprite* sprite) {
		return sprite->texture() == sky->texture() && sprite->parent() == popup;
	});
	// Two points far apart agree only when the copy has the same scale as well as the same place.
	for (const Vec2 point : {Vec2(), Vec2(800.0f, 600.0f)})
		EXPECT_LT(copy->toWorldSpace(point).distanceTo(sky->toWorldSpace(point)), 0.1f);
}

INSTANTIATE_TEST_SUITE_P(Frames, Background,
                         testing::Values(Device{"phone", {800.0f, 450.0f}, PlatformKind::Android},
                                         Device{"long_phone", {1000.0f, 450.0f}, PlatformKind::Android},
                                         Device{"high_phone", {600.0f, 450.0f}, PlatformKind::Android},
                                         Device{"tablet", {800.0f, 600.0f}, PlatformKind::IPad},
                                         Device{"desktop", {1600.0f, 900.0f}, PlatformKind::Desktop},
                                         kSmallWindow, kFoldable),
                         [](const auto& device) { return std::string(device.param.name); });
