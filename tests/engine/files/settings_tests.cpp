#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

using engine::Files;
using engine::Settings;

TEST(Settings, KeepValuesBeyondTheProgram) {
	Stage stage;
	Settings& settings = Settings::get();
	settings.setBool("music", true);
	settings.setInt("level", -7);
	settings.setString("language \"quoted\"", "မြန်မာ\n");
	ASSERT_TRUE(settings.flush());
	settings.setInt("level", 8);
	settings.reload();

	EXPECT_TRUE(settings.getBool("music"));
	EXPECT_EQ(settings.getInt("level"), -7) << "what was not flushed is gone";
	EXPECT_EQ(settings.getString("language \"quoted\""), "မြန်မာ\n");
	EXPECT_EQ(settings.getString("level"), "") << "a number is no text";
	EXPECT_FALSE(settings.getBool("never set"));
}

/// A child process counts two settings up together, and is killed at whatever it is doing.
TEST(Settings, SurviveAKillAtAnyMoment) {
	constexpr int kKills = 25;
	Stage stage;
	Settings& settings = Settings::get();
	int last = 0;
	for (int kill = 0; kill < kKills; ++kill) {
		const pid_t child = fork();
		ASSERT_GE(child, 0);
		if (child == 0) {
			for (int count = last + 1;; ++count) {
				settings.setInt("first", count);
				settings.setInt("second", count);
				settings.setString("filling", std::string(20000, 'x'));
				settings.flush();
			}
		}
		usleep(static_cast<useconds_t>(3000 + kill * 777));
		::kill(child, SIGKILL);
		waitpid(child, nullptr, 0);

		settings.reload();
		EXPECT_EQ(settings.getInt("first"), settings.getInt("second"));
		EXPECT_GE(settings.getInt("first"), last);
		last = settings.getInt("first");
	}
	EXPECT_GT(last, 0);
	EXPECT_FALSE(stage.hasLogged("damaged"));
}

TEST(Settings, ADamagedFileIsKeptAside) {
	Stage stage;
	Settings& settings = Settings::get();
	const std::string path = stage.writableFolder() + "settings.json";
	const std::string broken[] = {"",
	                              "{\"music\": tr",
	                              "[1, 2]",
	                              "{\"music\": [true]}",
	                              "{\"level\": 1e99}",
	                              std::string(500, '\0'),
	                              "{} trailing",
	                              std::string(100000, '[')};
	for (const std::string& content : broken) {
		stage.log.clear();
		ASSERT_TRUE(Files::get().write(path, content));
		settings.reload();
		EXPECT_FALSE(settings.getBool("music"));
		EXPECT_TRUE(stage.hasLogged("damaged")) << content.substr(0, 40);
		EXPECT_EQ(Files::get().read(path + ".damaged"), content);

		settings.setBool("music", true);
		ASSERT_TRUE(settings.flush());
		settings.reload();
		EXPECT_TRUE(settings.getBool("music"));
	}
}

TEST(Settings, ValuesStayDueWhileTheDiskRefuses) {
	Stage stage;
	Settings& settings = Settings::get();
	const std::string obstacle = stage.writableFolder() + "settings.json";
	ASSERT_TRUE(Files::get().makeFolders(obstacle + "/full"));
	settings.setInt("level", 3);
	EXPECT_FALSE(settings.flush());
	EXPECT_TRUE(stage.hasLogged("settings.json"));

	ASSERT_TRUE(Files::get().remove(obstacle));
	EXPECT_TRUE(settings.flush());
	settings.reload();
	EXPECT_EQ(settings.getInt("level"), 3);
}
