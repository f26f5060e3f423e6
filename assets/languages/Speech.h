#pragma once

#include "assets/audio/Track.h"

#include <string>

namespace languages {

/// What a synthetic voice says to a text, in which [[ ]] holds phonemes: without silence or clicks at its
/// ends, and as loud as all other letters. `voice` is one of espeak-ng's, "en-us" for instance. Throws
/// std::runtime_error when there is none of that name.
audio::Track speak(const std::string& voice, const std::string& text);

} // namespace languages
