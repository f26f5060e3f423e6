#pragma once

#include "engine/input/EventDispatcher.h"
#include "engine/ui/Widget.h"

#include <functional>
#include <optional>
#include <vector>

namespace engine {

/// A row of widgets that a finger drags along, and of which it selects one by a tap. What reaches beyond the
/// list's size is cut off and can't be touched. A drag never selects. Of several fingers the last to come has
/// the list. Items that don't fill the list stand in its middle.
class ListView : public Widget {
public:
	enum class ItemEvent { TouchBegan = 0, Selected = 1 };
	using ItemCallback = std::function<void(ListView* sender, ItemEvent event)>;

	ListView();
	static Ref<ListView> create() { return makeRef<ListView>(); }

	/// Whether the content may be dragged a little beyond its ends, from where it springs back.
	void setBounces(bool bounces) { bounces_ = bounces; }
	void setItemGap(float gap);
	/// Over how many units the items fade out at the left and the right edge while more of them follow there.
	void setEdgeFade(float units) { edgeFade_ = units; }
	/// Shows which part of the items is in view, at this distance from the list's lower right corner. There
	/// is no bar while all items are.
	void setScrollBar(Vec2 inset) { scrollBarInset_ = inset; }
	void setItemCallback(ItemCallback callback) { callback_ = std::move(callback); }

	void setItemModel(const Ref<Widget>& model) { model_ = model; }
	/// A copy of the item model, not yet in the list.
	Ref<Widget> cloneItemModel() const { return model_ ? model_->clone() : nullptr; }
	/// Only an item with touch enabled can be selected.
	void addItem(const Ref<Widget>& item);
	/// What is added next is shown from its beginning.
	void removeAllItems();
	const std::vector<Ref<Widget>>& items() const { return items_; }
	/// The item that the last event was about; null when there is none.
	Widget* selectedItem() const { return selected_.get(); }
	/// Whether a finger is on the list.
	bool isTouched() const { return finger_.has_value(); }

	/// Places the items now; otherwise the next step of time does.
	void layOutItems();
	/// Scrolls until the item stands at the list's left edge, as far as the content reaches. An index outside
	/// the list scrolls nothing.
	void scrollToItem(int index, float seconds = 1.0f);
	/// How far the content is moved: 0 at its start, below 0 further on.
	float scrollOffset() const { return offset_; }

	void update(float seconds) override;
	void visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) override;
	void onEnter() override;
	void onExit() override;

protected:
	void onSizeChanged() override { layoutIsDue_ = true; }

private:
	/// A scroll that runs by itself.
	struct Glide {
		float from = 0.0f;
		float to = 0.0f;
		float seconds = 0.0f;
		float elapsed = 0.0f;
	};

	bool touchBegan(const Touch& touch);
	void touchMoved(const Touch& touch);
	void touchEnded(const Touch& touch);
	void letGo();
	Ref<Widget> itemAt(Vec2 worldPoint) const;
	void tell(ItemEvent event);

	float lowestOffset() const;
	void setOffset(float offset);
	void glide(float seconds);
	void coast(float seconds);
	void drawItems(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity);
	void drawScrollBar(Renderer& renderer, const Transform& toWorld, float opacity) const;

	Ref<TouchListener> listener_;
	std::vector<Ref<Widget>> items_;
	Ref<Widget> model_;
	Ref<Widget> selected_;
	Ref<Node> content_;
	ItemCallback callback_;
	std::optional<Vec2> scrollBarInset_;
	float edgeFade_ = 0.0f;
	float gap_ = 0.0f;
	float contentWidth_ = 0.0f;
	float offset_ = 0.0f;
	float velocity_ = 0.0f;     // units a second, after a flick
	float sampled_ = 0.0f;      // the offset at the last step of time
	Glide glide_;               // over when it has elapsed
	std::optional<int> finger_; // the one that drags or taps
	bool bounces_ = false;
	bool dragged_ = false;
	bool layoutIsDue_ = false;
};

} // namespace engine
