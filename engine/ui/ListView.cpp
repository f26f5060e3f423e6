/*
 * Scrolls a row of widgets sideways by moving one content node, whose x position is the scroll
 * offset. Touches choose an item or drag the offset, and each update first does any layout that is
 * due. It then measures the finger's speed, advances a glide or lets the content coast, in that
 * order of precedence. Changes to the offset go through setOffset, which keeps it within the ends
 * unless bouncing is on.
 */
#include "engine/ui/ListView.h"

#include "engine/render/Renderer.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float kDragDistance = 10.0f; // units that a finger may slip during a tap
constexpr float kFriction = 3.0f;      // share of the speed lost a second while the content coasts
constexpr float kSpringBack = 12.0f;   // share of the way back made a second, beyond an end
constexpr float kResistance = 0.4f;    // how much of a drag counts beyond an end
constexpr float kSpeedMemory = 0.05f;  // seconds over which the finger's speed is measured
constexpr float kSlowest = 5.0f;       // units a second; slower content stands still
constexpr float kScrollBarHeight = 4.0f;
constexpr float kScrollBarOpacity = 0.5f;

} // namespace

ListView::ListView() : listener_(makeRef<TouchListener>()), content_(Node::create()) {
	addChild(content_);
	scheduleUpdate();
	listener_->swallowsTouches = true;
	listener_->began = [this](const Touch& touch, const TouchEvent&) { return touchBegan(touch); };
	listener_->moved = [this](const Touch& touch, const TouchEvent&) { touchMoved(touch); };
	listener_->ended = [this](const Touch& touch, const TouchEvent&) { touchEnded(touch); };
	listener_->cancelled = [this](const Touch& touch, const TouchEvent&) {
		if (finger_ == touch.id)
			letGo();
	};
}

void ListView::onEnter() {
	EventDispatcher::get().addListener(listener_, this);
	Widget::onEnter();
}

void ListView::onExit() {
	EventDispatcher::get().removeListener(listener_.get());
	// Otherwise the item would still look pressed and the finger count as down when the list is
	// entered again.
	letGo();
	Widget::onExit();
}

void ListView::setItemGap(float gap) {
	gap_ = gap;
	layoutIsDue_ = true;
}

void ListView::addItem(const Ref<Widget>& item) {
	if (!item)
		return;
	items_.push_back(item);
	content_->addChild(item);
	layoutIsDue_ = true;
}

void ListView::removeAllItems() {
	selected_ = nullptr;
	items_.clear();
	content_->removeAllChildren();
	layoutIsDue_ = true;
	velocity_ = 0.0f;
	glide_ = {};
	// contentWidth_ is still the old one here, but 0 is within the ends for any width.
	setOffset(0.0f);
}

void ListView::layOutItems() {
	layoutIsDue_ = false;
	// There is one gap fewer than items. An empty list is handled apart because its unsigned size
	// minus one would wrap around.
	contentWidth_ = items_.empty() ? 0.0f : gap_ * static_cast<float>(items_.size() - 1);
	for (const Ref<Widget>& item : items_)
		contentWidth_ += item->boundingBox().size.width;

	const Size size = contentSize();
	// Content of 200 in a list of 300 starts at 50; content wider than the list starts at 0.
	float x = std::max(size.width - contentWidth_, 0.0f) * 0.5f;
	for (const Ref<Widget>& item : items_) {
		const Rect box = item->boundingBox();
		const Vec2 corner(x, (size.height - box.size.height) * 0.5f);
		// Moves the item by the distance its box is off, so its anchor doesn't matter: with the
		// position at 50, the box at 30 and the corner at 0, it goes to 20.
		item->setPosition(item->position() + corner - box.origin);
		x += box.size.width + gap_;
	}
	// The content may have become shorter than the offset allows.
	setOffset(std::clamp(offset_, lowestOffset(), 0.0f));
}

float ListView::lowestOffset() const {
	// A list of 300 with content of 500 can go down to -200. Content that fits gives 0, so it
	// can't scroll.
	return std::min(contentSize().width - contentWidth_, 0.0f);
}

void ListView::setOffset(float offset) {
	if (!bounces_)
		offset = std::clamp(offset, lowestOffset(), 0.0f);
	offset_ = offset;
	content_->setPosition(offset, 0.0f);
}

void ListView::scrollToItem(int index, float seconds) {
	// A finger on the list has precedence, so the call is dropped while one is down.
	if (index < 0 || index >= static_cast<int>(items_.size()) || finger_)
		return;
	// The target is read from the item's box, which is right only after the layout.
	if (layoutIsDue_)
		layOutItems();
	const float target = -items_[static_cast<std::size_t>(index)]->boundingBox().minX();
	velocity_ = 0.0f;
	// With a lowest offset of -200, an item at 250 gets -200 instead of -250. A glide of no length
	// would never run in update, so its end is set at once below.
	glide_ = {offset_, std::clamp(target, lowestOffset(), 0.0f), std::max(seconds, 0.0f), 0.0f};
	if (glide_.seconds == 0.0f)
		setOffset(glide_.to);
}

void ListView::update(float seconds) {
	if (layoutIsDue_)
		layOutItems();
	if (finger_) {
		// Each step moves the speed part of the way to the newly measured one: a quarter for a
		// step of 0.0125 seconds, all of it from 0.05 on. This evens out jerky touches.
		const float memory = std::min(seconds / kSpeedMemory, 1.0f);
		if (seconds > 0.0f)
			velocity_ += ((offset_ - sampled_) / seconds - velocity_) * memory;
	} else if (glide_.elapsed < glide_.seconds) {
		glide(seconds);
	} else {
		coast(seconds);
	}
	sampled_ = offset_;
}

void ListView::glide(float seconds) {
	glide_.elapsed = std::min(glide_.elapsed + seconds, glide_.seconds);
	// The cube makes the glide start fast and end gently. From 0 to -200, half the time leaves an
	// eighth of the way, so the offset is -175. The length can't be 0 here, as update calls this
	// only while time remains.
	const float left = 1.0f - glide_.elapsed / glide_.seconds;
	setOffset(glide_.to + (glide_.from - glide_.to) * left * left * left);
}

/// Content that a flick has set in motion runs out, and comes back from beyond its ends.
void ListView::coast(float seconds) {
	// The nearest offset within the ends, which is the offset itself unless the content is beyond
	// one.
	const float end = std::clamp(offset_, lowestOffset(), 0.0f);
	if (offset_ == end && velocity_ == 0.0f)
		return;
	const float friction = offset_ == end ? kFriction : kSpringBack;
	float offset = offset_ + velocity_ * seconds;
	// The exponential makes the speed fade equally over a second, however many steps it is cut
	// into.
	velocity_ *= std::exp(-friction * seconds);
	if (offset_ != end)
		offset += (end - offset) * (1.0f - std::exp(-kSpringBack * seconds));
	if (std::abs(velocity_) < kSlowest) {
		velocity_ = 0.0f;
		// The way back shrinks by a share each step and would not quite reach the end by itself.
		if (std::abs(offset - end) < 0.5f)
			offset = end;
	}
	setOffset(offset);
}

Ref<Widget> ListView::itemAt(Vec2 worldPoint) const {
	for (const Ref<Widget>& item : items_)
		if (item->isTouchEnabled() && item->isVisible() && item->containsWorldPoint(worldPoint))
			return item;
	return nullptr;
}

void ListView::tell(ItemEvent event) {
	if (!selected_ || !callback_)
		return;
	const ItemCallback callback = callback_; // it may be replaced while it runs
	callback(this, event);
}

bool ListView::touchBegan(const Touch& touch) {
	// Any point within the list will do, even between items, so that a drag can begin there.
	if (items_.empty() || !isVisibleInTree() || !containsWorldPoint(touch.location))
		return false;
	letGo(); // a finger that only rests gives way
	finger_ = touch.id;
	dragged_ = false;
	sampled_ = offset_;
	// letGo has stopped the coasting; this stops a glide as well.
	glide_ = {};
	selected_ = itemAt(touch.location);
	if (selected_)
		selected_->setPressed(true);
	tell(ItemEvent::TouchBegan);
	return true;
}

void ListView::touchMoved(const Touch& touch) {
	if (finger_ != touch.id)
		return;
	// Once a drag, the touch stays one, even if the finger comes back to where it started.
	if (!dragged_ && touch.location.distanceTo(touch.start) > kDragDistance) {
		dragged_ = true;
		if (selected_)
			selected_->setPressed(false);
	}
	if (!dragged_)
		return;
	// Measured in the list's own space, so the content keeps up with the finger when the list is
	// scaled.
	const float step = toNodeSpace(touch.location).x - toNodeSpace(touch.previous).x;
	const bool isBeyondAnEnd = offset_ > 0.0f || offset_ < lowestOffset();
	setOffset(offset_ + step * (isBeyondAnEnd ? kResistance : 1.0f));
}

void ListView::touchEnded(const Touch& touch) {
	if (finger_ != touch.id)
		return;
	// Given up before the callback runs, so that the callback can call scrollToItem. After a drag
	// the speed is kept, and coast goes on with it.
	finger_ = std::nullopt;
	if (dragged_)
		return;
	velocity_ = 0.0f;
	if (selected_)
		selected_->setPressed(false);
	tell(ItemEvent::Selected);
}

// Sends no event, so a cancelled touch selects nothing; selected_ stays as it was.
void ListView::letGo() {
	if (finger_ && selected_)
		selected_->setPressed(false);
	finger_ = std::nullopt;
	velocity_ = 0.0f;
}

void ListView::visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) {
	if (!isVisible() || contentSize().isEmpty())
		return;
	const Transform toWorld = parentToWorld * transformToParent();
	renderer.pushClip(Rect({}, contentSize()), toWorld);
	drawItems(renderer, parentToWorld, inheritedOpacity);
	// Drawn after the fade has ended, so the bar isn't faded, but still within the clip.
	drawScrollBar(renderer, toWorld, inheritedOpacity);
	renderer.popClip();
}

void ListView::drawItems(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) {
	// The fade grows with what is hidden: at an offset of -10 a fade of 40 is only 10 wide on the
	// left, and at the start there is none.
	const float hiddenBefore = std::clamp(-offset_, 0.0f, edgeFade_);
	const float hiddenAfter = std::clamp(offset_ - lowestOffset(), 0.0f, edgeFade_);
	const bool fades = hiddenBefore + hiddenAfter > 0.0f;
	if (fades) {
		const Vec2 corner = parentToWorld.apply(boundingBox().origin);
		renderer.beginFade({corner, contentSize()}, hiddenBefore, hiddenAfter);
	}
	Widget::visit(renderer, parentToWorld, inheritedOpacity);
	if (fades)
		renderer.endFade();
}

void ListView::drawScrollBar(Renderer& renderer, const Transform& toWorld, float opacity) const {
	const float width = contentSize().width;
	if (!scrollBarInset_ || contentWidth_ <= width)
		return;
	// A list of 300 with an inset of 10 and content of 560 gives 0.5: the bar is 150 long and runs
	// from 10 to 140, so that it ends 10 before the right edge.
	const float scale = (width - 2.0f * scrollBarInset_->x) / contentWidth_;
	const float start = scrollBarInset_->x + std::clamp(-offset_, 0.0f, contentWidth_ - width) * scale;
	const Rect bar(start, scrollBarInset_->y, width * scale, kScrollBarHeight);
	renderer.drawRect(nullptr, bar, Rect(), toWorld, kWhite, opacity * kScrollBarOpacity);
}

} // namespace engine
