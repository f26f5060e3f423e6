/*
 * Keeps one list of registrations and works out afresh for each event who hears it and in what
 * order. A touch that begins is recorded, then offered to the `TouchListener`s until one swallows
 * it; if none does, the `TouchesListener`s hear of it too. Its moves and its end go straight to
 * those that claimed it, without a new offer. Callbacks may remove listeners, end touches or take
 * nodes away, so the code walks over copies and looks things up again before each call.
 */
#include "engine/input/EventDispatcher.h"

#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

bool isPlace(Vec2 point) {
	return std::isfinite(point.x) && std::isfinite(point.y);
}

int depthOf(const Node* node) {
	int depth = 0;
	while ((node = node->parent()))
		++depth;
	return depth;
}

/// Whether `a` is drawn later than `b`, and so lies on top of it.
bool isAbove(const Node* a, const Node* b) {
	// Two listeners of one node meet here. A sort needs false for equals, and the stable sort then
	// leaves them in order of registration.
	if (a == b)
		return false;
	int depthA = depthOf(a);
	int depthB = depthOf(b);
	const Node* branchA = nullptr;
	const Node* branchB = nullptr;
	// Lifts the deeper node until both are equally deep, and remembers the child last passed. With
	// depths 5 and 3, `a` climbs two steps and `branchA` is its ancestor at depth 4.
	for (; depthA > depthB; --depthA) {
		branchA = a;
		a = a->parent();
	}
	for (; depthB > depthA; --depthB) {
		branchB = b;
		b = b->parent();
	}
	if (a == b) // one lies somewhere below the other in the tree
		return branchA ? branchA->zOrder() >= 0 : branchB->zOrder() < 0;

	// Climbs in step until both hang from one parent, or are the roots of two trees, whose parents
	// are both null.
	while (a->parent() != b->parent()) {
		a = a->parent();
		b = b->parent();
	}
	// Roots have no list of siblings to consult, so z order alone decides between them.
	if (a->zOrder() != b->zOrder() || !a->parent())
		return a->zOrder() > b->zOrder();
	const std::vector<Ref<Node>>& siblings = a->parent()->children();
	// At equal z order the later child lies on top, so meeting `b` first means that `a` is above
	// it.
	const auto first = std::find_if(siblings.begin(), siblings.end(),
	                                [=](const Ref<Node>& node) { return node == a || node == b; });
	return *first == b;
}

} // namespace

EventDispatcher& EventDispatcher::get() {
	// Never destroyed, since the last nodes may end after everything else.
	static EventDispatcher& dispatcher = *new EventDispatcher;
	return dispatcher;
}

void EventDispatcher::addListener(const Ref<EventListener>& listener, Node* node) {
	// Taking out an earlier registration keeps a listener in the list at most once; adding it
	// again gives it a new place instead of making it hear twice.
	removeListener(listener.get());
	registrations_.push_back({listener, node, 0});
	// `removeListener` leaves this flag alone, so it may stay set on a node whose last listener
	// was removed singly.
	node->hasListeners_ = true;
}

void EventDispatcher::addListener(const Ref<EventListener>& listener, int fixedPriority) {
	removeListener(listener.get());
	registrations_.push_back({listener, nullptr, fixedPriority});
}

void EventDispatcher::removeListener(EventListener* listener) {
	const auto found = std::find_if(registrations_.begin(), registrations_.end(),
	                                [=](const Registration& r) { return r.listener == listener; });
	if (found == registrations_.end())
		return;
	const Registration gone = std::move(*found); // what it held is let go when the list is whole again
	registrations_.erase(found);
}

void EventDispatcher::removeListenersOf(Node* node) {
	// The partition has to be stable, because the order of registration decides between equals
	// when listeners are sorted.
	const auto firstGone = std::stable_partition(registrations_.begin(), registrations_.end(),
	                                             [=](const Registration& r) { return r.node != node; });
	const std::vector<Registration> gone(std::make_move_iterator(firstGone),
	                                     std::make_move_iterator(registrations_.end()));
	registrations_.erase(firstGone, registrations_.end());
	node->hasListeners_ = false;
}

// The pointer goes stale once `activeTouches_` grows or shrinks, which a callback can bring about,
// so it mustn't be used across one.
EventDispatcher::ActiveTouch* EventDispatcher::activeTouch(int id) {
	for (ActiveTouch& active : activeTouches_)
		if (active.touch.id == id)
			return &active;
	return nullptr;
}

/// Those of one kind that may hear something at the moment, the first to hear first.
template <typename Listener>
std::vector<Ref<Listener>> EventDispatcher::listenersInOrder() const {
	// These point into `registrations_`, which holds still here as no callback runs. The result
	// holds references instead, so it outlives changes to the list.
	std::vector<const Registration*> present;
	for (const Registration& registration : registrations_)
		if ((!registration.node || registration.node->isRunning()) &&
		    dynamic_cast<Listener*>(registration.listener.get()))
			present.push_back(&registration);

	// Fixed priorities below 0 come first, then the nodes' listeners, then fixed priorities from 0
	// up: -5, -1, a node's, 0, 3.
	const auto groupOf = [](const Registration* r) { return r->node ? 1 : r->priority < 0 ? 0 : 2; };
	std::stable_sort(present.begin(), present.end(), [&](const Registration* a, const Registration* b) {
		if (groupOf(a) != groupOf(b))
			return groupOf(a) < groupOf(b);
		return a->node ? isAbove(a->node, b->node) : a->priority < b->priority;
	});

	std::vector<Ref<Listener>> listeners;
	listeners.reserve(present.size());
	for (const Registration* registration : present)
		listeners.emplace_back(static_cast<Listener*>(registration->listener.get()));
	return listeners;
}

/// Null when the listener has gone, or its node stands still, since the event began.
const EventDispatcher::Registration* EventDispatcher::hearing(const EventListener* listener) const {
	for (const Registration& registration : registrations_)
		if (registration.listener == listener)
			return registration.node && !registration.node->isRunning() ? nullptr : &registration;
	return nullptr;
}

// Calls one callback if the listener may still hear and the callback is set. Otherwise it gives
// the default result, which for `began` is false and so no claim.
template <typename Listener, typename Result, typename What>
Result EventDispatcher::tell(const Ref<Listener>& listener,
                             std::function<Result(const What&, const TouchEvent&)> Listener::*callback,
                             const What& what, TouchEvent::Phase phase) {
	const Registration* registration = hearing(listener.get());
	const auto& hear = listener.get()->*callback;
	if (!registration || !hear)
		return Result();
	// The callback may take the node out of the tree, so this holds it until the call returns.
	const Ref<Node> keptAlive(registration->node);
	return hear(what, TouchEvent{phase, registration->node});
}

void EventDispatcher::touchBegan(int id, Vec2 location) {
	// Comes before the checks, so that an old touch with this id is cancelled even when the new
	// one is refused.
	touchCancelled(id);
	if (!touchesEnabled_ || !isPlace(location))
		return;
	const Touch touch{id, location, location, location};
	// Recorded before the offer, so that `offer` can note claims on it and a callback can end it.
	activeTouches_.push_back({touch, {}, false});
	offer(touch);
	if (const ActiveTouch* active = activeTouch(id); active && !active->swallowed)
		tellFollowers(ActiveTouch{touch, {}, false}, TouchEvent::Phase::Began);
}

void EventDispatcher::offer(const Touch& touch) {
	// If A claims, and B claims and swallows, `claimedBy` holds A and B, and C behind them is not
	// asked.
	for (const Ref<TouchListener>& listener : listenersInOrder<TouchListener>()) {
		const bool claims = tell(listener, &TouchListener::began, touch, TouchEvent::Phase::Began);
		ActiveTouch* active = activeTouch(touch.id);
		if (!active) {
			// The callback has ended the touch for everyone, by a change of scenes for instance.
			if (claims)
				tell(listener, &TouchListener::cancelled, touch, TouchEvent::Phase::Cancelled);
			return;
		}
		if (!claims)
			continue;
		active->claimedBy.push_back(listener);
		if (listener->swallowsTouches) {
			active->swallowed = true;
			return;
		}
	}
}

void EventDispatcher::touchMoved(int id, Vec2 location) {
	ActiveTouch* active = activeTouch(id);
	if (!active || !isPlace(location))
		return;
	active->touch.previous = active->touch.location;
	active->touch.location = location;
	const ActiveTouch current = *active; // callbacks may end touches
	for (const Ref<TouchListener>& listener : current.claimedBy) {
		// Once a callback has ended the touch, `finish` has told the other claimants, and they
		// mustn't hear of a move after that.
		if (!activeTouch(id))
			return;
		tell(listener, &TouchListener::moved, current.touch, TouchEvent::Phase::Moved);
	}
	if (activeTouch(id) && !current.swallowed)
		tellFollowers(current, TouchEvent::Phase::Moved);
}

void EventDispatcher::touchEnded(int id, Vec2 location) {
	finish(id, location, TouchEvent::Phase::Ended);
}

void EventDispatcher::touchCancelled(int id) {
	if (const ActiveTouch* active = activeTouch(id))
		finish(id, active->touch.location, TouchEvent::Phase::Cancelled);
}

void EventDispatcher::cancelAllTouches() {
	// Reads the front anew each time, since `finish` erases it and callbacks may end further
	// touches.
	while (!activeTouches_.empty())
		touchCancelled(activeTouches_.front().touch.id);
}

void EventDispatcher::finish(int id, Vec2 location, TouchEvent::Phase phase) {
	ActiveTouch* active = activeTouch(id);
	if (!active)
		return;
	// Taken out of the list before anyone is told, so a callback that ends the same touch again
	// finds nothing and nobody hears of the end twice.
	ActiveTouch last = std::move(*active);
	activeTouches_.erase(activeTouches_.begin() + (active - activeTouches_.data()));
	last.touch.previous = last.touch.location;
	if (isPlace(location))
		last.touch.location = location;

	const auto callback =
		phase == TouchEvent::Phase::Ended ? &TouchListener::ended : &TouchListener::cancelled;
	for (const Ref<TouchListener>& listener : last.claimedBy)
		tell(listener, callback, last.touch, phase);
	if (!last.swallowed)
		tellFollowers(last, phase);
}

/// Tells the listeners that hear of all fingers.
void EventDispatcher::tellFollowers(const ActiveTouch& active, TouchEvent::Phase phase) {
	// In the order of `Phase`, whose value is the index; a change to that enum has to be matched
	// here.
	constexpr TouchesListener::Callback TouchesListener::*kCallbacks[] = {
		&TouchesListener::began, &TouchesListener::moved, &TouchesListener::ended,
		&TouchesListener::cancelled};
	const auto callback = kCallbacks[static_cast<int>(phase)];
	// The callbacks take a list, but each call brings just the one touch that changed.
	const std::vector<Touch> touches{active.touch};
	for (const Ref<TouchesListener>& listener : listenersInOrder<TouchesListener>())
		tell(listener, callback, touches, phase);
}

void EventDispatcher::send(const std::string& eventName, const void* data) {
	for (const Ref<NamedListener>& listener : listenersInOrder<NamedListener>()) {
		const Registration* registration = hearing(listener.get());
		// Checked right before the call, because an earlier listener may have removed this one or
		// stopped its node.
		if (!registration || listener->eventName != eventName || !listener->received)
			continue;
		const Ref<Node> keptAlive(registration->node);
		listener->received(data);
	}
}

void EventDispatcher::setTouchesEnabled(bool enabled) {
	// Lowered before the cancelling, so that a callback can't begin a new touch meanwhile and keep
	// the loop in `cancelAllTouches` going.
	touchesEnabled_ = enabled;
	if (!enabled)
		cancelAllTouches();
}

} // namespace engine
