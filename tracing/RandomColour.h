#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Random.h"

/// A colour by chance, never quite black.
inline engine::Colour randomLetterColour() {
	const int red = engine::randomInt(10, 255);
	const int green = engine::randomInt(20, 255);
	const int blue = engine::randomInt(30, 255);
	return {red, green, blue};
}

/// The same in plain numbers, 0 to 255, with an alpha of 0.4.
inline engine::ColourF randomFaintLetterColour() {
	const engine::Colour colour = randomLetterColour();
	return {static_cast<float>(colour.r), static_cast<float>(colour.g), static_cast<float>(colour.b), 0.4f};
}
