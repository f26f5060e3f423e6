#pragma once

#include "engine/core/Geometry.h"
#include "engine/platform/Platform.h"

#include <optional>
#include <string>
#include <vector>

namespace host {

/// What the player asks for on the command line.
struct Options {
	engine::Size frame{1600.0f, 900.0f}; // pixels of the screen that the game is laid out for
	engine::PlatformKind platform = engine::PlatformKind::Desktop;
	std::string dataFolder; // empty: where the desktop keeps such data
	bool help = false;
};

extern const char* const kHelp;

/// Nothing when an argument can't be understood; `error` then says which one.
std::optional<Options> readOptions(const std::vector<std::string>& arguments, std::string& error);

} // namespace host
