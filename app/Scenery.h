#pragma once

#include "engine/scene/Node.h"

#include <string>

/// What the screens' sky is made of.
namespace scenery {

/// The game's background, covering the visible area, below everything else.
void addBackground(engine::Node* screen);
/// An effect of `assets/particles/`.
void addParticles(engine::Node* screen, const std::string& file, engine::Vec2 position, int zOrder);
/// Gentle snow over the whole screen.
void addSnow(engine::Node* screen);

} // namespace scenery
