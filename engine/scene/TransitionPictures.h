#pragma once

#include "engine/core/Geometry.h"

namespace engine {

class Renderer;
class Texture;

// What transitions show of a captured scene, at `share` of their time from 0 to 1. `visible` is the part of
// world space that the picture covers.

/// A page of paper that turns over to the left, its back pale and its folds softly shaded.
void drawTurningPage(Renderer& renderer, Texture* picture, const Rect& visible, float share);

/// Rows that slide away, to the left and to the right in turn.
void drawPartingRows(Renderer& renderer, Texture* picture, const Rect& visible, float share);

} // namespace engine
