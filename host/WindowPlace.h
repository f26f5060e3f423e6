#pragma once

#include "engine/core/Geometry.h"

#include <SDL.h>

namespace host {

/// What a desktop draws around a window, its title bar above all, in the desktop's points.
struct WindowBorders {
	int left = 0;
	int top = 0;
	int right = 0;
	int bottom = 0;
};

/// Where the inside of a window goes: in the middle of the room that the desktop leaves, in the frame's
/// shape, and no larger than fits together with the borders.
SDL_Rect placeInRoom(engine::Size frame, SDL_Rect room, const WindowBorders& borders);

} // namespace host
