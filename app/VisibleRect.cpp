/*
 * Finds the edges, corners and centre of the visible area for placing things on the screen. Each
 * point is worked out from getVisibleRect, which refreshes the one shared rectangle and returns a
 * copy of it.
 */
#include "app/VisibleRect.h"

#include "engine/scene/Director.h"

using engine::Rect;
using engine::Vec2;

Rect VisibleRect::s_visibleRect;

// Reads the rectangle on every call, not just the first, so no point comes from an outdated frame.
void VisibleRect::lazyInit() {
	s_visibleRect = engine::Director::get().visibleRect();
}

Rect VisibleRect::getVisibleRect() {
	lazyInit();
	return s_visibleRect;
}

Vec2 VisibleRect::left() {
	const Rect rect = getVisibleRect();
	return {rect.minX(), rect.centre().y};
}

Vec2 VisibleRect::right() {
	const Rect rect = getVisibleRect();
	return {rect.maxX(), rect.centre().y};
}

Vec2 VisibleRect::top() {
	const Rect rect = getVisibleRect();
	return {rect.centre().x, rect.maxY()};
}

Vec2 VisibleRect::bottom() {
	const Rect rect = getVisibleRect();
	return {rect.centre().x, rect.minY()};
}

Vec2 VisibleRect::center() {
	return getVisibleRect().centre();
}

Vec2 VisibleRect::leftTop() {
	const Rect rect = getVisibleRect();
	return {rect.minX(), rect.maxY()};
}

Vec2 VisibleRect::rightTop() {
	const Rect rect = getVisibleRect();
	return {rect.maxX(), rect.maxY()};
}

// The origin is the corner of least x and y.
Vec2 VisibleRect::leftBottom() {
	return getVisibleRect().origin;
}

Vec2 VisibleRect::rightBottom() {
	const Rect rect = getVisibleRect();
	return {rect.maxX(), rect.minY()};
}
