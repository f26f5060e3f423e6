#pragma once

#include "engine/render/Sprite.h"

/// The row of dots under a paged grid: an empty one a page, and a filled one over that of the current page.
class PageControl : public engine::Node {
public:
	/// Makes the filled dot, which shows once there are pages.
	bool init();

	void setNumberOfPages(int count);
	/// Counted from 0. A page that doesn't exist is ignored.
	void setCurrentPage(int page);
	/// Whether the dots are hidden while there is exactly one page.
	void setHidesForSinglePage(bool hides);

	void updateVisibility();
	void updateCurrentPageDisplay();
	/// The control's size for that many pages. It counts one dot's width a page, though dots lie two apart.
	engine::Size sizeForNumberOfPages(int count) const;

private:
	int currentPage = 0;
	int numberOfPages = 0;
	bool hidesForSinglePage = false;
	engine::Ref<engine::Sprite> currentPageIndicator;
};
