#pragma once

#include "engine/core/RefCounted.h"
#include "engine/input/Touch.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

/// Something that wants to hear of events. Registered with the `EventDispatcher`.
class EventListener : public RefCounted {};

/// Hears of each finger by itself. `began` claims a touch by returning true; only then do the other three
/// follow it. A claimed touch that is swallowed reaches no listener behind this one.
class TouchListener : public EventListener {
public:
	bool swallowsTouches = false;
	std::function<bool(const Touch&, const TouchEvent&)> began;
	std::function<void(const Touch&, const TouchEvent&)> moved;
	std::function<void(const Touch&, const TouchEvent&)> ended;
	std::function<void(const Touch&, const TouchEvent&)> cancelled;
};

/// Hears of all fingers at once, but for those that a listener of the other kind has swallowed.
class TouchesListener : public EventListener {
public:
	using Callback = std::function<void(const std::vector<Touch>&, const TouchEvent&)>;
	Callback began;
	Callback moved;
	Callback ended;
	Callback cancelled;
};

/// Hears of events that some part of the program sends under a name.
class NamedListener : public EventListener {
public:
	std::string eventName;
	std::function<void(const void* data)> received;
};

/// Brings touches and named events to their listeners. A listener belongs to a node, and then hears nothing
/// while the node isn't part of a running scene, ends with the node, and comes before those of the nodes
/// drawn below it; or it has a fixed priority: below 0 before all nodes, above 0 after them, and stays until
/// it is removed. Listeners may come and go while an event is under way. While the director changes scenes,
/// touches reach nobody; those that were under way are cancelled.
class EventDispatcher {
public:
	static EventDispatcher& get();

	void addListener(const Ref<EventListener>& listener, Node* node);
	void addListener(const Ref<EventListener>& listener, int fixedPriority);
	void removeListener(EventListener* listener);
	/// Only the node's own listeners, not those of its children.
	void removeListenersOf(Node* node);

	// From the host, in world space. A touch that moves or ends without having begun is ignored; one that
	// begins twice is cancelled first. A place that is no number is skipped: such a touch doesn't begin or
	// move, and ends where it was.
	void touchBegan(int id, Vec2 location);
	void touchMoved(int id, Vec2 location);
	void touchEnded(int id, Vec2 location);
	void touchCancelled(int id);
	void cancelAllTouches();

	void send(const std::string& eventName, const void* data);

	/// Off during scene changes; set by the director. Touches that are under way are cancelled.
	void setTouchesEnabled(bool enabled);

private:
	EventDispatcher() = default;

	struct Registration {
		Ref<EventListener> listener;
		Node* node = nullptr; // null: fixed priority
		int priority = 0;
	};
	struct ActiveTouch {
		Touch touch;
		std::vector<Ref<TouchListener>> claimedBy;
		bool swallowed = false;
	};

	ActiveTouch* activeTouch(int id);
	template <typename Listener>
	std::vector<Ref<Listener>> listenersInOrder() const;
	const Registration* hearing(const EventListener* listener) const;
	template <typename Listener, typename Result, typename What>
	Result tell(const Ref<Listener>& listener,
	            std::function<Result(const What&, const TouchEvent&)> Listener::*callback, const What& what,
	            TouchEvent::Phase phase);
	void offer(const Touch& touch);
	void finish(int id, Vec2 location, TouchEvent::Phase phase);
	void tellFollowers(const ActiveTouch& active, TouchEvent::Phase phase);

	std::vector<Registration> registrations_;
	std::vector<ActiveTouch> activeTouches_;
	bool touchesEnabled_ = true;
};

} // namespace engine
