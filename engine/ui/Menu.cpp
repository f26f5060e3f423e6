/*
 * Turns touches into presses of the menu's child items. One finger is followed from began to ended
 * or cancelled, and select moves the pressed look to whatever item lies under it. Lifting the
 * finger clears that state first and then activates the item. The align methods place the visible
 * items around the menu's origin.
 */
#include "engine/ui/Menu.h"

#include "engine/scene/Director.h"

namespace engine {

Menu::Menu() : listener_(makeRef<TouchListener>()) {
	setPosition(Director::get().windowSize().centre());
	setCascadesOpacity(true);

	listener_->swallowsTouches = true;
	listener_->began = [this](const Touch& touch, const TouchEvent&) { return touchBegan(touch); };
	listener_->moved = [this](const Touch& touch, const TouchEvent&) {
		// A finger that has lost the menu to a later one is ignored. Off all items, itemAt gives
		// null and the look is cleared.
		if (finger_ == touch.id)
			select(itemAt(touch.location));
	};
	listener_->ended = [this](const Touch& touch, const TouchEvent&) { touchEnded(touch); };
	listener_->cancelled = [this](const Touch& touch, const TouchEvent&) {
		if (finger_ == touch.id)
			letGo();
	};
}

Ref<Menu> Menu::create(const std::vector<Ref<MenuItem>>& items) {
	auto menu = makeRef<Menu>();
	for (const Ref<MenuItem>& item : items)
		menu->addChild(item);
	return menu;
}

void Menu::setEnabled(bool enabled) {
	enabled_ = enabled;
	if (!enabled)
		letGo();
}

void Menu::onEnter() {
	EventDispatcher::get().addListener(listener_, this);
	Layer::onEnter();
}

void Menu::onExit() {
	EventDispatcher::get().removeListener(listener_.get());
	Layer::onExit();
	letGo();
}

std::vector<MenuItem*> Menu::visibleItems() const {
	std::vector<MenuItem*> items;
	for (const Ref<Node>& child : children())
		if (auto* item = dynamic_cast<MenuItem*>(child.get()); item && item->isVisible())
			items.push_back(item);
	return items;
}

void Menu::alignVertically(float gap) {
	const std::vector<MenuItem*> items = visibleItems();
	// Starting at minus one gap leaves out the one after the last item. Two items of 40 with a gap
	// of 10 make 90, so their centres lie at 25 and -25.
	float height = -gap;
	for (const MenuItem* item : items)
		height += item->boundingBox().size.height + gap;
	float top = height / 2.0f;
	for (MenuItem* item : items) {
		const float itemHeight = item->boundingBox().size.height;
		item->setPosition(0.0f, top - itemHeight / 2.0f);
		top -= itemHeight + gap;
	}
}

void Menu::alignHorizontally(float gap) {
	const std::vector<MenuItem*> items = visibleItems();
	float width = -gap;
	for (const MenuItem* item : items)
		width += item->boundingBox().size.width + gap;
	// Widths of 60 and 40 with a gap of 20 make 120: the row starts at -60, with centres at -30
	// and 40.
	float left = -width / 2.0f;
	for (MenuItem* item : items) {
		const float itemWidth = item->boundingBox().size.width;
		item->setPosition(left + itemWidth / 2.0f, 0.0f);
		left += itemWidth + gap;
	}
}

/// The topmost item that a finger can press there.
MenuItem* Menu::itemAt(Vec2 worldPoint) const {
	for (auto child = children().rbegin(); child != children().rend(); ++child)
		if (auto* item = dynamic_cast<MenuItem*>(child->get());
		    item && item->isVisible() && item->isEnabled() &&
		    item->touchArea().contains(item->toNodeSpace(worldPoint)))
			return item;
	return nullptr;
}

bool Menu::touchBegan(const Touch& touch) {
	MenuItem* item = enabled_ && isVisibleInTree() ? itemAt(touch.location) : nullptr;
	// A touch beside the items is not claimed, so others can have it.
	if (!item)
		return false;
	finger_ = touch.id;
	select(item);
	return true;
}

void Menu::touchEnded(const Touch& touch) {
	if (finger_ != touch.id)
		return;
	// The reference keeps the item alive should the callback remove it from the menu. letGo comes
	// first, so that the callback finds the menu without a finger or a selected item.
	const Ref<MenuItem> pressed = itemAt(touch.location);
	letGo();
	// A menu that was hidden while the finger was down activates nothing.
	if (pressed && enabled_ && isVisibleInTree())
		pressed->activate();
}

void Menu::select(MenuItem* item) {
	if (selected_ == item)
		return;
	if (selected_)
		selected_->setSelected(false);
	selected_ = item;
	if (selected_)
		selected_->setSelected(true);
}

void Menu::letGo() {
	finger_ = std::nullopt;
	select(nullptr);
}

} // namespace engine
