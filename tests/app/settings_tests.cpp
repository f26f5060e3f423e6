/*
 * Tests the game manager's helpers and stored settings, with a new stage for each test so that no
 * level or switch carries over. Some values are also read straight from the settings by key, which
 * pins the names that existing saves use. A reload from disk separates what was saved from what
 * was only in memory.
 */
#include "app/GameManager.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <set>

using namespace engine;

// The extension begins at the last dot. A name without a dot gives empty text, not the name
// itself.
TEST(GameManager, TakesFileNamesApart) {
	Stage stage;
	GameManager* game = GameManager::getInstance();
	EXPECT_EQ(game->getFileNameForPath("dravel_resources/background.png"), "background.png");
	EXPECT_EQ(game->getFileNameForPath("background.png"), "background.png");
	EXPECT_EQ(game->getFileNameForPath("folder/"), "");
	EXPECT_EQ(game->getFileNameWithoutExtension("a.b.png"), "a.b");
	EXPECT_EQ(game->getFileNameWithoutExtension("plain"), "");
}

TEST(GameManager, RemembersTheLevelBeyondTheEnd) {
	Stage stage;
	GameManager* game = GameManager::getInstance();
	EXPECT_EQ(game->getUserCurrentLevel(), 0);
	game->saveUserCurrentLevel(7);
	// This has to come after the level is saved. Saving writes to disk, so a toggle before it
	// would be saved too and survive the reload.
	game->toggleBlindMode(); // not flushed
	Settings::get().reload();
	EXPECT_EQ(game->getUserCurrentLevel(), 7);
	EXPECT_EQ(Settings::get().getInt("gameCurrentLevel"), 7) << "where earlier versions have it";
	EXPECT_FALSE(game->isBlindModeEnabled());
	game->updateUserLevelToNext();
	EXPECT_EQ(game->getUserCurrentLevel(), 8);
}

TEST(GameManager, UnlocksTheNextLevelFromTheHighest) {
	Stage stage;
	GameManager* game = GameManager::getInstance();
	game->synchronizeMaxUnlockedLevel();
	EXPECT_EQ(game->getMaxUnlockedLevel(), 1);
	// The current level is still 0, so the highest stays at 0 + 1 = 1; calling again without
	// progress must not raise it to 2.
	game->synchronizeMaxUnlockedLevel();
	EXPECT_EQ(game->getMaxUnlockedLevel(), 1);
	EXPECT_EQ(Settings::get().getInt("MaxUnlockedLevel"), 1) << "where earlier versions have it";
	EXPECT_TRUE(stage.hasLogged("0 is current level 1 is max curr level"));
}

TEST(GameManager, DrawsWholeNumbersByChance) {
	Stage stage;
	std::set<int> numbers;
	// The chance that 5000 fair draws miss a given one of 36 numbers is (35/36)^5000, less than
	// 10^-60. A failure thus points to the range, not to bad luck.
	for (int i = 0; i < 5000; ++i)
		numbers.insert(GameManager::getInstance()->getRandomNumberBetweenNumbers(1, 36));
	EXPECT_EQ(numbers.size(), 36u);
	EXPECT_EQ(*numbers.begin(), 1);
	EXPECT_EQ(*numbers.rbegin(), 36);
}

TEST(GameManager, CoversTheScreenWithItsBackground) {
	Stage stage({2000.0f, 900.0f});
	const Ref<Sprite> background = GameManager::getInstance()->getScaledBackgroundImageForLayer();
	ASSERT_TRUE(background);
	const Size size = background->boundingBox().size;
	EXPECT_GE(size.width, 999.9f);
	EXPECT_GE(size.height, 449.9f);
	// One side has to fit exactly, so the picture is no larger than covering 1000 by 450 units
	// needs.
	EXPECT_TRUE(std::abs(size.width - 1000.0f) < 0.1f || std::abs(size.height - 450.0f) < 0.1f);

	Files::get().setResourceFolder(stage.writableFolder());
	// Without this the picture would still come from the cache, though its file can't be found any
	// more.
	TextureCache::get().clear();
	EXPECT_FALSE(GameManager::getInstance()->getScaledBackgroundImageForLayer());
}
