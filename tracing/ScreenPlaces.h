#pragma once

#include "engine/core/Geometry.h"
#include "engine/scene/Director.h"

/// Where things lie on the tracing screen, for those that have to make room for each other.

constexpr float kWidestLetter = 0.7f;       // share of the visible width
constexpr float kLowestInk = -136.0f;       // units from a letter's middle to where most letters end below
constexpr float kCornerButtonInset = 1.25f; // button sizes from the corner to the button's centre

/// The centre of a button in one of the upper corners.
inline engine::Vec2 cornerButtonCentre(engine::Size button, bool onTheLeft) {
	const engine::Rect visible = engine::Director::get().visibleRect();
	const float inset = kCornerButtonInset * button.width;
	return {onTheLeft ? visible.minX() + inset : visible.maxX() - inset,
	        visible.maxY() - kCornerButtonInset * button.height};
}

/// Where the widest letter ends, to the right.
inline float widestLetterEdge() {
	const engine::Rect visible = engine::Director::get().visibleRect();
	return visible.centre().x + visible.size.width * kWidestLetter * 0.5f;
}

/// Where letters end below.
inline float lowestInk() {
	return engine::Director::get().visibleRect().centre().y + kLowestInk;
}
