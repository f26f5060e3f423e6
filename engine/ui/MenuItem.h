#pragma once

#include "engine/render/Sprite.h"
#include "engine/scene/Action.h"
#include "engine/scene/Node.h"
#include "engine/text/Label.h"

#include <functional>
#include <vector>

namespace engine {

/// Something to press in a `Menu`. Its callback receives the item itself. An item's anchor is its centre, and
/// its opacity is that of its pictures.
class MenuItem : public Node {
public:
	using Callback = std::function<void(MenuItem* sender)>;

	explicit MenuItem(Callback callback = {});

	bool isEnabled() const { return enabled_; }
	virtual void setEnabled(bool enabled) { enabled_ = enabled; }

	/// How the item looks under a finger.
	bool isSelected() const { return selected_; }
	virtual void setSelected(bool selected) { selected_ = selected; }
	/// What a press does: calls the callback, when the item is enabled.
	virtual void activate();
	/// Where a finger can press the item, in its own space.
	virtual Rect touchArea() const { return {{}, contentSize()}; }

private:
	Callback callback_;
	bool enabled_ = true;
	bool selected_ = false;
};

/// An item with one picture for its usual look and one for the pressed one; both may be the same node. It is
/// as large as the usual picture. The pictures are its children.
class SpriteMenuItem : public MenuItem {
public:
	SpriteMenuItem(const Ref<Node>& normal, const Ref<Node>& pressed, Callback callback);
	static Ref<SpriteMenuItem> create(const Ref<Node>& normal, const Ref<Node>& pressed, Callback callback) {
		return makeRef<SpriteMenuItem>(normal, pressed, std::move(callback));
	}
	static Ref<SpriteMenuItem> withFrames(const std::string& normal, const std::string& pressed,
	                                      Callback callback);

	Node* normalImage() const { return normal_.get(); }
	void setNormalImage(const Ref<Node>& image);
	void setPressedImage(const Ref<Node>& image);
	void setSelected(bool selected) override;

private:
	void replace(const Ref<Node>& before, const Ref<Node>& image);
	void showCurrentImage();

	Ref<Node> normal_;
	Ref<Node> pressed_;
};

/// A text to press, as large as its label. It grows a little under the finger.
class LabelMenuItem : public MenuItem {
public:
	LabelMenuItem(const Ref<Label>& label, Callback callback);
	static Ref<LabelMenuItem> create(const Ref<Label>& label, Callback callback) {
		return makeRef<LabelMenuItem>(label, std::move(callback));
	}

	Label* label() const { return label_.get(); }
	/// Lays a picture behind the text, at its place in the label's space. A finger can press all of it.
	void setPlate(const Ref<Node>& plate);
	void setSelected(bool selected) override;
	Rect touchArea() const override;

protected:
	void measure() const override;

private:
	Ref<Label> label_;
	Ref<Node> plate_;
	Ref<Action> growing_;
	float usualScale_ = 1.0f;
};

/// Shows one of several items; a press goes on to the next one, then calls the callback.
class ToggleMenuItem : public MenuItem {
public:
	ToggleMenuItem(std::vector<Ref<MenuItem>> items, Callback callback);
	static Ref<ToggleMenuItem> create(std::vector<Ref<MenuItem>> items, Callback callback) {
		return makeRef<ToggleMenuItem>(std::move(items), std::move(callback));
	}

	int selectedIndex() const { return selectedIndex_; }
	void setSelectedIndex(int index);
	/// Null when the toggle has no items.
	MenuItem* selectedItem() const {
		return items_.empty() ? nullptr : items_[static_cast<std::size_t>(selectedIndex_)].get();
	}
	void setSelected(bool selected) override;
	void activate() override;

private:
	std::vector<Ref<MenuItem>> items_;
	int selectedIndex_ = 0;
};

} // namespace engine
