#pragma once

#include "engine/render/Sprite.h"
#include "engine/ui/Widget.h"

#include <functional>
#include <vector>

namespace engine {

/// A row (or column) of widgets that a finger drags along, and of which it selects one by a tap. What reaches beyond
/// the list's size is cut off. A drag never selects.
class ListView : public Widget {
public:
	enum class Direction { Horizontal, Vertical };
	enum class ItemEvent { TouchBegan = 0, Selected = 1 };
	using ItemCallback = std::function<void(ListView* sender, ItemEvent event)>;

	ListView();
	static Ref<ListView> create() { return makeRef<ListView>(); }

	void setDirection(Direction direction);
	/// Whether the content may be dragged a little beyond its ends, from where it springs back.
	void setBounces(bool bounces) { bounces_ = bounces; }
	void setItemGap(float gap);
	void setItemCallback(ItemCallback callback) { callback_ = std::move(callback); }

	void setItemModel(const Ref<Widget>& model) { model_ = model; }
	/// A copy of the item model, not yet in the list.
	Ref<Widget> cloneItemModel() const { return model_ ? model_->clone() : nullptr; }
	void addItem(const Ref<Widget>& item);
	void removeAllItems();
	const std::vector<Ref<Widget>>& items() const { return items_; }
	/// The item that the last event was about; null when there is none.
	Widget* selectedItem() const { return selected_.get(); }
	/// Whether a finger is on the list.
	bool isTouched() const { return touched_; }

	/// Places the items now; otherwise the next step of time does.
	void layOutItems();
	/// Scrolls until the share `itemAnchor` of the item lies at the share `viewAnchor` of the list, as far as the content
	/// reaches. An index outside the list scrolls nothing.
	void scrollToItem(int index, Vec2 viewAnchor, Vec2 itemAnchor, float seconds = 1.0f);
	float scrollOffset() const { return offset_; }
	bool isScrollable() const;

	void update(float seconds) override;
	void visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) override;

protected:
	void onSizeChanged() override;

private:
	Widget* itemAt(Vec2 worldPoint) const;
	void setOffset(float offset);
	float lowestOffset() const;

	std::vector<Ref<Widget>> items_;
	Ref<Widget> model_;
	Ref<Widget> selected_;
	Ref<Node> content_;
	ItemCallback callback_;
	Direction direction_ = Direction::Horizontal;
	float gap_ = 0.0f;
	float offset_ = 0.0f;   // how far the content is moved, 0 at its start
	float velocity_ = 0.0f; // units a second, after a flick
	float contentLength_ = 0.0f;
	bool bounces_ = false;
	bool touched_ = false;
	bool dragged_ = false;
	bool layoutIsDue_ = false;
};

} // namespace engine
