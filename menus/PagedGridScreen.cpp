#include "menus/PagedGridScreen.h"

#include "app/GameSoundManager.h"
#include "app/Scenery.h"
#include "engine/core/Log.h"
#include "engine/scene/Director.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/ScreenParts.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kColumns = 5;
constexpr int kRows = 2;
constexpr float kSpacing = 1.15f;       // moon widths from one moon to the next
constexpr float kRoomAboveGrid = 64.0f; // units, for title and prompt; below it, as much for dots and arrows
constexpr float kSmallestScale = 0.25f; // of a moon that a finger still finds
constexpr int kGridZ = 521;
constexpr int kGridTag = 100;

constexpr float kDotsY = 50.0f;
constexpr int kArrowZ = 522;
constexpr float kHomeButtonRest = 2.25f; // seconds between two wobbles
constexpr float kFadeSeconds = 1.0f;

Size moonSize() {
	return Sprite::withFrame("grid_white_moon.png")->contentSize();
}

/// Of moons in their full size, with as much room beside them as between them.
Size gridSize() {
	const Size moon = moonSize();
	return {moon.width * kSpacing * kColumns, moon.height * (kSpacing * (kRows - 1) + 1.0f)};
}

/// On a small screen moons shrink, so that they leave room for what lies around them.
float moonScale() {
	const Size visible = Director::get().visibleRect().size;
	const float fit = std::min(visible.width / gridSize().width,
	                           (visible.height - 2.0f * kRoomAboveGrid) / gridSize().height);
	return std::clamp(fit, kSmallestScale, 1.0f);
}

/// Where the upper row's moons end.
float gridTop() {
	return Director::get().visibleRect().centre().y + gridSize().height * moonScale() * 0.5f;
}

Ref<PageControl> dotsFor(std::size_t itemCount) {
	constexpr int kPerPage = kColumns * kRows;
	const int pages = (static_cast<int>(itemCount) + kPerPage - 1) / kPerPage;
	auto dots = makeRef<PageControl>();
	dots->init();
	dots->setHidesForSinglePage(true);
	dots->setNumberOfPages(std::max(pages, 1));
	dots->setAnchor(0.5f, 0.5f);
	dots->setPosition(Director::get().visibleRect().size.width * 0.5f, kDotsY);
	return dots;
}

void addArrow(Node* screen, const std::string& frame, Vec2 anchor, float x, MenuItem::Callback callback) {
	const Ref<MenuItem> arrow = SpriteMenuItem::withFrames(frame, frame, std::move(callback));
	arrow->setAnchor(anchor);
	arrow->setPosition(x, Director::get().visibleRect().minY());
	const Ref<Menu> menu = Menu::create({arrow});
	menu->setPosition(0.0f, 0.0f);
	screen->addChild(menu, kArrowZ);
}

} // namespace

bool PagedGridScreen::init() {
	if (!Layer::init())
		return false;
	MenuItem* home = menus::addHomeButton(this, [this](MenuItem* sender) { btnHomeCallback(sender); });
	const float lowest = gridTop() + home->contentSize().height * 0.5f; // on a low screen it keeps clear
	home->setPosition(home->position().x, std::max(home->position().y, lowest));
	home->runAction(menus::wobble(kHomeButtonRest));
	scenery::addBackground(this);

	const Ref<Label> alert = menus::alertLabel(60.0f, 0.0f);
	addChild(alert, 0);
	alertLabel = alert.get();
	return true;
}

void PagedGridScreen::addGrid(const std::vector<Ref<MenuItem>>& items) {
	const Size visible = Director::get().visibleRect().size;
	const float scale = moonScale();
	const Size spacing = moonSize() * kSpacing * scale;
	for (const Ref<MenuItem>& item : items)
		item->setScale(item->scaleX() * scale, item->scaleY() * scale);
	const Ref<SlidingMenuGrid> grid = SlidingMenuGrid::createWithArray(
		items, kColumns, kRows, visible.centre(), {spacing.width, spacing.height}, false);
	grid->setTag(kGridTag);
	grid->setDelegate(this);
	addChild(grid, kGridZ);
	slidingGrid = grid.get();

	const Ref<PageControl> dots = dotsFor(items.size());
	addChild(dots, 0);
	pageControl = dots.get();

	const float inset = 2.0f * Sprite::withFrame("btn_backward.png")->contentSize().width;
	addArrow(this, "btn_backward.png", {0.0f, 0.0f}, inset,
	         [this](MenuItem* sender) { btnLeftCallBack(sender); });
	addArrow(this, "btn_forward.png", {1.0f, 0.0f}, visible.width - inset,
	         [this](MenuItem* sender) { btnRightCallBack(sender); });
}

void PagedGridScreen::btnHomeCallback(MenuItem* /*sender*/) {
	Director::get().replaceScene(GameHomeAutomatedScene::createScene(), Transition::Fade, kFadeSeconds);
}

// The grid counts the pages that it goes to from 1, and the one that it is on from 0.

void PagedGridScreen::btnLeftCallBack(MenuItem* /*sender*/) {
	slidingGrid->gotoPage(slidingGrid->getCurrentPage());
	GameSoundManager::getInstance()->playButtonClickSoundEffect();
}

void PagedGridScreen::btnRightCallBack(MenuItem* /*sender*/) {
	slidingGrid->gotoPage(slidingGrid->getCurrentPage() + 2);
	GameSoundManager::getInstance()->playButtonClickSoundEffect();
}

void PagedGridScreen::scrollDidFinishedWithCurrentPage(int page) {
	pageControl->setCurrentPage(page);
	log("Page control page changed %d", slidingGrid->getCurrentPage());
}

void PagedGridScreen::menuItemCallback(MenuItem* sender) {
	log("button clicked %d", sender->tag());
}

void PagedGridScreen::showAndHideAlertLabelWithText(const std::string& text) {
	menus::glideAlert(alertLabel, text);
}
