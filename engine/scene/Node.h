#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Geometry.h"
#include "engine/core/Pool.h"
#include "engine/core/RefCounted.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Action;
class NodeTimeline;
class Renderer;

/// One thing on the screen, with others attached to it. A node has a place, a size, a turn and a scale in its
/// parent's space; its children move with it. Actions and scheduled calls of a node run only while it is part
/// of a running scene, and end for good when it is removed.
class Node : public RefCounted {
public:
	static constexpr int kNoTag = -1;

	Node();
	~Node() override;
	static Ref<Node> create() { return makeRef<Node>(); }
	/// How many nodes there are in the whole program, on the screen or
	/// not. It settles when none is kept in vain.
	static int count() { return count_; }

	/// A letter has nodes by the thousand, so their memory is kept for the next one's.
	static void* operator new(std::size_t size) { return takeFromPool(size); }
	static void operator delete(void* memory, std::size_t size) { returnToPool(memory, size); }

	// The tree. Children are drawn in the order of their z-orders, equal ones in the order of their arrival;
	// those below 0 come under their parent's own picture.
	/// A child of another node leaves that one first. A node never
	/// becomes a child of itself or of one below it.
	virtual void addChild(const Ref<Node>& child, int zOrder = 0);
	/// Ends the child's actions, scheduled calls and touch listeners, and those of everything below it.
	void removeChild(Node* child);
	void removeAllChildren();
	void removeFromParent();
	Node* parent() const { return parent_; }
	const std::vector<Ref<Node>>& children() const { return children_; }
	Node* childWithTag(int tag) const;
	Node* childNamed(std::string_view name) const;
	int zOrder() const { return zOrder_; }
	int tag() const { return tag_; }
	void setTag(int tag) { tag_ = tag; }
	const std::string& name() const;
	void setName(std::string name);

	// The place. `position` is where the anchor lies in the parent's space; the anchor is a share of the
	// size, (0, 0) the lower-left corner. Scale and rotation turn about the anchor. A node whose anchor
	// doesn't count (layers, menus) is placed by its lower-left corner, and still turns about its anchor.
	Vec2 position() const { return position_; }
	virtual void setPosition(Vec2 position) { position_ = position; }
	void setPosition(float x, float y) { setPosition(Vec2(x, y)); }
	Vec2 anchor() const { return anchor_; }
	void setAnchor(Vec2 anchor) { anchor_ = anchor; }
	void setAnchor(float x, float y) { setAnchor(Vec2(x, y)); }
	bool anchorCounts() const { return anchorCounts_; }
	void setAnchorCounts(bool counts) { anchorCounts_ = counts; }
	Size contentSize() const {
		if (sizeIsDue_)
			measure();
		return contentSize_;
	}
	virtual void setContentSize(Size size) { contentSize_ = size; }
	float scaleX() const { return scaleX_; }
	float scaleY() const { return scaleY_; }
	void setScale(float scale) { setScale(scale, scale); }
	virtual void setScale(float x, float y) {
		scaleX_ = x;
		scaleY_ = y;
	}
	/// In degrees, clockwise.
	float rotation() const { return rotation_; }
	void setRotation(float degrees) { rotation_ = degrees; }

	// The look. Opacity and colour apply to the node's own picture; where opacity cascades, to its children
	// too, and on to everything below them.
	bool isVisible() const { return visible_; }
	virtual void setVisible(bool visible) { visible_ = visible; }
	int opacity() const { return opacity_; }
	virtual void setOpacity(int opacity) {
		opacity_ = static_cast<std::uint8_t>(std::clamp(opacity, 0, 255));
	}
	Colour colour() const { return colour_; }
	virtual void setColour(Colour colour) { colour_ = colour; }
	bool cascadesOpacity() const { return cascadesOpacity_; }
	void setCascadesOpacity(bool cascades) { cascadesOpacity_ = cascades; }

	// Spaces. World space is the design resolution's, origin at the lower left.
	Transform transformToParent() const;
	Transform transformToWorld() const;
	Vec2 toNodeSpace(Vec2 worldPoint) const { return transformToWorld().inverse().apply(worldPoint); }
	Vec2 toWorldSpace(Vec2 nodePoint) const { return transformToWorld().apply(nodePoint); }
	/// The upright rectangle around the node's content, in its parent's space.
	Rect boundingBox() const;
	/// Whether the node's content rectangle, edges included, lies under a point of world space.
	bool containsWorldPoint(Vec2 worldPoint) const;
	/// Whether the node and everything above it is visible.
	bool isVisibleInTree() const;

	// Time. An action begins with the next step of time after the node is part of a running scene.
	/// Returns the action that runs: `action`, or a copy when that one has been run before.
	Action* runAction(Ref<Action> action);
	void stopAction(Action* action);
	void stopAllActions();
	int runningActionCount() const;
	/// Calls `callback` once, `delay` seconds from now. A pending call under the same
	/// key is replaced; the empty key never replaces one.
	void scheduleOnce(std::string_view key, float delay, std::function<void()> callback);
	/// Calls `callback` every `interval` seconds (0: each step) until it is unscheduled.
	void scheduleEvery(std::string_view key, float interval, std::function<void(float seconds)> callback);
	void unschedule(std::string_view key);
	/// From now on `update` runs with each step of time.
	void scheduleUpdate();
	virtual void update(float /*seconds*/) {}

	/// Whether the node is part of a scene that runs.
	bool isRunning() const { return running_; }
	/// Run when the node becomes part of a running scene, and when it leaves it. An override calls its base.
	virtual void onEnter();
	virtual void onExit();

	/// Draws the node and its children. Called by the director.
	virtual void visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity);

protected:
	/// For nodes whose size follows from something dear to measure, a text for instance: after
	/// `setSizeIsDue`, the next question for the size calls `measure`, which answers with `setMeasuredSize`.
	virtual void measure() const {}
	void setSizeIsDue() const { sizeIsDue_ = true; }
	void setMeasuredSize(Size size) const {
		contentSize_ = size;
		sizeIsDue_ = false;
	}

	/// Hands the node's own picture to the renderer; `opacity` is from 0 to 1, everything above it included.
	virtual void draw(Renderer& /*renderer*/, const Transform& /*toWorld*/, float /*opacity*/) {}

private:
	friend class EventDispatcher;
	friend class Scene;
	NodeTimeline& timeline();
	/// Ends actions, scheduled calls and touch listeners here and below.
	void cleanUp();

	static int count_;
	Node* parent_ = nullptr;
	std::vector<Ref<Node>> children_;
	std::unique_ptr<NodeTimeline> timeline_; // most nodes need none, nor a name
	std::unique_ptr<std::string> name_;
	Vec2 position_;
	Vec2 anchor_;
	mutable Size contentSize_;
	float scaleX_ = 1.0f;
	float scaleY_ = 1.0f;
	float rotation_ = 0.0f;
	int zOrder_ = 0;
	int tag_ = kNoTag;
	Colour colour_;
	std::uint8_t opacity_ = 255;
	bool visible_ = true;
	bool running_ = false;
	bool anchorCounts_ = true;
	bool cascadesOpacity_ = false;
	bool hasListeners_ = false;
	mutable bool sizeIsDue_ = false;
};

} // namespace engine
