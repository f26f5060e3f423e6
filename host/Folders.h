#pragma once

#include <string>

namespace host {

/// Tells the game where its pictures and sounds lie, and where it can keep settings and downloads: in the
/// folder that the player has named, or in the desktop's usual one if that name is empty. False, with a log
/// line, when the game can't be played so.
bool setUpFolders(const std::string& dataFolder);

} // namespace host
