#include "engine/scene/Actions.h"

#include <algorithm>
#include <cmath>
#include <limits>

/// Actions that lead others: one after the other, side by side, again and again, or at another pace.
namespace engine {

namespace {

constexpr float kShortestRound = 1e-4f; // seconds; a shorter action repeats once a step at most

ActionList cloneAll(const ActionList& actions) {
	ActionList clones;
	clones.reserve(actions.size());
	for (const Ref<Action>& action : actions)
		clones.push_back(action->clone());
	return clones;
}

/// What groups have in common: they hand time on to their members.
class Group : public Action {
public:
	Group(float seconds, ActionList actions) : Action(seconds), actions_(std::move(actions)) {}

	void begin(Node&) override {}
	void progress(Node&, float) override {}
	void stop() override {
		Action::stop();
		for (const Ref<Action>& action : actions_)
			action->stop();
	}

protected:
	const ActionList actions_;
};

class Sequence : public Group {
public:
	explicit Sequence(const ActionList& actions) : Group(sumOf(actions), actions) {}

	bool advance(Node& node, double& seconds) override {
		while (next_ < actions_.size()) {
			if (!actions_[next_]->advance(node, seconds))
				return false;
			if (isStopped())
				return true;
			++next_;
		}
		next_ = 0;
		return true;
	}
	Ref<Action> clone() const override { return makeRef<Sequence>(cloneAll(actions_)); }

private:
	static float sumOf(const ActionList& actions) {
		double sum = 0.0;
		for (const Ref<Action>& action : actions)
			sum += action->duration();
		return static_cast<float>(sum);
	}

	std::size_t next_ = 0;
};

class Repeat : public Group {
public:
	explicit Repeat(const Ref<Action>& action)
		: Group(std::numeric_limits<float>::infinity(), {action}) {}

	bool advance(Node& node, double& seconds) override {
		Action& action = *actions_.front();
		while (action.advance(node, seconds))
			if (isStopped() || action.duration() < kShortestRound)
				return isStopped();
		return false;
	}
	Ref<Action> clone() const override { return makeRef<Repeat>(actions_.front()->clone()); }
};

/// Runs an action's time along a curve.
class Eased : public Action {
public:
	using Curve = float (*)(float share, float shape);

	Eased(Ref<Action> action, Curve curve, float shape)
		: Action(action->duration()), action_(std::move(action)), curve_(curve), shape_(shape) {}

	void begin(Node& node) override { action_->begin(node); }
	void progress(Node& node, float share) override { action_->progress(node, curve_(share, shape_)); }
	void stop() override {
		Action::stop();
		action_->stop();
	}
	Ref<Action> clone() const override { return makeRef<Eased>(action_->clone(), curve_, shape_); }

private:
	Ref<Action> action_;
	Curve curve_;
	float shape_;
};

float inOut(float share, float rate) {
	const float twice = share * 2.0f;
	return twice < 1.0f ? 0.5f * std::pow(twice, rate) : 1.0f - 0.5f * std::pow(2.0f - twice, rate);
}

float elasticInOut(float share, float period) {
	if (share <= 0.0f || share >= 1.0f)
		return share;
	const float fromMiddle = share * 2.0f - 1.0f;
	const float turn = 2.0f * static_cast<float>(M_PI) / period;
	const float swing = std::sin((fromMiddle - period / 4.0f) * turn);
	return fromMiddle < 0.0f ? -0.5f * std::exp2(10.0f * fromMiddle) * swing
	                         : 0.5f * std::exp2(-10.0f * fromMiddle) * swing + 1.0f;
}

} // namespace

Ref<Action> sequence(ActionList actions) {
	return makeRef<Sequence>(actions);
}

Ref<Action> repeatForever(Ref<Action> action) {
	return makeRef<Repeat>(action);
}

Ref<Action> easeInOut(Ref<Action> action, float rate) {
	return makeRef<Eased>(std::move(action), inOut, rate);
}

Ref<Action> easeElasticInOut(Ref<Action> action, float period) {
	return makeRef<Eased>(std::move(action), elasticInOut, period);
}

} // namespace engine
