/*
 * Keeps a node's tree links, works out its matrices and passes entering, leaving, clean-up and
 * drawing on to its children. A parent owns its children through `children_`, while `parent_` is a
 * bare pointer that has to be cleared when the two part. `addChild` keeps `children_` sorted by
 * `zOrder_`, and `visit` depends on that. Work over time goes to a `NodeTimeline` made on first
 * need, which is enlisted while `running_` is true. A removed node gets `onExit` first, if it
 * runs, and then `cleanUp`.
 */
#include "engine/scene/Node.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Action.h"
#include "engine/scene/NodeTimeline.h"

namespace engine {

namespace {

constexpr float kRadiansPerDegree = static_cast<float>(M_PI) / 180.0f;

bool isBelow(const Node* node, const Node* ancestor) {
	while (node && node != ancestor)
		node = node->parent();
	return node != nullptr;
}

} // namespace

int Node::count_ = 0;

Node::Node() {
	++count_;
}

Node::~Node() {
	--count_;
	if (hasListeners_)
		EventDispatcher::get().removeListenersOf(this);
	for (const Ref<Node>& child : children_) {
		child->parent_ = nullptr;
		// Someone else still holds this child, so it outlives its parent and its actions have to
		// be ended here. Otherwise it dies with `children_`, and its own destructor sees to its
		// listeners and timeline.
		if (child->referenceCount() > 1)
			child->cleanUp();
	}
}

void Node::addChild(const Ref<Node>& child, int zOrder) {
	if (!child || child == this || (!child->children_.empty() && isBelow(this, child.get())))
		return;
	const Ref<Node> keptAlive = child;
	child->removeFromParent();
	child->zOrder_ = zOrder;
	child->parent_ = this;
	// From the top, as few lie above most children, and those have to move anyway.
	auto place = children_.end();
	// Stopping at an equal z-order puts the newcomer after its equals: a 0 added to 0, 0, 5 goes
	// in just before the 5.
	while (place != children_.begin() && (*std::prev(place))->zOrder_ > zOrder)
		--place;
	children_.insert(place, child);
	if (running_)
		child->onEnter();
}

void Node::removeChild(Node* child) {
	if (!child || child->parent_ != this)
		return;
	const Ref<Node> keptAlive = child;
	children_.erase(std::find(children_.begin(), children_.end(), child));
	child->parent_ = nullptr;
	if (child->running_)
		child->onExit();
	child->cleanUp();
}

void Node::removeAllChildren() {
	// The list is taken away and all parents are cleared before the first `onExit`, so a callback
	// finds this node empty and may add children again.
	const std::vector<Ref<Node>> gone = std::move(children_);
	children_.clear();
	for (const Ref<Node>& child : gone)
		child->parent_ = nullptr;
	for (const Ref<Node>& child : gone) {
		// The `onExit` of an earlier child has given this one a parent again, so it must not be
		// ended here.
		if (child->parent_)
			continue;
		if (child->running_)
			child->onExit();
		child->cleanUp();
	}
}

void Node::removeFromParent() {
	if (parent_)
		parent_->removeChild(this);
}

Node* Node::childWithTag(int tag) const {
	for (const Ref<Node>& child : children_)
		if (child->tag_ == tag)
			return child.get();
	return nullptr;
}

Node* Node::childNamed(std::string_view name) const {
	for (const Ref<Node>& child : children_)
		if (child->name() == name)
			return child.get();
	return nullptr;
}

const std::string& Node::name() const {
	static const std::string none;
	return name_ ? *name_ : none;
}

void Node::setName(std::string name) {
	name_ = name.empty() ? nullptr : std::make_unique<std::string>(std::move(name));
}

Transform Node::transformToParent() const {
	Transform result{scaleX_, 0.0f, 0.0f, scaleY_, position_.x, position_.y};
	if (rotation_ != 0.0f) {
		const float sine = std::sin(rotation_ * kRadiansPerDegree);
		const float cosine = std::cos(rotation_ * kRadiansPerDegree);
		result.a = cosine * scaleX_;
		result.b = -sine * scaleX_;
		result.c = sine * scaleY_;
		result.d = cosine * scaleY_;
	}
	if (anchor_ == Vec2())
		return result;
	const Size size = contentSize();
	const Vec2 pivot(anchor_.x * size.width, anchor_.y * size.height);
	// Shifts the origin so that the scaled and turned pivot lands on `position_`. Size 100 x 50,
	// anchor (0.5, 0.5), scale 2 and position (200, 100) give a pivot of (50, 25) and an origin at
	// (200 - 100, 100 - 50) = (100, 50).
	result.tx -= result.a * pivot.x + result.c * pivot.y;
	result.ty -= result.b * pivot.x + result.d * pivot.y;
	if (!anchorCounts_) {
		result.tx += pivot.x;
		result.ty += pivot.y;
	}
	return result;
}

Transform Node::transformToWorld() const {
	Transform result = transformToParent();
	for (const Node* node = parent_; node; node = node->parent_)
		result = node->transformToParent() * result;
	return result;
}

Rect Node::boundingBox() const {
	const Transform toParent = transformToParent();
	const Size size = contentSize();
	const Vec2 corner = toParent.apply({});
	const Vec2 across(toParent.a * size.width, toParent.b * size.width);
	const Vec2 up(toParent.c * size.height, toParent.d * size.height);
	// Negative parts of the two edge vectors pull the corner left or down. A 100 x 50 node turned
	// by 90 degrees has `across` (0, -100) and `up` (50, 0), so the box starts 100 below `corner`
	// and measures 50 x 100.
	return {corner.x + std::min(across.x, 0.0f) + std::min(up.x, 0.0f),
	        corner.y + std::min(across.y, 0.0f) + std::min(up.y, 0.0f), std::abs(across.x) + std::abs(up.x),
	        std::abs(across.y) + std::abs(up.y)};
}

bool Node::containsWorldPoint(Vec2 worldPoint) const {
	return Rect({}, contentSize()).contains(toNodeSpace(worldPoint));
}

bool Node::isVisibleInTree() const {
	const Node* node = this;
	while (node && node->visible_)
		node = node->parent_;
	return !node;
}

NodeTimeline& Node::timeline() {
	if (!timeline_)
		timeline_ = std::make_unique<NodeTimeline>(*this);
	// `stepAll` drops idle timelines from its list, so a running node has to enlist again before
	// it gets new work. `enter` does nothing if it is still there.
	if (running_)
		timeline_->enter();
	return *timeline_;
}

Action* Node::runAction(Ref<Action> action) {
	return action ? timeline().run(std::move(action)) : nullptr;
}

void Node::stopAction(Action* action) {
	if (timeline_)
		timeline_->stop(action);
}

void Node::stopAllActions() {
	if (timeline_)
		timeline_->stopAllActions();
}

int Node::runningActionCount() const {
	return timeline_ ? timeline_->actionCount() : 0;
}

void Node::scheduleOnce(std::string_view key, float delay, std::function<void()> callback) {
	timeline().schedule(key, delay, false, [callback = std::move(callback)](float) { callback(); });
}

void Node::scheduleEvery(std::string_view key, float interval, std::function<void(float)> callback) {
	timeline().schedule(key, interval, true, std::move(callback));
}

void Node::unschedule(std::string_view key) {
	if (timeline_)
		timeline_->unschedule(key);
}

void Node::scheduleUpdate() {
	timeline().scheduleUpdate();
}

void Node::onEnter() {
	running_ = true;
	if (timeline_)
		timeline_->enter();
	if (children_.empty())
		return;
	// A child that enters may add or remove others.
	const std::vector<Ref<Node>> present = children_;
	// Each child is checked again, since one before it may have stopped this node, taken the child
	// away or made it enter already.
	for (const Ref<Node>& child : present)
		if (running_ && child->parent_ == this && !child->running_)
			child->onEnter();
}

void Node::onExit() {
	running_ = false;
	if (timeline_)
		timeline_->leave();
	if (children_.empty())
		return;
	const std::vector<Ref<Node>> present = children_;
	for (const Ref<Node>& child : present)
		if (child->parent_ == this && child->running_)
			child->onExit();
}

void Node::cleanUp() {
	if (timeline_) {
		timeline_->stopAllActions();
		timeline_->unscheduleAll();
	}
	if (hasListeners_)
		EventDispatcher::get().removeListenersOf(this);
	for (std::size_t i = 0; i < children_.size(); ++i)
		children_[i]->cleanUp();
}

void Node::visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) {
	if (!visible_)
		return;
	const Transform toWorld = parentToWorld * transformToParent();
	const float opacity = inheritedOpacity * static_cast<float>(opacity_) / 255.0f;
	const float opacityBelow = cascadesOpacity_ ? opacity : inheritedOpacity;

	// One iterator serves both loops, so the sorted list is split at z-order 0 around `draw`.
	// Nothing called from here may add or remove children of this node, as that would invalidate
	// the iterator.
	auto child = children_.begin();
	for (; child != children_.end() && (*child)->zOrder_ < 0; ++child)
		if ((*child)->visible_)
			(*child)->visit(renderer, toWorld, opacityBelow);
	draw(renderer, toWorld, opacity);
	for (; child != children_.end(); ++child)
		if ((*child)->visible_)
			(*child)->visit(renderer, toWorld, opacityBelow);
}

} // namespace engine
