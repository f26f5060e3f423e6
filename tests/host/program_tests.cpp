#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <sys/wait.h>

#include <cstdio>
#include <filesystem>

namespace {

struct Outcome {
	int status = -1;
	std::string output;
};

Outcome runProgram(const std::string& environment, const std::string& arguments) {
	const std::string command = "env " + environment + " " PROGRAM " " + arguments + " 2>&1";
	Outcome outcome;
	FILE* pipe = popen(command.c_str(), "r");
	char buffer[4096];
	while (const std::size_t count = std::fread(buffer, 1, sizeof buffer, pipe))
		outcome.output.append(buffer, count);
	const int status = pclose(pipe);
	outcome.status = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
	return outcome;
}

const std::string kNoDisplay = "-u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER";

} // namespace

TEST(Program, ExplainsItself) {
	const Outcome help = runProgram(kNoDisplay, "--help");
	EXPECT_EQ(help.status, 0);
	EXPECT_NE(help.output.find("--frame"), std::string::npos) << help.output;

	const Outcome wrong = runProgram(kNoDisplay, "--frame large");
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
TEST(Program, EndsCleanlyAndKeepsItsSettings) {
	Stage stage;
	const std::string start = "SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy timeout --preserve-status 5";
	const Outcome outcome = runProgram(start, "--frame 640x360 --data " + stage.writableFolder());
	EXPECT_EQ(outcome.status, 0) << outcome.output;
	EXPECT_TRUE(std::filesystem::exists(stage.writableFolder() + "settings.json")) << outcome.output;
}
