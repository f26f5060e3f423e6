#pragma once

#include "assets/draw/SpriteSheet.h"

#include <filesystem>

/// The families of pictures that the game shows. Each adds its frames to a sprite sheet, or saves image
/// files.
namespace art {

void addButtons(SpriteSheet& sheet);
void addGrounds(SpriteSheet& sheet);
/// Moons as cells of a grid, page dots, stars.
void addSkyBodies(SpriteSheet& sheet);
/// The patterns of the line that a child paints, and the lights that show the way.
void addDots(SpriteSheet& sheet);

/// What flies in the particle effects.
void saveSparks(const std::filesystem::path& folder);
void saveBackgrounds(const std::filesystem::path& folder);
/// Clouds, popup, and what lies behind texts.
void savePanels(const std::filesystem::path& folder);
void saveHand(const std::filesystem::path& file);
void saveAppIcon(const std::filesystem::path& file);
/// A letter for the experimental scene.
void saveDemoLetter(const std::filesystem::path& file);

/// The star of the painted line's preview, and of the progress buttons.
void drawStar(Picture& picture, double x, double y, double radius, Colour top, Colour foot);
/// A star of four slender rays.
void drawTwinkle(Picture& picture, double x, double y, double reach, Colour colour);
/// A round button with a cross, 32 units wide.
Picture closeButton(bool isPressed);

} // namespace art
