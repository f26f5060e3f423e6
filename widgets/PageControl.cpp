/*
 * Shows a row of page dots and marks the current one. A new number of pages throws the row away
 * and builds it anew, then places the filled dot and settles whether the control is visible; a new
 * current page only moves the filled dot. init has to run first, since the row's size is read from
 * that dot.
 */
#include "widgets/PageControl.h"

using namespace engine;

namespace {

constexpr char kEmptyDot[] = "pagination_empty.png";
constexpr char kFilledDot[] = "pagination_filled.png";
constexpr int kEmptyDotZ = 1;
constexpr int kFilledDotZ = 2;

// Dots lie two widths apart, which leaves a gap of one dot between them: a dot of 10 by 8 for page
// 3 goes to (60, 4).
Vec2 placeOfDot(const Sprite& dot, int page) {
	const Size size = dot.contentSize();
	return {2.0f * size.width * static_cast<float>(page), 0.5f * size.height};
}

} // namespace

bool PageControl::init() {
	currentPage = 0;
	numberOfPages = 0;
	hidesForSinglePage = false;
	currentPageIndicator = Sprite::withFrame(kFilledDot);
	return true;
}

void PageControl::setNumberOfPages(int count) {
	if (count < 0 || count == numberOfPages)
		return;
	numberOfPages = count;
	// This takes out the filled dot too. The member reference keeps it alive, and
	// updateCurrentPageDisplay adds it again.
	removeAllChildren();
	setContentSize(sizeForNumberOfPages(count));
	for (int page = 0; page < count; ++page) {
		const Ref<Sprite> dot = Sprite::withFrame(kEmptyDot);
		dot->setPosition(placeOfDot(*dot, page));
		addChild(dot, kEmptyDotZ);
	}
	updateCurrentPageDisplay();
	updateVisibility();
}

void PageControl::setCurrentPage(int page) {
	if (page < 0 || page == currentPage || page >= numberOfPages)
		return;
	currentPage = page;
	updateCurrentPageDisplay();
}

void PageControl::setHidesForSinglePage(bool hides) {
	hidesForSinglePage = hides;
	updateVisibility();
}

void PageControl::updateVisibility() {
	setVisible(!hidesForSinglePage || numberOfPages != 1);
}

void PageControl::updateCurrentPageDisplay() {
	currentPageIndicator->setPosition(placeOfDot(*currentPageIndicator, currentPage));
	if (!currentPageIndicator->parent())
		addChild(currentPageIndicator, kFilledDotZ);
}

Size PageControl::sizeForNumberOfPages(int count) const {
	const Size dot = currentPageIndicator->contentSize();
	return {dot.width * static_cast<float>(count), dot.height};
}
