#pragma once

#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"

#include <algorithm>

/// Where things lie on the tracing screen, for those that have to make room for each other.

constexpr float kWidestLetter = 0.7f;       // share of the visible width
constexpr float kCornerGap = 3.0f;          // units between the widest letter and the corner buttons
constexpr float kLowestInk = -136.0f;       // units from a letter's middle to where most letters end below
constexpr float kCornerButtonInset = 1.25f; // button sizes from the corner to the button's centre

/// Where a finger presses the button in one of the upper corners.
inline engine::Rect cornerButton(bool onTheLeft) {
	const engine::Size size = engine::Sprite::withFrame("btn_menu.png")->contentSize();
	const engine::Rect visible = engine::Director::get().visibleRect();
	const engine::Size inset = size * kCornerButtonInset;
	const engine::Vec2 centre{onTheLeft ? visible.minX() + inset.width : visible.maxX() - inset.width,
	                          visible.maxY() - inset.height};
	return {centre - size.centre(), size};
}

/// In units; wider letters shrink to it. It keeps their strokes from beginning on a corner button.
inline float widestLetter() {
	const float betweenButtons = cornerButton(false).minX() - cornerButton(true).maxX();
	return std::min(kWidestLetter * engine::Director::get().visibleRect().size.width,
	                betweenButtons - 2.0f * kCornerGap);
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
