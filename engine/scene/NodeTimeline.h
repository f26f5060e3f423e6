#pragma once

#include "engine/core/Pool.h"
#include "engine/core/RefCounted.h"
#include "engine/scene/Action.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Node;

/// The actions and scheduled calls of one node. The director moves the timelines of all running nodes on; a
/// node without anything to do has none, and costs nothing. What begins during a step of time moves on with
/// the next one. Callbacks may do anything, removing their own node included.
class NodeTimeline {
public:
	explicit NodeTimeline(Node& node) : node_(node) {}
	~NodeTimeline() { leave(); }
	NodeTimeline(const NodeTimeline&) = delete;
	NodeTimeline& operator=(const NodeTimeline&) = delete;

	Action* run(Ref<Action> action);
	void stop(Action* action);
	void stopAllActions();
	int actionCount() const;

	/// Calls every `interval` seconds, or only once.
	void schedule(std::string_view key, float interval, bool isRepeated, std::function<void(float)> callback);
	void unschedule(std::string_view key);
	void unscheduleAll();
	void scheduleUpdate() { updates_ = true; }

	/// The node has become part of a running scene, or is part of none any more.
	void enter();
	void leave();

	/// Moves all running nodes on: first their scheduled calls, then their actions.
	static void stepAll(float seconds);

	static void* operator new(std::size_t size);
	static void operator delete(void* memory, std::size_t size);

private:
	struct Running {
		Ref<Action> action; // null once it is over
		std::uint32_t since;
	};
	struct Call {
		std::uint32_t id;
		std::uint32_t since; // the step in which it last began to wait
		bool isRepeated;
		float interval;
		double wait; // seconds until it is due
		std::string key;
		std::function<void(float)> callback;
	};

	void stepCalls(float seconds);
	void stepActions(float seconds);
	Call* nextDueCall();
	void runCall(Call& call, float seconds);

	Node& node_;
	std::vector<Running, PoolAllocator<Running>> actions_;
	std::vector<Call> calls_;
	int place_ = -1; // among the running timelines
	bool updates_ = false;
	bool steppingActions_ = false;
};

} // namespace engine
