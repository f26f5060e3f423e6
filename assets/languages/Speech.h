#pragma once

#include "assets/audio/Track.h"
#include "assets/languages/LanguageSource.h"

#include <string>

namespace languages {

/// What a synthetic voice says to a text, in which [[ ]] holds phonemes: without silence or clicks at its
/// ends, and as loud as all other letters. Throws std::runtime_error when there is no such voice, when it
/// lacks one of the phonemes, or when nothing is to be heard.
audio::Track speak(const Voice& voice, const std::string& text);

} // namespace languages
