#pragma once

#include "engine/core/Colour.h"

#include <string>

namespace engine {

/// Reads "#RRGGBB" or "#RRGGBBAA"; anything else gives the fallback.
Colour colourFromText(const std::string& text, Colour fallback = kWhite);

} // namespace engine
