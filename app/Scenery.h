#pragma once

#include "engine/render/Sprite.h"

#include <string>

/// What the screens' sky is made of.
namespace scenery {

/// The game's background, where it covers the visible area. Its hut stands whole on every frame, and no
/// screen covers it. Null when there is no picture.
engine::Ref<engine::Sprite> background();
/// Adds it below everything else.
void addBackground(engine::Node* screen);
/// An effect of `assets/particles/`.
void addParticles(engine::Node* screen, const std::string& file, engine::Vec2 position, int zOrder);
/// Gentle snow over the whole screen.
void addSnow(engine::Node* screen);

} // namespace scenery
