/*
 * Launches the whole application on a test stage and checks what is in place afterwards, from the
 * screen's units and search folders to settings, music and the running scene. A stage is made
 * first in each test, and files or settings that a launch should find are put there before it.
 * Settings are reloaded from disk where a test must tell saved values from those in memory. The
 * last test leaves the launch aside and follows the unpacking of an encrypted archive through the
 * log.
 */
#include "app/Application.h"
#include "app/Edition.h"
#include "app/GameManager.h"
#include "app/LocalizationManager.h"
#include "app/VisibleRect.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>
#include <zip.h>

using namespace engine;

namespace {

struct Screen {
	// Becomes part of the test's name, so it has to be unique and made of letters, digits or
	// underscores.
	const char* name;
	PlatformKind platform;
	Size frame;
	// What windowSize() should give after the launch.
	Size units;
};

class ScreenSizes : public testing::TestWithParam<Screen> {};

TEST_P(ScreenSizes, FollowThePlatform) {
	Stage stage(GetParam().frame, GetParam().platform);
	Application().launch();
	const Size units = Director::get().windowSize();
	EXPECT_NEAR(units.width, GetParam().units.width, 0.01f);
	EXPECT_NEAR(units.height, GetParam().units.height, 0.01f);
	// The visible area reaches the full size in units, so nothing of the frame is cut off.
	EXPECT_EQ(VisibleRect::rightTop(), Vec2(units.width, units.height));
}

// Units keep the frame's proportions. On the small phone 750 becomes 450, so 1334 becomes 1334 *
// 450 / 750 = 800.4. The tablet is set by its width instead: 1536 * 800 / 2048 = 600. Desktop
// windows are 640 wide, so the small one is 480 * 640 / 800 = 384 high.
constexpr Screen kScreens[] = {
	{"Phone", PlatformKind::Android, {1920, 1080}, {800, 450}},
	{"SmallPhone", PlatformKind::IPhone, {1334, 750}, {800.4f, 450}},
	{"Tablet", PlatformKind::IPad, {2048, 1536}, {800, 600}},
	{"Desktop", PlatformKind::Desktop, {1280, 720}, {640, 360}},
	{"SmallWindow", PlatformKind::Desktop, {800, 480}, {640, 384}},
};
INSTANTIATE_TEST_SUITE_P(All, ScreenSizes, testing::ValuesIn(kScreens),
                         [](const auto& screen) { return screen.param.name; });

class DamagedCatalogue : public testing::TestWithParam<const char*> {};

// The contents range from an empty file and cut-off JSON to values of the wrong type and a
// catalogue without the edition's language. Each has to leave the list empty and a line in the
// log, and still lead to a running scene.
TEST_P(DamagedCatalogue, StillOpensTheHomeScreen) {
	Stage stage;
	ASSERT_TRUE(Files::get().write(stage.writableFolder() + "available_languages.json", GetParam()));
	Application().launch();
	stage.run(3.0f);
	EXPECT_NE(Director::get().runningScene(), nullptr);
	EXPECT_TRUE(LocalizationManager::getInstance()->languages.empty());
	EXPECT_TRUE(stage.hasLogged("The language "));
	// There is nothing more to compare: the tap and the second after it only have to pass without
	// a crash.
	stage.tap(VisibleRect::center());
	stage.run(1.0f);
}

INSTANTIATE_TEST_SUITE_P(All, DamagedCatalogue,
                         testing::Values("", "[1, 2", "[]", "{\"my\": 7}", "{\"xx\": {}}", "\"my\""));

} // namespace

TEST(Launch, InstallsTheSearchFoldersInOrder) {
	Stage stage;
	Application().launch();
	// The name is taken from the loaded catalogue, so the expected folders fit whichever language
	// the edition has.
	const std::string name = LocalizationManager::getInstance()->languages.front()->enName;
	const std::string remote = stage.writableFolder() + "AssetsManager/DravelRemoteAssets/" + name;
	const std::vector<std::string> expected = {stage.writableFolder(),
	                                           "fonts",
	                                           "sounds",
	                                           "music",
	                                           "res",
	                                           "Localizations",
	                                           "tp_iphone5_retina",
	                                           "dravel_resources",
	                                           "LanguageAssets/Common_Assets/letters",
	                                           "LanguageAssets/Common_Assets/sounds",
	                                           "Localizations/AssetsManager",
	                                           "LanguageAssets/" + name + "/letters",
	                                           "LanguageAssets/" + name + "/sounds",
	                                           remote + "/letters",
	                                           remote + "/sounds/"};
	// Order and spelling both count, down to the slash that ends the last folder.
	EXPECT_EQ(Files::get().searchFolders(), expected);
}

TEST(Launch, FinishesAnUpdateThatWasCutOff) {
	Stage stage;
	const std::string folder = stage.writableFolder() + "AssetsManager/";
	Files::get().write(folder + ".incoming/project_my.manifest/1", "new");
	// The list left by the interrupted update has two steps: remove "old", then move the incoming
	// file to "letters/a", with a tab between source and target. The launch has to carry out both.
	Files::get().write(folder + ".assets", "remove old\nmove .incoming/project_my.manifest/1\tletters/a\n");
	Files::get().write(folder + "old", "old");
	Application().launch();
	EXPECT_EQ(Files::get().read(folder + "letters/a"), "new");
	EXPECT_FALSE(Files::get().exists(folder + "old"));
}

// A launch that finds "AppLaunchStatus" writes no defaults, as the next test shows. If that mark
// reached the disk without the other values, they would stay unset.
TEST(Launch, KeepsTheFirstLaunchsDefaultsAllTogether) {
	Stage stage;
	Application().launch();
	Settings::get().reload(); // what a killed program leaves behind
	EXPECT_EQ(Settings::get().getString("AppLaunchStatus"), "AppLaunchStatus");
	EXPECT_EQ(Settings::get().getString("CurrentlyLearningLangauge"), editionLanguageCode);
	for (const char* key : {"kBlindMode", "ControlSound", "BackgroundMusic"})
		EXPECT_TRUE(Settings::get().getBool(key)) << key;
}

TEST(Launch, LeavesTheSettingsOfEarlierLaunchesAlone) {
	Stage stage;
	// With only the mark set, the launch takes itself for a later one, and the switches that were
	// never stored read as false. The music still starts, but at volume 0.1.
	Settings::get().setString("AppLaunchStatus", "AppLaunchStatus");
	Application().launch();
	EXPECT_FALSE(GameManager::getInstance()->isBlindModeEnabled());
	EXPECT_FALSE(Settings::get().getBool("ControlSound"));
	// The next line reads the first sound, so the test must stop here if there is none.
	ASSERT_EQ(stage.countOfSound("bg_music.mp3"), 1);
	EXPECT_FLOAT_EQ(stage.sounds.front().volume, 0.1f);
}

TEST(Launch, TheBackgroundStopsTimeAndSoundAndLosesNoSetting) {
	Stage stage;
	Application application;
	application.launch();
	GameManager::getInstance()->toggleBlindMode(); // not flushed by itself
	const int music = stage.sounds.front().id;
	const int click = Audio::get().play("button_click.mp3");
	application.enterBackground();
	// Once time runs again, a second is enough to end the click, as the check further down shows.
	// In the background the same second must not count.
	Audio::get().step(1.0f);
	EXPECT_TRUE(Audio::get().isPlaying(click)) << "sounds rest";
	// The first launch turned blind mode on and the toggle turned it off. Off after a reload means
	// that entering the background saved it.
	Settings::get().reload();
	EXPECT_FALSE(GameManager::getInstance()->isBlindModeEnabled());
	EXPECT_TRUE(Director::get().isPaused());

	application.enterForeground();
	stage.run(1.0f);
	EXPECT_FALSE(Audio::get().isPlaying(click));
	EXPECT_TRUE(Audio::get().isPlaying(music));
	// A single start shows that the music went on and did not begin anew.
	EXPECT_EQ(stage.countOfSound("bg_music.mp3"), 1);
}

// The first application is replaced before it was ever launched; the second one has to launch as
// usual.
TEST(Launch, ANewApplicationTakesThePlaceOfTheOneBefore) {
	Stage stage;
	initApplication();
	initApplication().launch();
	EXPECT_NE(Director::get().runningScene(), nullptr);
}

TEST(ZipSelfTest, TellsHowFarItCame) {
	Stage stage;
	const std::string path = stage.writableFolder() + "locked.zip";
	zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
	// libzip neither copies nor frees this text and reads it only in zip_close(), so it has to
	// live until then.
	const std::string content(5000, 'x');
	zip_source_t* source = zip_source_buffer(archive, content.data(), content.size(), 0);
	const auto entry = static_cast<zip_uint64_t>(zip_file_add(archive, "a.txt", source, 0));
	zip_file_set_encryption(archive, entry, ZIP_EM_TRAD_PKWARE, "sesame");
	ASSERT_EQ(zip_close(archive), 0);
	Files::get().setSearchFolders({stage.writableFolder()});

	// The log is cleared first, so the last line belongs to this call and tells how far it came. A
	// call that logs nothing gives empty text.
	const auto lastWords = [&](const char* destination, const char* file, const char* password) {
		stage.log.clear();
		Application().unzipTest(destination, file, password);
		return stage.log.empty() ? "" : stage.log.back();
	};
	EXPECT_EQ(lastWords("copy.zip", "nowhere.zip", ""), "");
	// An empty destination or an existing folder can't take the copy, and the attempt must leave
	// the file in that folder alone.
	for (const char* folder : {"", "kept", "kept/"}) {
		SCOPED_TRACE(folder);
		Files::get().write(stage.writableFolder() + "kept/a.txt", "a");
		EXPECT_EQ(lastWords(folder, "locked.zip", ""), "Failed to copy zip file to writable path");
		EXPECT_TRUE(Files::get().exists(stage.writableFolder() + "kept/a.txt"));
	}
	// Copying the archive onto itself must not empty it: the call gets past the opening, as far as
	// the proper copy does below.
	EXPECT_EQ(lastWords("locked.zip", "locked.zip", "sesame"), "unzip error!") << "its own file";
	// A destination outside the writable folder is turned down at the copy.
	EXPECT_EQ(lastWords("../copy.zip", "locked.zip", ""), "Failed to copy zip file to writable path");
	EXPECT_EQ(lastWords("copy.zip", "locked.zip", ""), "failed to open zip file");
	EXPECT_EQ(lastWords("copy.zip", "locked.zip", "sesame"), "unzip error!") << "there is no \"bg_tran.png\"";
	// The archive holds only "a.txt", so this file has to be there already for the same call to
	// succeed.
	Files::get().write(stage.writableFolder() + "bg_tran.png", "a picture");
	EXPECT_EQ(lastWords("copy.zip", "locked.zip", "sesame"), "unzip ok!");
}
