#pragma once

#include "engine/core/Geometry.h"
#include "engine/scene/Director.h"

#include <algorithm>

/// Where things lie on the tracing screen, for those that have to make room for each other.

constexpr float kWidestLetter = 0.7f;       // share of the visible width
constexpr float kCornerRoom = 90.0f;        // units that letters leave to the corner buttons at each side
constexpr float kLowestInk = -136.0f;       // units from a letter's middle to where most letters end below
constexpr float kCornerButtonInset = 1.25f; // button sizes from the corner to the button's centre

/// The centre of a button in one of the upper corners.
inline engine::Vec2 cornerButtonCentre(engine::Size button, bool onTheLeft) {
	const engine::Rect visible = engine::Director::get().visibleRect();
	const float inset = kCornerButtonInset * button.width;
	return {onTheLeft ? visible.minX() + inset : visible.maxX() - inset,
	        visible.maxY() - kCornerButtonInset * button.height};
}

/// In units; wider letters shrink to it.
inline float widestLetter() {
	const float width = engine::Director::get().visibleRect().size.width;
	return std::min(kWidestLetter * width, width - 2.0f * kCornerRoom);
}

/// How much a letter of this width shrinks, if it does.
inline float letterScale(float width) {
	return width > widestLetter() ? widestLetter() / width : 1.0f;
}

/// Where the widest letter ends, to the right.
inline float widestLetterEdge() {
	return engine::Director::get().visibleRect().centre().x + widestLetter() * 0.5f;
}

/// Where letters end below.
inline float lowestInk() {
	return engine::Director::get().visibleRect().centre().y + kLowestInk;
}
