#pragma once

#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "widgets/PageControl.h"
#include "widgets/SlidingMenuGrid.h"

#include <string>
#include <vector>

/// A screen for choosing one of many things: moons in pages of 5 columns and 2 rows, which arrows and swipes
/// turn, with dots that tell the page. The house in the corner leads home without a choice.
class PagedGridScreen : public engine::Layer, public GameSlidingMenuDelegate {
public:
	/// Makes what lies around the grid.
	bool init() override;

	void btnHomeCallback(engine::MenuItem* sender);
	void btnLeftCallBack(engine::MenuItem* sender);
	void btnRightCallBack(engine::MenuItem* sender);
	void menuItemCallback(engine::MenuItem* sender);

	void touchMovedWithTouchAndEvent(const engine::Touch* /*touch*/,
	                                 const engine::TouchEvent* /*event*/) override {}
	void TouchEndedWithPoint(const engine::Touch* /*touch*/, const engine::TouchEvent* /*event*/,
	                         engine::Vec2 /*point*/) override {}
	void scrollDidFinishedWithCurrentPage(int page) override;

	/// Lets a message glide in and out again.
	void showAndHideAlertLabelWithText(const std::string& text);

protected:
	/// Lays the items out around the middle of the screen, with dots and arrows below them.
	void addGrid(const std::vector<engine::Ref<engine::MenuItem>>& items);

	engine::Label* alertLabel = nullptr;
	SlidingMenuGrid* slidingGrid = nullptr;
	PageControl* pageControl = nullptr;
};
