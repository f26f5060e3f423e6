/*
 * Checks that settings outlast reloads, kills, damaged files, a disk that refuses and other
 * programs writing the same file. Values set on the shared Settings object reach settings.json in
 * the stage's writable folder with flush; reload gives up what was not flushed. Forked children
 * play the other programs, each with its own copy of the memory but the same folder. They end by
 * _exit or a kill, so that the cleanup of the stage and of the test runs in the parent alone.
 */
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
		int saved[2]; // a pipe on which the child tells of each count
		ASSERT_EQ(pipe(saved), 0);
		const pid_t child = fork();
		ASSERT_GE(child, 0);
		if (child == 0) {
			for (int count = last + 1;; ++count) {
				settings.setInt("first", count);
				settings.setInt("second", count);
				// A long value makes each save take longer, so that a kill is more likely to land
				// inside one.
				settings.setString("filling", std::string(20000, 'x'));
				settings.flush();
				if (write(saved[1], "", 1) != 1)
					_exit(1);
			}
		}
		// With the parent's writing end closed, the read below returns 0 if the child dies early,
		// instead of waiting forever.
		close(saved[1]);
		char one;
		// The child sends a byte only after a flush, so from here on a count above last has to be
		// found in the file.
		ASSERT_EQ(read(saved[0], &one, 1), 1);
		// The wait grows from 0 to 24 * 777 = 18648 microseconds, so that the kills fall on
		// different points of the child's work.
		usleep(static_cast<useconds_t>(kill * 777));
		::kill(child, SIGKILL);
		// Only when the child is really gone can nothing more be written while the file is read
		// again.
		waitpid(child, nullptr, 0);
		close(saved[0]);

		settings.reload();
		// Both are set before the same flush, so a difference would mean that a half-finished save
		// was taken for a whole one.
		EXPECT_EQ(settings.getInt("first"), settings.getInt("second"));
		EXPECT_GT(settings.getInt("first"), last);
		last = settings.getInt("first");
	}
	EXPECT_FALSE(stage.hasLogged("damaged"));
}

TEST(Settings, ADamagedFileIsKeptAside) {
	Stage stage;
	Settings& settings = Settings::get();
	const std::string path = stage.writableFolder() + "settings.json";
	// Some of these are sound JSON and still count as damage: a list in place of the object, a
	// list as a value, and a number far too large for an int.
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
		// The copy holds the bytes as they were found, and each round's copy replaces the one
		// before.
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
	// A folder that isn't empty stands where the file belongs, so no file can take its place, even
	// for a user whom permissions don't stop.
	ASSERT_TRUE(Files::get().makeFolders(obstacle + "/full"));
	settings.setInt("level", 3);
	for (int tap = 0; tap < 3; ++tap)
		EXPECT_FALSE(settings.flush());
	ASSERT_EQ(stage.log.size(), 1u) << "is told once";
	EXPECT_TRUE(stage.hasLogged("settings.json"));

	ASSERT_TRUE(Files::get().remove(obstacle));
	// Nothing was set since the refusals, so this flush has to write the 3 that is still due.
	EXPECT_TRUE(settings.flush());
	settings.reload();
	EXPECT_EQ(settings.getInt("level"), 3);
}

TEST(Settings, DamageIsToldOnceWhileTheDiskRefuses) {
	Stage stage;
	const std::string path = stage.writableFolder() + "settings.json";
	ASSERT_TRUE(Files::get().write(path, "{"));
	// The folders block both ways out: the damaged file can't be put aside under a name that a
	// folder has, nor can this process write its draft, whose name contains its id.
	ASSERT_TRUE(Files::get().makeFolders(path + ".damaged"));
	ASSERT_TRUE(Files::get().makeFolders(path + "." + std::to_string(getpid()) + ".new/full"));
	for (int tap = 0; tap < 3; ++tap) {
		Settings::get().setInt("level", tap);
		EXPECT_FALSE(Settings::get().flush());
	}
	EXPECT_TRUE(stage.hasLogged("damaged"));
	EXPECT_TRUE(stage.hasLogged("can't be written"));
	// Three taps leave two lines, one about the damage and one about the writing.
	EXPECT_EQ(stage.log.size(), 2u);
}

TEST(Settings, OfTwoProgramsAreKeptTogether) {
	Stage stage;
	Settings& settings = Settings::get();
	settings.setInt("level", 1);
	settings.setBool("music", false);
	ASSERT_TRUE(settings.flush());
	const std::string path = stage.writableFolder() + "settings.json";
	ASSERT_TRUE(Files::get().write(path, R"({"level": 7, "music": false})")); // by the other one

	// Only music has changed here since the last flush, so only music is put over the other
	// program's file: level stays 7 and doesn't go back to the 1 set above.
	settings.setBool("music", true);
	ASSERT_TRUE(settings.flush());
	settings.reload();
	EXPECT_EQ(settings.getInt("level"), 7);
	EXPECT_TRUE(settings.getBool("music"));

	settings.setInt("level", 8);
	// With the file gone, the flush has to write music as well, though only level has changed.
	ASSERT_TRUE(Files::get().remove(path));
	ASSERT_TRUE(settings.flush());
	settings.reload();
	EXPECT_EQ(settings.getInt("level"), 8);
	EXPECT_TRUE(settings.getBool("music"));
}

/// Many writers at once, each with a key of its own.
TEST(Settings, OfProgramsThatWriteAtOnceAreAllKept) {
	constexpr int kPrograms = 4;
	constexpr int kFlushes = 20;
	Stage stage;
	Settings& settings = Settings::get();
	for (int program = 0; program < kPrograms; ++program) {
		// The parent goes on to start the next child; the child, for which fork gives 0, counts
		// and leaves.
		if (fork() != 0)
			continue;
		for (int count = 1; count <= kFlushes; ++count) {
			settings.setInt("program " + std::to_string(program), count);
			settings.flush();
		}
		_exit(0);
	}
	for (int program = 0; program < kPrograms; ++program)
		wait(nullptr);
	// A flush that wrote back an older view of the file would lose another program's key or set
	// its count back below 20.
	for (int program = 0; program < kPrograms; ++program)
		EXPECT_EQ(settings.getInt("program " + std::to_string(program)), kFlushes);
}

TEST(Settings, DraftsGoUnlessTheirProgramRuns) {
	Stage stage;
	const pid_t ended = fork();
	if (ended == 0)
		_exit(0);
	// Once it is waited for, the child's id belongs to no running process, which makes its draft
	// an abandoned one.
	waitpid(ended, nullptr, 0);
	const std::string path = stage.writableFolder() + "settings.json";
	const std::string abandoned = path + "." + std::to_string(ended) + ".new";
	// These stay: the draft of the parent process, which is running, a name whose "7x" is no
	// process id, and the copy of a damaged file.
	const std::string kept[] = {path + "." + std::to_string(getppid()) + ".new", path + ".7x.new",
	                            path + ".damaged"};
	Files::get().write(abandoned, "{");
	for (const std::string& other : kept)
		Files::get().write(other, "{");

	Settings::get().reload();
	Settings::get().getBool("music");
	EXPECT_FALSE(Files::get().exists(abandoned));
	for (const std::string& other : kept)
		EXPECT_TRUE(Files::get().exists(other)) << other;
}

TEST(Settings, HoldWithoutAFolder) {
	Stage stage;
	Files::get().setWritableFolder("");
	// An empty folder name must not count as the beginning of every path.
	EXPECT_FALSE(Files::get().isInsideWritableFolder("/settings.json"));
	Settings::get().setInt("level", 3);
	EXPECT_FALSE(Settings::get().flush());
	EXPECT_EQ(Settings::get().getInt("level"), 3);
	EXPECT_TRUE(stage.log.empty()) << stage.log.front();
}
