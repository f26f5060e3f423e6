#pragma once

#include "engine/core/RefCounted.h"

#include <cstddef>

namespace engine {

class Node;

/// Seconds by which something may come early, so that rounding delays nothing.
inline constexpr double kTimeTolerance = 1e-6;

/// Something that a node does over time: moves, fades, waits, calls. An action belongs to the one node that
/// runs it; `clone` makes a fresh one for another. The functions in `Actions.h` make them.
class Action : public RefCounted {
public:
	/// A duration below 0 counts as 0.
	explicit Action(float duration) : duration_(duration > 0.0f ? duration : 0.0f) {}

	/// Seconds from begin to end; infinite for an action that never ends.
	float duration() const { return duration_; }

	virtual Ref<Action> clone() const = 0;

	/// Moves the action on by `seconds`, and begins it first where that is due. True at its end; `seconds` is
	/// then what it left of them, for whatever comes next. After its end an action may begin anew.
	virtual bool advance(Node& node, double& seconds) = 0;
	/// Ends the action for good where it stands, even out of one of its own callbacks.
	virtual void stop() { stopped_ = true; }
	bool isStopped() const { return stopped_; }

	/// Actions come by the hundred while a letter is painted, so their memory is kept for the next ones.
	static void* operator new(std::size_t size);
	static void operator delete(void* memory, std::size_t size);

private:
	friend class NodeTimeline;
	float duration_;
	bool stopped_ = false;
	bool used_ = false; // whether a node has run it
};

} // namespace engine
