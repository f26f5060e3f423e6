#pragma once

#include "engine/ui/Menu.h"
#include "widgets/GameSlidingMenuDelegate.h"

#include <vector>

/// Menu items in pages of equal columns and rows. A finger that begins beside the items drags the grid; when
/// it lifts, the grid settles on a page. Others that come meanwhile do nothing, but a finger that only rests
/// on the glass leaves the grid to them.
class SlidingMenuGrid : public engine::Layer {
public:
	using MenuItems = std::vector<engine::Ref<engine::MenuItem>>;

	/// `position` is the centre of a page, from the window's top-left corner; `spacing` leads from one item's
	/// centre to the next one's. Pages follow each other to the right, or downwards with `verticalPaging`.
	static engine::Ref<SlidingMenuGrid> createWithArray(const MenuItems& items, int columns, int rows,
	                                                    engine::Vec2 position, engine::Vec2 spacing,
	                                                    bool verticalPaging);
	bool initWithArray(const MenuItems& items, int columns, int rows, engine::Vec2 position,
	                   engine::Vec2 spacing, bool verticalPaging);
	bool init() override;
	void onExit() override;

	void buildGrid(int columns, int rows);
	void buildGridVertical(int columns, int rows);
	/// Puts a caption over or under the items of a page, counted from 1.
	void setPageLabel(int page, const engine::Ref<engine::Node>& node, bool above);

	/// Moves to a page, counted from 1; numbers beyond the ends lead to the first or the last one.
	void gotoPage(int page);
	void moveToCurrentPage();
	/// The page, counted from 0, that shows or is being moved to.
	int getCurrentPage() const { return currentPage; }
	/// Where the grid lies while the current page shows.
	engine::Vec2 GetPositionOfCurrentPage() const { return GetPositionOfCurrentPageWithOffset(0.0f); }
	engine::Vec2 GetPositionOfCurrentPageWithOffset(float offset) const;

	/// The item under a touch, whether or not it can be pressed.
	engine::MenuItem* GetItemWithinTouch(const engine::Touch* touch) const;
	virtual bool TouchBegan(const engine::Touch* touch, const engine::TouchEvent* event);
	virtual void TouchMoved(const engine::Touch* touch, const engine::TouchEvent* event);
	virtual void TouchEnded(const engine::Touch* touch, const engine::TouchEvent* event);
	virtual void TouchCancelled(const engine::Touch* touch, const engine::TouchEvent* event);

	/// The delegate has to live as long as the grid.
	virtual GameSlidingMenuDelegate* getDelegate() const { return delegate; }
	virtual void setDelegate(GameSlidingMenuDelegate* newDelegate) { delegate = newDelegate; }

	/// How far, in units, a drag has to go to turn the page.
	float GetSwipeDeadZone() const { return swipeDeadZone; }
	void SetSwipeDeadZone(float units) { swipeDeadZone = units; }
	/// Setting it doesn't lay the items out anew.
	bool IsVerticallyPaged() const { return verticalPaging; }
	void SetVerticalPaging(bool vertical) { verticalPaging = vertical; }

private:
	void placeItems(int columns, int rows, engine::Vec2 pageStep);
	int indexOfPage(int page) const;
	void turnPage();
	void switchItemsOffWhileDragging();
	void letGo();
	void cancelDrag();
	void listenToTouches();
	bool isTracked(const engine::Touch* touch) const { return touchState != 0 && finger == touch->id; }

	int touchState = 0; // 1 while a finger is followed
	int finger = 0;     // the one that the grid follows
	engine::Ref<engine::MenuItem> selectedItem;
	engine::Vec2 itemSpacing;
	engine::Vec2 gridPosition;
	engine::Vec2 touchStartPoint; // both beside the grid, in its parent's space
	engine::Vec2 touchCurrentPoint;
	engine::Size windowSize;
	int pageCount = 0;
	int currentPage = 0;
	bool isMoving = false;
	bool verticalPaging = false;
	float moveDelta = 0.0f;   // of the drag, along the pages: to the right or upwards
	float steadyDelta = 0.0f; // what it was when the finger last got on by more than the dead zone
	float swipeDeadZone = 10.0f;
	float pageMoveDurationScale = 1.0f;
	int rowCount = 0;
	engine::Ref<engine::Menu> itemsMenu;
	GameSlidingMenuDelegate* delegate = nullptr;
	engine::Ref<engine::Action> pageMove;
};
