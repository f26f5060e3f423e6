#pragma once

#include "engine/core/Geometry.h"
#include "engine/input/Touch.h"

/// What a `SlidingMenuGrid` tells its owner.
class GameSlidingMenuDelegate {
public:
	/// A finger drags the grid on.
	virtual void touchMovedWithTouchAndEvent(const engine::Touch* touch, const engine::TouchEvent* event) = 0;
	/// The grid is about to move to `point`, where its current page shows. Touch and event are null.
	virtual void TouchEndedWithPoint(const engine::Touch* touch, const engine::TouchEvent* event,
	                                 engine::Vec2 point) = 0;
	/// The page, counted from 0, that the grid has begun to move to.
	virtual void scrollDidFinishedWithCurrentPage(int page) = 0;

protected:
	~GameSlidingMenuDelegate() = default;
};
