#pragma once

#include "assets/audio/Track.h"

#include <string>

namespace audio {

/// The music behind all screens, in stereo: its end leads into its start.
std::vector<Track> lullaby();

struct Effect {
	std::string file;
	Track track;
};

/// The sounds of touches, screens and success, at the loudness that each has in the game.
std::vector<Effect> effects();

} // namespace audio
