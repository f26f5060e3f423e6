/*
 * Walks the same round trip twelve times in one game: home, a category, the letter grid, a letter,
 * the next letter if there is one, then back to the grid and home. Stops on the way assert that
 * the expected scene is shown, since the steps after them look for things in it. At the end the
 * number of live nodes is compared with an earlier round, so that nodes that pile up are noticed.
 */
#include "engine/ui/ListView.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "tests/support/Game.h"
#include "tracing/LetterTracingScene.h"
#include "tracing/LettersManagerSingleton.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kPageMove = 0.35f; // seconds

class Road : public testing::TestWithParam<std::tuple<Device, bool>> {};

std::string nameOfCase(const testing::TestParamInfo<Road::ParamType>& info) {
	const auto& [device, leftToRight] = info.param;
	return std::string(device.name) + (leftToRight ? "" : "_rtl");
}

} // namespace

TEST_P(Road, LeadsToTheLettersAndBackAgainAndAgain) {
	const auto& [device, leftToRight] = GetParam();
	Game game(device);
	LocalizationManager::getInstance()->languages.front()->isLeftToRight = leftToRight;
	int nodes = 0;
	for (int round = 0; round < 12; ++round) {
		SCOPED_TRACE(round);
		ASSERT_TRUE(game.shown<GameHomeAutomatedScene>());
		const auto* categories = find<ListView>(
			game.screen(), [](ListView* list) { return list->isVisible() && !list->items().empty(); });
		const std::size_t within =
			std::min<std::size_t>(categories->items().size(), 2); // others may be cut off
		// The rounds take turns between the first two categories, or stay with the only one. The
		// list found above isn't empty, so the divisor is never 0.
		const std::size_t category = static_cast<std::size_t>(round) % within;
		game.open(categories->items()[category].get());

		ASSERT_TRUE(game.shown<GameLevelSelectScene>());
		game.stage.tap(game.button("btn_forward.png"));
		game.stage.run(kPageMove);
		// The first letter of the page, at ten to a page: page 1 gives 10. If the category has
		// just one page, the tap changes nothing and this is 0.
		const int letter = game.shown<SlidingMenuGrid>()->getCurrentPage() * 10;
		game.open(find<MenuItem>(game.shown<SlidingMenuGrid>(),
		                         [=](MenuItem* item) { return item->tag() == letter; }));

		ASSERT_TRUE(game.shown<LetterTracingScene>());
		EXPECT_EQ(GameManager::getInstance()->getUserCurrentLevel(), letter);
		const float music = Audio::get().volume(game.stage.sounds.front().id);
		EXPECT_TRUE(music > 0.0f && music < 0.5f) << "it plays softly while a letter is traced";
		LettersManagerSingleton* letters = LettersManagerSingleton::getInstance();
		// The last letter of a category has no next one, so this part is left out there.
		if (letters->hasNextLetter()) {
			const std::string next = letters->getLetterTracingPageNextLetter();
			game.open(game.button("btn_menu.png"));
			game.open(find<LabelMenuItem>(
				game.screen(), [&](LabelMenuItem* item) { return item->label()->text() == next; }));
			EXPECT_EQ(GameManager::getInstance()->getUserCurrentLevel(), letter + 1);
		}
		game.open(game.button("btn_back_home.png"));
		ASSERT_TRUE(game.shown<GameLevelSelectScene>());
		game.open(game.button("btn_home.png"));

		// Six rounds have passed by now, so what is created once and then kept is already counted.
		// Round 11, the last, is odd like this one and so visits the same category, which makes
		// the two counts comparable.
		if (round == 5)
			nodes = Node::count();
	}
	EXPECT_EQ(Node::count(), nodes) << "nodes are kept in vain";
}

// Three devices in two directions make six cases.
INSTANTIATE_TEST_SUITE_P(Devices, Road,
                         testing::Combine(testing::Values(kPhone, kTablet, kSmallWindow), testing::Bool()),
                         nameOfCase);
