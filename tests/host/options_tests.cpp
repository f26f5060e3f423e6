/*
 * Checks that host::readOptions turns arguments into typed values and refuses wrong ones with a
 * message.
 */
#include "host/Options.h"

#include <gtest/gtest.h>

using engine::PlatformKind;
using engine::Size;

TEST(Options, AreRead) {
	std::string error;
	const auto options =
		host::readOptions({"--frame", "1280x720", "--platform", "ipad", "--data", "here"}, error);
	ASSERT_TRUE(options) << error;
	EXPECT_EQ(options->frame, Size(1280.0f, 720.0f));
	EXPECT_EQ(options->platform, PlatformKind::IPad);
	EXPECT_EQ(options->dataFolder, "here");
}

TEST(Options, AreRefusedByName) {
	// Missing values, one or three numbers for a size, zero, negative and huge sizes, and unknown
	// names.
	const std::vector<std::string> wrong[] = {
		{"--frame"},
		{"--frame", "800"},
		{"--frame", "800x450x2"},
		{"--frame", "0x0"},
		{"--frame", "-800x9"},
		{"--frame", "99999x9"},
		{"--platform", "fridge"},
		{"--data"},
		{"--fullscreen"},
		{"letter"},
	};
	for (const auto& arguments : wrong) {
		std::string error;
		EXPECT_FALSE(host::readOptions(arguments, error)) << arguments.back();
		// The message has to name the first argument: "--frame" for "--frame 800".
		EXPECT_NE(error.find(arguments.front()), std::string::npos) << error;
	}
}
