#pragma once

#include "engine/scene/Action.h"

namespace engine {

/// An action that knows what its node is like at each share of its time. Only such an action can be eased.
class Tween : public Action {
public:
	/// How far the action is at a share of its time: from 0 to 1, and past both on the way if it likes.
	struct Ease {
		float (*curve)(float share, float shape);
		float shape;
	};

	using Action::Action;

	void setEase(Ease ease) { ease_ = ease; }
	bool advance(Node& node, double& seconds) override;

protected:
	/// Called once before the first `progress`, when the node's state at that moment counts.
	virtual void begin(Node& node) = 0;
	/// Brings the node to the state at `share` of the way: 0 at the begin, 1 at the end.
	virtual void progress(Node& node, float share) = 0;

	Ease ease_{[](float share, float) { return share; }, 0.0f};

private:
	double elapsed_ = 0.0;
	bool begun_ = false;
};

} // namespace engine
