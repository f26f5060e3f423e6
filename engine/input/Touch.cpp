#include "engine/input/Touch.h"

#include "engine/scene/Director.h"

namespace engine {

namespace {

Vec2 toView(Vec2 point) {
	return {point.x, Director::get().windowSize().height - point.y};
}

} // namespace

Vec2 Touch::startInView() const {
	return toView(start);
}

Vec2 Touch::locationInView() const {
	return toView(location);
}

} // namespace engine
