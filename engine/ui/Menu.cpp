#include "engine/ui/Menu.h"

#include "engine/scene/Director.h"

namespace engine {

Menu::Menu() : listener_(makeRef<TouchListener>()) {
	setPosition(Director::get().windowSize().centre());
	setCascadesOpacity(true);

	listener_->swallowsTouches = true;
	const auto finger = std::make_shared<int>(); // better a member
	listener_->began = [this, finger](const Touch& touch, const TouchEvent&) {
		MenuItem* item = enabled_ && isVisibleInTree() ? itemAt(touch.location) : nullptr;
		if (!item || tracking_)
			return item != nullptr; // a further finger on an item does nothing, and reaches nothing below
		tracking_ = true;
		*finger = touch.id;
		select(item);
		return true;
	};
	listener_->moved = [this, finger](const Touch& touch, const TouchEvent&) {
		if (tracking_ && touch.id == *finger)
			select(itemAt(touch.location));
	};
	listener_->ended = [this, finger](const Touch& touch, const TouchEvent&) {
		if (!tracking_ || touch.id != *finger)
			return;
		const Ref<MenuItem> pressed = itemAt(touch.location);
		letGo();
		if (pressed && enabled_ && isVisibleInTree())
			pressed->activate();
	};
	listener_->cancelled = [this, finger](const Touch& touch, const TouchEvent&) {
		if (touch.id == *finger)
			letGo();
	};
}

Ref<Menu> Menu::create(const std::vector<Ref<MenuItem>>& items) {
	auto menu = makeRef<Menu>();
	for (const Ref<MenuItem>& item : items)
		menu->addChild(item);
	return menu;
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
		    item && item->isVisible() && item->isEnabled() && item->containsWorldPoint(worldPoint))
			return item;
	return nullptr;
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
	tracking_ = false;
	select(nullptr);
}

} // namespace engine
