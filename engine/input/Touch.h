#pragma once

#include "engine/core/Geometry.h"

namespace engine {

class Node;

/// One finger (or the mouse) from its touch-down to its lift. Points are in world space.
struct Touch {
	int id = 0;
	Vec2 start;
	Vec2 previous;
	Vec2 location;

	Vec2 delta() const { return location - previous; }
};

/// What a listener learns besides the touch itself.
struct TouchEvent {
	enum class Phase { Began, Moved, Ended, Cancelled };
	Phase phase = Phase::Began;
	/// The node that the listener belongs to; null for a listener with a fixed priority.
	Node* target = nullptr;
};

} // namespace engine
