#pragma once

#include "engine/core/Geometry.h"

/// Where the visible part of the screen lies, in design units. Each question asks the director afresh.
class VisibleRect {
public:
	static void lazyInit();
	static engine::Rect getVisibleRect();
	static engine::Vec2 left();
	static engine::Vec2 right();
	static engine::Vec2 top();
	static engine::Vec2 bottom();
	static engine::Vec2 center();
	static engine::Vec2 leftTop();
	static engine::Vec2 rightTop();
	static engine::Vec2 leftBottom();
	static engine::Vec2 rightBottom();

private:
	static engine::Rect s_visibleRect;
};
