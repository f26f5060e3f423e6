#pragma once

#include <string>

namespace engine {

/// How many seconds a WAV or MP3 file plays, told by its headers alone; 0 for anything else.
float soundLength(const std::string& content);

} // namespace engine
