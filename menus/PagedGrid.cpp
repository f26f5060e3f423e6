/*
 * Builds a paged grid of menu items and the dots that show its page, both placed from the visible
 * area. The dots are made first and handed to the grid's builder, which sets their page count from
 * the number of items. The spacing and the grid's upper edge both come from the size of one moon.
 */
#include "menus/PagedGrid.h"

#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"

#include <algorithm>

using namespace engine;

namespace menus {

namespace {

constexpr int kColumns = 5;
constexpr int kRows = 2;
constexpr float kSpacing = 1.15f; // moon widths from one moon to the next
constexpr float kDotsY = 50.0f;
constexpr int kGridTag = 100;

Size moonSize() {
	return Sprite::withFrame("grid_white_moon.png")->contentSize();
}

} // namespace

Ref<PageControl> pageDots() {
	auto dots = makeRef<PageControl>();
	dots->init();
	dots->setNumberOfPages(2);
	dots->setCurrentPage(0);
	dots->setHidesForSinglePage(true);
	dots->setAnchor(0.5f, 0.5f);
	dots->setPosition(Director::get().visibleRect().size.width * 0.5f, kDotsY);
	return dots;
}

Ref<SlidingMenuGrid> pagedGrid(const std::vector<Ref<MenuItem>>& items, PageControl* dots) {
	const Size spacing = moonSize() * kSpacing;
	const Ref<SlidingMenuGrid> grid =
		SlidingMenuGrid::createWithArray(items, kColumns, kRows, Director::get().visibleRect().size.centre(),
	                                     {spacing.width, spacing.height}, false);
	grid->setTag(kGridTag);

	const int perPage = kColumns * kRows;
	// Rounds up: 11 items give (11 + 9) / 10 = 2 pages. An empty list gives 0, which is raised to
	// 1 below.
	const int pages = (static_cast<int>(items.size()) + perPage - 1) / perPage;
	dots->setNumberOfPages(std::max(pages, 1));
	dots->setCurrentPage(0);
	return grid;
}

float gridTop() {
	const float rowsAbove = static_cast<float>(kRows - 1) * 0.5f * kSpacing;
	return Director::get().visibleRect().centre().y + moonSize().height * (rowsAbove + 0.5f);
}

} // namespace menus
