/*
 * Measures a touch's y from the window's opposite edge: at height 600, 100 becomes 500.
 */
#include "engine/input/Touch.h"

#include "engine/scene/Director.h"

namespace engine {

Vec2 Touch::locationInView() const {
	return {location.x, Director::get().windowSize().height - location.y};
}

} // namespace engine
