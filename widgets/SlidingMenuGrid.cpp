/*
 * Lays menu items out in pages and shifts the whole grid so that one page lies in the window; the
 * items keep their places within it. TouchBegan takes hold of one finger, TouchMoved lets it keep
 * its press or drag the grid, and TouchEnded activates the item or has turnPage choose a page.
 * Each move to a page goes through moveToCurrentPage, which also ends the finger's hold.
 * currentPage counts from 0, while gotoPage and setPageLabel take numbers from 1.
 */
#include "widgets/SlidingMenuGrid.h"

#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

constexpr float kPageMoveDuration = 0.3f; // seconds
constexpr float kRestDuration = 0.3f;     // seconds without getting on, after which a finger only rests
constexpr int kItemZ = 1;
constexpr int kPageLabelZ = 10;

} // namespace

Ref<SlidingMenuGrid> SlidingMenuGrid::createWithArray(const MenuItems& items, int columns, int rows,
                                                      Vec2 position, Vec2 spacing, bool verticalPaging) {
	auto grid = makeRef<SlidingMenuGrid>();
	return grid->initWithArray(items, columns, rows, position, spacing, verticalPaging) ? grid : nullptr;
}

bool SlidingMenuGrid::init() {
	if (!Layer::init())
		return false;
	windowSize = Director::get().windowSize();
	return true;
}

bool SlidingMenuGrid::initWithArray(const MenuItems& items, int columns, int rows, Vec2 position,
                                    Vec2 spacing, bool isVertical) {
	// Named with its class, so that an init overridden in a subclass isn't called from here. It
	// sets windowSize, which the placing below needs.
	if (!SlidingMenuGrid::init())
		return false;
	listenToTouches();
	itemsMenu = Menu::create();
	itemsMenu->setPosition(0.0f, 0.0f);
	addChild(itemsMenu);
	for (const Ref<MenuItem>& item : items)
		itemsMenu->addChild(item, kItemZ);

	// These have to be set before the grid is built, as placeItems reads them.
	itemSpacing = spacing;
	gridPosition = position;
	rowCount = rows;
	verticalPaging = isVertical;
	if (verticalPaging)
		buildGridVertical(columns, rows);
	else
		buildGrid(columns, rows);
	return true;
}

void SlidingMenuGrid::listenToTouches() {
	// The callbacks hold a bare `this`, and onExit takes them away. They call the virtual methods,
	// so a subclass can change how touches are handled.
	auto listener = makeRef<TouchListener>();
	listener->swallowsTouches = true;
	listener->began = [this](const Touch& touch, const TouchEvent& event) {
		return TouchBegan(&touch, &event);
	};
	listener->moved = [this](const Touch& touch, const TouchEvent& event) { TouchMoved(&touch, &event); };
	listener->ended = [this](const Touch& touch, const TouchEvent& event) { TouchEnded(&touch, &event); };
	listener->cancelled = [this](const Touch& touch, const TouchEvent& event) {
		TouchCancelled(&touch, &event);
	};
	EventDispatcher::get().addListener(listener, this);
}

void SlidingMenuGrid::onExit() {
	Layer::onExit();
	EventDispatcher::get().removeListenersOf(this);
}

void SlidingMenuGrid::buildGrid(int columns, int rows) {
	placeItems(columns, rows, {windowSize.width, 0.0f});
}

void SlidingMenuGrid::buildGridVertical(int columns, int rows) {
	placeItems(columns, rows, {0.0f, -windowSize.height});
}

void SlidingMenuGrid::placeItems(int columns, int rows, Vec2 pageStep) {
	columns = std::max(columns, 1);
	rows = std::max(rows, 1);
	// The centre of the first item, at the page's upper left. y grows upwards here, while
	// gridPosition.y counts from the top: in a window 480 high, with position (160, 200), spacing
	// (100, 80), 3 columns and 2 rows, it is (60, 320).
	const Vec2 first(gridPosition.x - itemSpacing.x * static_cast<float>(columns - 1) * 0.5f,
	                 windowSize.height - gridPosition.y +
	                     itemSpacing.y * static_cast<float>(rows - 1) * 0.5f);
	int index = 0;
	for (const Ref<Node>& item : itemsMenu->children()) {
		// Items fill a row, then the next row, then the next page: with 3 columns and 2 rows,
		// index 7 gets column 1, row 0, page 1.
		const auto column = static_cast<float>(index % columns);
		const auto row = static_cast<float>(index / columns % rows);
		const auto page = static_cast<float>(index / (columns * rows));
		item->setPosition(first + Vec2(itemSpacing.x * column, -itemSpacing.y * row) + pageStep * page);
		++index;
	}
	// Rounded up, so that a page begun counts: 8 items at 6 a page make 2 pages, and no items make
	// 0.
	pageCount = (index + columns * rows - 1) / (columns * rows);
}

/// The first page for all numbers below 1, the last for all beyond the end.
int SlidingMenuGrid::indexOfPage(int page) const {
	// Without pages the upper bound is still 1, since clamp needs bounds in order, and the result
	// is 0. With 3 pages, 0 gives 0 and 9 gives 2.
	return std::clamp(page, 1, std::max(pageCount, 1)) - 1;
}

void SlidingMenuGrid::setPageLabel(int page, const Ref<Node>& node, bool above) {
	if (!node)
		return;
	// A child of the grid and not of itemsMenu: it moves along with the pages but is never counted
	// or pressed as an item.
	addChild(node, kPageLabelZ);
	const auto index = static_cast<float>(indexOfPage(page));
	const float distance =
		itemSpacing.y * static_cast<float>(rowCount) * 0.5f + node->contentSize().height * 0.5f;
	Vec2 place(gridPosition.x, windowSize.height - gridPosition.y + (above ? distance : -distance));
	if (verticalPaging)
		place.y -= windowSize.height * index;
	else
		place.x += windowSize.width * index;
	node->setPosition(place);
}

void SlidingMenuGrid::gotoPage(int page) {
	currentPage = indexOfPage(page);
	moveToCurrentPage();
}

Vec2 SlidingMenuGrid::GetPositionOfCurrentPageWithOffset(float offset) const {
	const auto page = static_cast<float>(currentPage);
	// The opposite of the step between pages in placeItems: in a window of 320 by 480, page 2
	// shows with the grid at x = -640, or at y = 960 with vertical paging.
	return verticalPaging ? Vec2(0.0f, windowSize.height * page + offset)
	                      : Vec2(-windowSize.width * page + offset, 0.0f);
}

/// No finger keeps its hold: beside the items it would pull the grid back, and on one it would soon press
/// another.
void SlidingMenuGrid::moveToCurrentPage() {
	letGo();
	isMoving = false;
	itemsMenu->letGo();
	const Vec2 target = GetPositionOfCurrentPage();
	// The delegate gets null for touch and event here, and the place that the grid is about to
	// move to.
	if (delegate)
		delegate->TouchEndedWithPoint(nullptr, nullptr, target);
	// An earlier move that still ran would pull the position towards its own target.
	stopAction(pageMove.get());
	pageMove = runAction(moveTo(kPageMoveDuration * pageMoveDurationScale, target));
	// Told as soon as the move starts, not when the grid arrives.
	if (delegate)
		delegate->scrollDidFinishedWithCurrentPage(currentPage);
}

MenuItem* SlidingMenuGrid::GetItemWithinTouch(const Touch* touch) const {
	for (const Ref<Node>& item : itemsMenu->children())
		if (item->containsWorldPoint(touch->location))
			return dynamic_cast<MenuItem*>(item.get());
	return nullptr;
}

bool SlidingMenuGrid::TouchBegan(const Touch* touch, const TouchEvent* /*event*/) {
	if (!itemsMenu->isEnabled())
		return true; // taken from whatever lies behind, and left alone: another finger drags
	// A finger gets here while an earlier one rests, and takes over from it. The old drag has to
	// be ended before the new finger is noted, because letGo sets touchState to 0.
	cancelDrag();
	finger = touch->id;
	touchState = 1;
	// Measured in the parent's space, since the grid's own space moves along with the drag.
	touchStartPoint = parent()->toNodeSpace(touch->location);
	steadyDelta = 0.0f;
	selectedItem = GetItemWithinTouch(touch);
	if (selectedItem && selectedItem->isEnabled())
		selectedItem->setSelected(true);
	return true;
}

void SlidingMenuGrid::TouchMoved(const Touch* touch, const TouchEvent* event) {
	if (!isTracked(touch))
		return;
	if (selectedItem) {
		// The press holds while the finger is over an item. Once it has left them it can't press
		// any more, and its next moves drag the grid, measured from where it first came down.
		if (GetItemWithinTouch(touch))
			return;
		if (selectedItem->isEnabled())
			selectedItem->setSelected(false);
		selectedItem = nullptr;
		return;
	}
	if (delegate)
		delegate->touchMovedWithTouchAndEvent(touch, event);
	touchCurrentPoint = parent()->toNodeSpace(touch->location);
	const Vec2 way = touchCurrentPoint - touchStartPoint;
	moveDelta = verticalPaging ? way.y : way.x;
	switchItemsOffWhileDragging();
	if (!isMoving) {
		isMoving = true; // the first step only takes hold
		return;
	}
	stopAction(pageMove.get());
	setPosition(GetPositionOfCurrentPageWithOffset(moveDelta));
}

/// So that other fingers press nothing then, and what they hold already is let go.
void SlidingMenuGrid::switchItemsOffWhileDragging() {
	// Compared with the last noted place, not with the start: with a dead zone of 10, a drag noted
	// at 12 is noted again at 23 but not at 20. After a rest the menu is enabled again, and
	// TouchBegan then accepts another finger.
	if (std::abs(moveDelta - steadyDelta) <= swipeDeadZone)
		return; // it rests, or trembles
	steadyDelta = moveDelta;
	itemsMenu->setEnabled(false);
	scheduleOnce("rest", kRestDuration, [this] { itemsMenu->setEnabled(true); });
}

void SlidingMenuGrid::TouchEnded(const Touch* touch, const TouchEvent* /*event*/) {
	if (!isTracked(touch))
		return;
	letGo();
	if (isMoving) {
		isMoving = false;
		turnPage();
		return;
	}
	if (!selectedItem || !selectedItem->isEnabled())
		return;
	// Activating the item may change selectedItem or drop the item from the grid, so a reference
	// of its own keeps it alive until the call returns.
	const Ref<MenuItem> pressed = selectedItem;
	pressed->setSelected(false);
	pressed->activate();
}

/// Ends a drag: on to the next page, back to this one, or nowhere after a tiny one.
void SlidingMenuGrid::turnPage() {
	// With a single page even a tiny drag goes on, and gotoPage brings the grid back to that page.
	if (pageCount == 0 || (pageCount > 1 && std::abs(moveDelta) <= swipeDeadZone))
		return;
	// Dragging left, or up with vertical paging, leads on. From page 0 a sideways drag of -50
	// gives step 1 and gotoPage(2), so currentPage becomes 1; a drag of 50 gives gotoPage(0),
	// which is held to the first page.
	const int step = (moveDelta > 0.0f) == verticalPaging ? 1 : -1;
	gotoPage(currentPage + 1 + step);
}

void SlidingMenuGrid::TouchCancelled(const Touch* touch, const TouchEvent* /*event*/) {
	if (isTracked(touch))
		cancelDrag();
}

/// Back to the page from which the finger came.
void SlidingMenuGrid::cancelDrag() {
	letGo();
	if (selectedItem)
		selectedItem->setSelected(false);
	selectedItem = nullptr;
	// Only a drag has shifted the grid; a press that is cancelled leaves it where it is.
	if (isMoving)
		moveToCurrentPage();
}

void SlidingMenuGrid::letGo() {
	touchState = 0;
	itemsMenu->setEnabled(true);
}
