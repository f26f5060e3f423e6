/*
 * Runs the built game as a separate process and judges it from outside, by its exit status, its
 * output and the files it leaves. Some runs take the display away, so the program has to say what
 * is wrong and end; others play off screen for five seconds until timeout sends a signal. Output
 * is read through a pipe, and the status is known only once that pipe is closed.
 */
#include "engine/files/Files.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <sys/wait.h>

#include <cstdio>
#include <filesystem>

namespace {

// A status of -1 means that there was no regular exit.
struct Outcome {
	int status = -1;
	std::string output;
};

FILE* startProgram(const std::string& environment, const std::string& arguments,
                   const std::string& program = PROGRAM) {
	// env takes assignments and "-u" removals, and also a command such as timeout to put in front
	// of the program. popen reads standard output alone, so standard error is merged into it.
	const std::string command = "env " + environment + " \"" + program + "\" " + arguments + " 2>&1";
	return popen(command.c_str(), "r");
}

/// Stops listening to the program and waits for its end.
int statusAtEnd(FILE* pipe) {
	// pclose closes the reading end before it waits, so a program that still writes finds nobody
	// there.
	const int status = pclose(pipe);
	return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

Outcome runProgram(const std::string& environment, const std::string& arguments,
                   const std::string& program = PROGRAM) {
	Outcome outcome;
	FILE* pipe = startProgram(environment, arguments, program);
	char buffer[4096];
	// Reads until the program closes its output; closing the pipe earlier would disturb it and
	// lose text.
	while (const std::size_t count = std::fread(buffer, 1, sizeof buffer, pipe))
		outcome.output.append(buffer, count);
	outcome.status = statusAtEnd(pipe);
	return outcome;
}

const std::string kNoDisplay = "-u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER";

/// Plays for some seconds; then a signal asks the program to end. What is to be heard goes to a file.
std::string playAWhile(const std::string& signal, const std::string& heard = "/dev/null") {
	// SDL's disk driver writes the samples to a file. With --preserve-status timeout returns the
	// program's own status instead of 124, so 0 means that the program handled the signal and
	// ended by itself.
	return "SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=disk SDL_DISKAUDIOFILE=" + heard +
	       " timeout --preserve-status --signal=" + signal + " 5";
}

} // namespace

TEST(Program, ExplainsItself) {
	const Outcome help = runProgram(kNoDisplay, "--help");
	EXPECT_EQ(help.status, 0);
	EXPECT_NE(help.output.find("--frame"), std::string::npos) << help.output;

	const Outcome wrong = runProgram(kNoDisplay, "--frame large");
	// Wrong arguments give 2; a missing display or folder gives 1 in the tests below.
	EXPECT_EQ(wrong.status, 2);
	EXPECT_NE(wrong.output.find("--frame large"), std::string::npos) << wrong.output;
}

TEST(Program, NeverRunsUnseen) {
	if (std::filesystem::exists("/dev/dri"))
		GTEST_SKIP() << "the game could draw on the console here";
	Stage stage;
	const Outcome outcome = runProgram(kNoDisplay, "--data " + stage.writableFolder());
	EXPECT_EQ(outcome.status, 1);
	EXPECT_NE(outcome.output.find("needs a display"), std::string::npos) << outcome.output;
}

/// Starts with all that it has, plays for a while and is asked to end.
class ProgramEnds : public testing::TestWithParam<const char*> {};

TEST_P(ProgramEnds, CleanlyAndKeepsItsSettings) {
	Stage stage;
	const Outcome outcome = runProgram(playAWhile(GetParam(), stage.writableFolder() + "heard"),
	                                   "--frame 640x360 --data " + stage.writableFolder());
	EXPECT_EQ(outcome.status, 0) << outcome.output;
	const std::string heard = engine::Files::get().read(stage.writableFolder() + "heard").value_or("");
	// Silence is written as zero bytes, so one other byte proves sound. A missing file was read as
	// empty and fails here too.
	EXPECT_NE(heard.find_first_not_of('\0'), std::string::npos) << "no music";
	EXPECT_TRUE(std::filesystem::exists(stage.writableFolder() + "settings.json")) << outcome.output;
}

INSTANTIATE_TEST_SUITE_P(All, ProgramEnds, testing::Values("TERM", "HUP"),
                         [](const auto& signal) { return signal.param; });

TEST(Program, KeepsItsSettingsWhereEarlierVersionsHaveThem) {
	Stage stage;
	// Without --data the program has to find its folder through XDG_DATA_HOME.
	runProgram("XDG_DATA_HOME=" + stage.writableFolder() + " " + playAWhile("TERM"), "--frame 640x360");
	EXPECT_TRUE(std::filesystem::exists(stage.writableFolder() + "letter-tracing/settings.json"));
}

TEST(Program, PlaysOnWhenNobodyReadsItsLog) {
	Stage stage;
	FILE* pipe = startProgram(playAWhile("TERM"), "--frame 640x360 --data " + stage.writableFolder());
	// The first byte shows that the program is running. Then the pipe is closed while it plays on,
	// and writing to it raises SIGPIPE, which by default ends a process.
	EXPECT_NE(std::fgetc(pipe), EOF);
	EXPECT_EQ(statusAtEnd(pipe), 0);
}

TEST(Program, PlaysOnWithoutAFolderForItsSettings) {
	// Nothing can be created below /dev/null, and with both variables empty no place is known at
	// all.
	for (const std::string home : {"XDG_DATA_HOME=/dev/null", "XDG_DATA_HOME= HOME="}) {
		SCOPED_TRACE(home);
		const Outcome outcome = runProgram(home + " " + playAWhile("TERM"), "--frame 640x360");
		EXPECT_EQ(outcome.status, 0) << outcome.output;
		const std::size_t told = outcome.output.find("without saving");
		EXPECT_NE(told, std::string::npos) << outcome.output;
		// Searches only from the notice onwards: after it the program must not claim to have
		// written anything.
		EXPECT_EQ(outcome.output.find("written", told), std::string::npos) << outcome.output;
	}
}

TEST(Program, RefusesADataFolderThatCannotBeOne) {
	// Uses the off-screen run so that a missing display can't be the reason for the refusal.
	const Outcome outcome = runProgram(playAWhile("TERM"), "--data /dev/null/letters");
	EXPECT_EQ(outcome.status, 1);
	EXPECT_NE(outcome.output.find("/dev/null/letters"), std::string::npos) << outcome.output;
}

TEST(Program, NamesTheFolderThatItMisses) {
	Stage stage;
	// Resolves symbolic links, so that the path compares equal to the one in the program's
	// message.
	const std::string folder = std::filesystem::canonical(stage.writableFolder());
	std::filesystem::create_directory(folder + "/bin");
	// Only the program is copied, so the resources folder that it expects next to bin doesn't
	// exist.
	std::filesystem::copy(PROGRAM, folder + "/bin");
	const Outcome outcome = runProgram(kNoDisplay, "--data " + folder, folder + "/bin/letter-tracing");
	EXPECT_EQ(outcome.status, 1);
	EXPECT_NE(outcome.output.find(folder + "/resources"), std::string::npos) << outcome.output;
	// The missing folder has to be noticed before the game reports its start.
	EXPECT_EQ(outcome.output.find("starts"), std::string::npos) << outcome.output;
}
