#pragma once

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Layer.h"
#include "engine/ui/MenuItem.h"

#include <optional>
#include <vector>

namespace engine {

/// Lets a finger press menu items: the visible, enabled item under it looks pressed, the look follows the
/// finger from item to item, and the item under it when it lifts is activated. A touch that begins on an item
/// belongs to the menu alone. Of several fingers the last to come presses, so that one that only rests on an
/// item is in nobody's way. Items are placed around the menu's position, which is the window's centre at
/// first; the menu's opacity is theirs.
class Menu : public Layer {
public:
	Menu();
	static Ref<Menu> create(const std::vector<Ref<MenuItem>>& items = {});

	/// Stacks the visible items from top to bottom, `gap` apart, centred on the menu's position.
	void alignVertically(float gap);
	/// Sets them in a row from left to right, `gap` apart, centred on the menu's position.
	void alignHorizontally(float gap);

	bool isEnabled() const { return enabled_; }
	/// A menu that is disabled also lets go.
	void setEnabled(bool enabled);
	/// The finger that presses does nothing any more when it lifts.
	void letGo();

	void onEnter() override;
	void onExit() override;

private:
	std::vector<MenuItem*> visibleItems() const;
	MenuItem* itemAt(Vec2 worldPoint) const;
	bool touchBegan(const Touch& touch);
	void touchEnded(const Touch& touch);
	void select(MenuItem* item);

	Ref<TouchListener> listener_;
	Ref<MenuItem> selected_;
	std::optional<int> finger_; // the one that presses
	bool enabled_ = true;
};

} // namespace engine
