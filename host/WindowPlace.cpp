/*
 * Takes the borders off the room, then centres the frame in the rest, shrunk if needed but never
 * enlarged.
 */
#include "host/WindowPlace.h"

#include <algorithm>

namespace host {

SDL_Rect placeInRoom(engine::Size frame, SDL_Rect room, const WindowBorders& borders) {
	room.x += borders.left;
	room.y += borders.top;
	room.w = std::max(room.w - borders.left - borders.right, 1);
	room.h = std::max(room.h - borders.top - borders.bottom, 1);
	// 1600x900 in 800x628 with a 28-point title bar: the share is 0.5, giving 800x450 at y = 103.
	const float share =
		std::min({static_cast<float>(room.w) / frame.width, static_cast<float>(room.h) / frame.height, 1.0f});
	const int width = static_cast<int>(frame.width * share);
	const int height = static_cast<int>(frame.height * share);
	return {room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height};
}

} // namespace host
