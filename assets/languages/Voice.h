#pragma once

#include "assets/audio/Track.h"

#include <string>

namespace languages {

/// A synthetic voice. Only one can exist at a time.
class Voice {
public:
	/// `name`: a voice of espeak-ng, "en-us" for instance. Throws std::runtime_error when there is none.
	explicit Voice(const std::string& name);
	~Voice();
	Voice(const Voice&) = delete;
	Voice& operator=(const Voice&) = delete;

	/// What the voice says to a text, in which [[ ]] holds phonemes: without silence or clicks at its ends, and as loud
	/// as all other letters.
	audio::Track speak(const std::string& text);
};

} // namespace languages
