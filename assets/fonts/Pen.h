#pragma once

#include "assets/fonts/TrueTypeFont.h"

namespace fonts {

/// The outline of what a round pen covers on its way along a stroke; a stroke of one point leaves a dot.
Contour outlineOf(const std::vector<engine::Vec2>& stroke, float penWidth);

} // namespace fonts
