#pragma once

#include "assets/audio/Track.h"

#include <string_view>

namespace audio {

/// The pitch of a note's name in hertz: "A4" is 440, "Ab4" half a tone lower, "A5" an octave higher.
double pitch(std::string_view note);

/// A music box's comb or a small bell: clear, with a soft start, dying away by itself.
Track bell(double hertz, double ringSeconds);
/// A plucked string, warmer and shorter than a bell.
Track harp(double hertz, double ringSeconds);
/// A quiet choir of strings that swells and fades.
Track pad(double hertz, double seconds);
/// A tone that glides from one pitch to another.
Track glide(double fromHertz, double toHertz, double seconds);
/// Moving air: noise around a pitch that glides. A width of 1 is broad, 0.1 whistles.
Track breath(double fromHertz, double toHertz, double width, double seconds);

/// The sound of a room of snow around a dry recording: both channels of what comes back from its walls.
std::vector<Track> room(const std::vector<Track>& dry, double seconds);

} // namespace audio
