/*
 * Checks a row of page dots with a filled dot over the current page. Setting the number of pages
 * builds the row, and setting the current page moves the filled dot if that page exists. Whether
 * the control hides depends on the page count and on a setting, and a change to either takes
 * effect at once.
 */
#include "engine/files/Files.h"
#include "tests/support/Stage.h"
#include "widgets/PageControl.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

Ref<PageControl> newControl() {
	const std::string folder = "LanguageAssets/Common_Assets/letters/";
	// The sheet is added before init(), so that the dots' frames can be found by name.
	SpriteFrameCache::get().addSheet(folder + "menus_1.plist", folder + "menus_1.png");
	auto control = makeRef<PageControl>();
	control->init();
	return control;
}

} // namespace

TEST(PageControl, ShowsADotAPageAndOneOverTheCurrent) {
	Stage stage;
	const auto control = newControl();
	const Size dot = Sprite::withFrame("pagination_filled.png")->contentSize();
	ASSERT_GT(dot.width, 0.0f);
	EXPECT_TRUE(control->children().empty());

	control->setNumberOfPages(3);
	ASSERT_EQ(control->children().size(), 4u);
	EXPECT_EQ(control->contentSize(), Size(3.0f * dot.width, dot.height));
	const Ref<Node> filled = control->children().back();
	EXPECT_EQ(filled->zOrder(), 2);
	EXPECT_EQ(filled->position(), Vec2(0.0f, 0.5f * dot.height));

	struct Case {
		int page, shown;
	};
	// The cases share one control, so their order matters. Of three pages, 3 and -1 do not exist
	// and leave the dot on page 2. Dots are two widths apart, so page 2 is at four widths.
	for (const Case& c : {Case{2, 2}, Case{3, 2}, Case{-1, 2}, Case{1, 1}}) {
		control->setCurrentPage(c.page);
		EXPECT_EQ(filled->position().x, 2.0f * dot.width * static_cast<float>(c.shown)) << c.page;
	}
	control->setNumberOfPages(1);
	EXPECT_EQ(filled->position().x, 2.0f * dot.width) << "the current page stays";
	EXPECT_EQ(filled->parent(), control.get());
}

TEST(PageControl, HidesForASinglePage) {
	Stage stage;
	const auto control = newControl();
	control->setHidesForSinglePage(true);
	EXPECT_TRUE(control->isVisible());
	control->setNumberOfPages(1);
	EXPECT_FALSE(control->isVisible());
	// Only a count of exactly one hides the control; zero does not.
	control->setNumberOfPages(0);
	EXPECT_TRUE(control->isVisible());
	control->setNumberOfPages(1);
	control->setHidesForSinglePage(false);
	EXPECT_TRUE(control->isVisible());
}
