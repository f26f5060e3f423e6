/*
 * Counts down the calls and advances the actions of the timelines enlisted in `running`, once per
 * `stepAll`. Each timeline keeps its index there in `place_`, or -1, and moves only after `enter`
 * has enlisted it. Callbacks may change these lists while they are walked, so entries of
 * `running`, and of `actions_` during a step, are emptied first and swept out later. `since` holds
 * the `currentStep` at which an entry began, which keeps it out of the rest of that step.
 */
#include "engine/scene/NodeTimeline.h"

#include "engine/core/Pool.h"
#include "engine/scene/Node.h"

#include <algorithm>

namespace engine {

namespace {

std::vector<NodeTimeline*> running; // null where one has left since the last step
std::uint32_t currentStep = 0;
std::uint32_t lastCallId = 0;

} // namespace

void* NodeTimeline::operator new(std::size_t size) {
	return takeFromPool(size);
}

void NodeTimeline::operator delete(void* memory, std::size_t size) {
	returnToPool(memory, size);
}

Action* NodeTimeline::run(Ref<Action> action) {
	if (action->used_)
		action = action->clone();
	action->used_ = true;
	actions_.push_back({action, currentStep});
	return action.get();
}

void NodeTimeline::stop(Action* action) {
	const auto found = std::find_if(actions_.begin(), actions_.end(),
	                                [=](const Running& running) { return running.action == action; });
	// During a step, ended entries hold null, so a null `action` would match one of them.
	if (!action || found == actions_.end())
		return;
	const Ref<Action> stopped = std::move(found->action);
	stopped->stop();
	// Erasing now would shift the indices that `stepActions` is using; it sweeps the emptied entry
	// out itself.
	if (!steppingActions_)
		actions_.erase(found);
}

void NodeTimeline::stopAllActions() {
	// The list is emptied first: what an action held may act on this node when it is let go.
	std::vector<Ref<Action>> stopped;
	for (Running& running : actions_)
		if (running.action)
			stopped.push_back(std::move(running.action));
	if (!steppingActions_)
		actions_.clear();
	for (const Ref<Action>& action : stopped)
		action->stop();
}

int NodeTimeline::actionCount() const {
	return static_cast<int>(std::count_if(actions_.begin(), actions_.end(),
	                                      [](const Running& running) { return bool(running.action); }));
}

void NodeTimeline::schedule(std::string_view key, float interval, bool isRepeated,
                            std::function<void(float)> callback) {
	if (!key.empty())
		unschedule(key);
	interval = std::max(interval, 0.0f);
	calls_.push_back(
		{++lastCallId, currentStep, isRepeated, interval, interval, std::string(key), std::move(callback)});
}

void NodeTimeline::unschedule(std::string_view key) {
	std::vector<Call> gone;
	for (std::size_t i = 0; i < calls_.size();) {
		if (calls_[i].key != key) {
			++i;
			continue;
		}
		gone.push_back(std::move(calls_[i]));
		calls_.erase(calls_.begin() + static_cast<std::ptrdiff_t>(i));
	}
}

void NodeTimeline::unscheduleAll() {
	updates_ = false;
	const std::vector<Call> gone = std::move(calls_);
	calls_.clear();
}

void NodeTimeline::enter() {
	if (place_ >= 0)
		return;
	place_ = static_cast<int>(running.size());
	running.push_back(this);
}

void NodeTimeline::leave() {
	if (place_ < 0)
		return;
	// Emptied, not erased, so that the `place_` of other timelines and the loops of `stepAll` stay
	// right.
	running[static_cast<std::size_t>(place_)] = nullptr;
	place_ = -1;
}

void NodeTimeline::stepAll(float seconds) {
	++currentStep;
	const std::size_t count = running.size();
	for (std::size_t i = 0; i < count; ++i)
		if (running[i])
			running[i]->stepCalls(seconds);
	for (std::size_t i = 0; i < count; ++i)
		if (running[i])
			running[i]->stepActions(seconds);

	std::size_t kept = 0;
	// Closes the gaps and drops idle timelines: A, null, idle B, C becomes A, C with places 0 and
	// 1, and B gets -1. Writing while reading works because `kept` never passes the entry being
	// read.
	for (NodeTimeline* timeline : running) {
		if (!timeline)
			continue;
		const bool isIdle = timeline->actions_.empty() && timeline->calls_.empty() && !timeline->updates_;
		timeline->place_ = isIdle ? -1 : static_cast<int>(kept);
		if (!isIdle)
			running[kept++] = timeline;
	}
	running.resize(kept);
}

void NodeTimeline::stepCalls(float seconds) {
	if (!updates_ && calls_.empty())
		return;
	// The node owns this timeline, so a callback that lets the node go could otherwise destroy
	// both in mid-loop.
	const Ref<Node> keptAlive(&node_);
	for (Call& call : calls_)
		if (call.since != currentStep)
			call.wait -= seconds;
	if (updates_)
		node_.update(seconds);
	while (place_ >= 0) {
		Call* call = nextDueCall();
		if (!call)
			return;
		runCall(*call, seconds);
	}
}

/// Of several that are due in one step, the one that was due first.
NodeTimeline::Call* NodeTimeline::nextDueCall() {
	Call* next = nullptr;
	for (Call& call : calls_)
		if (call.since != currentStep && call.wait <= kTimeTolerance && (!next || call.wait < next->wait))
			next = &call;
	return next;
}

void NodeTimeline::runCall(Call& call, float seconds) {
	// The callback may end or replace this call, or add others, so the list isn't relied on while it runs.
	std::function<void(float)> callback = std::move(call.callback);
	if (!call.isRepeated) {
		calls_.erase(calls_.begin() + (&call - calls_.data()));
		callback(seconds);
		return;
	}
	const std::uint32_t id = call.id;
	const float interval = call.interval;
	// Added, not reset, so that lateness carries over. With an interval of 1 and a step of 2.5, a
	// fresh call's `wait` goes from -1.5 to -0.5 to 0.5: two calls in this step, and half a second
	// left, if the tolerance is below that.
	call.wait += interval;
	// Without an interval the call would stay due for ever. Marking it as begun in this step lets
	// it run once per step.
	if (interval == 0.0f) {
		call.wait = 0.0;
		call.since = currentStep;
	}
	callback(interval == 0.0f ? seconds : interval);
	// Looked up by id, since `call` may dangle by now. A call that was unscheduled meanwhile isn't
	// found, and its callback goes when this function ends.
	const auto again = std::find_if(calls_.begin(), calls_.end(), [=](const Call& c) { return c.id == id; });
	if (again != calls_.end())
		again->callback = std::move(callback);
}

void NodeTimeline::stepActions(float seconds) {
	if (actions_.empty())
		return;
	const Ref<Node> keptAlive(&node_);
	steppingActions_ = true;
	const std::size_t count = actions_.size();
	for (std::size_t i = 0; i < count; ++i) {
		if (!actions_[i].action || actions_[i].since == currentStep)
			continue;
		const Ref<Action> action = actions_[i].action;
		double left = seconds;
		if (action->advance(node_, left))
			actions_[i].action = nullptr;
	}
	steppingActions_ = false;
	std::erase_if(actions_, [](const Running& running) { return !running.action; });
}

} // namespace engine
