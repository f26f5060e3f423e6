/*
 * Shows menu screens on simulated devices and fails when things on them lie over each other. The
 * fixture builds a game for one device, and its check() runs a scene for half a second, takes a
 * screenshot and compares the things found in it. Reading direction, number of languages and
 * length of names are varied between the checks.
 */
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "menus/LanguageGridSelectionScene.h"
#include "tests/support/Game.h"
#include "tests/support/Overlaps.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr const char* kLongName = "Letters with quite a long name";

class Layout : public testing::TestWithParam<Device> {
protected:
	Layout() : game(GetParam()) {}

	void check(const std::string& name, const Ref<Scene>& scene) {
		SCOPED_TRACE(name);
		Director::get().runScene(scene);
		game.stage.run(0.5f);
		EXPECT_GT(game.stage.screenshot("menus/" + name + "_" + GetParam().name), kFewColours);
		const std::vector<Thing> things = thingsIn(scene.get());
		// With too few things the overlap check would have little to compare, so at least five
		// must be found.
		EXPECT_GT(things.size(), 4u);
		expectNoOverlaps(things);
	}

	Game game;
};

} // namespace

TEST_P(Layout, NothingLiesOverAnythingElse) {
	LocalizationManager* languages = LocalizationManager::getInstance();
	check("home", GameHomeAutomatedScene::createScene());
	check("letters", GameLevelSelectScene::createScene());
	// The flag is set before the next two scenes are created, so both are built for the new
	// direction.
	languages->languages.front()->isLeftToRight = false;
	check("home_rtl", GameHomeAutomatedScene::createScene());
	check("letters_rtl", GameLevelSelectScene::createScene());

	addLanguages({{"en", "English", "English"},
	              {"ta", "Tamil", "தமிழ்"},
	              {"hi", "Hindi", "हिन्दी"},
	              {"id", "Indonesian", "Bahasa Indonesia"},
	              {"ja", "Japanese", "日本語"}});
	check("home_many", GameHomeAutomatedScene::createScene());
	check("languages", LanguageGridSelectionScene::createScene());
}

TEST_P(Layout, LongNamesFit) {
	// Category "a" has the long name and one letter, "b" a short name and no letters.
	const std::string pack = std::string("{\"language_categories\":{\"a\":\"") + kLongName +
	                         "\",\"b\":\"B\"},\"a\":[{\"letter\":\"B\"}],\"b\":[]}";
	LocalizationManager* languages = LocalizationManager::getInstance();
	const std::string code = languages->getCurrentTracingLanguageKey();
	// The file has to be in place before the update that is given the same code, and category "a"
	// belongs to this pack, so it is chosen last.
	Files::get().write(game.stage.writableFolder() + code + ".json", pack);
	languages->updateJsonDocuemtForSelectedLangauge(code);
	languages->setCurrentLanguageSelectedCategory("a");
	check("home_long", GameHomeAutomatedScene::createScene());
	check("letters_long", GameLevelSelectScene::createScene());
}

// GoogleTest needs a different name for each case; the device's name serves here.
INSTANTIATE_TEST_SUITE_P(Devices, Layout, testing::ValuesIn(kDevices),
                         [](const auto& device) { return std::string(device.param.name); });

// A plain TEST, as it needs just one size: 2152 by 2076, a ratio of about 1.04.
TEST(Layout, TheGridsTextsAreClearOfTheWayHomeOnANearlySquarePhone) {
	Game game({"square", {2152.0f, 2076.0f}, PlatformKind::Android});
	const Ref<Scene> grid = GameLevelSelectScene::createScene();
	Director::get().runScene(grid);
	game.stage.run(0.5f);
	expectNoOverlaps(thingsIn(grid.get()));
}
