/*
 * Leads other actions through the seconds of a step. A child leaves in `seconds` what it didn't
 * need, so the next child or round begins within the same step. Stopping or cloning a group does
 * the same to its children.
 */
#include "engine/scene/Actions.h"

#include <limits>

/// Actions that lead others: one after the other, or again and again.
namespace engine {

namespace {

constexpr float kShortestRound = 1e-4f; // seconds; a shorter action repeats once a step at most

class Sequence : public Action {
public:
	explicit Sequence(ActionList actions) : Action(sumOf(actions)), actions_(std::move(actions)) {}

	bool advance(Node& node, double& seconds) override {
		while (next_ < actions_.size()) {
			// With children of 0.25 and 0.5 seconds, 0.3 seconds finish the first and hand 0.05 to
			// the second.
			if (!actions_[next_]->advance(node, seconds))
				return false;
			// The child's callback may have stopped this sequence; the children after it then
			// never begin.
			if (isStopped())
				return true;
			++next_;
		}
		next_ = 0;
		return true;
	}
	void stop() override {
		Action::stop();
		for (const Ref<Action>& action : actions_)
			action->stop();
	}
	Ref<Action> clone() const override {
		ActionList clones;
		clones.reserve(actions_.size());
		for (const Ref<Action>& action : actions_)
			clones.push_back(action->clone());
		return makeRef<Sequence>(std::move(clones));
	}

private:
	static float sumOf(const ActionList& actions) {
		double sum = 0.0;
		for (const Ref<Action>& action : actions)
			sum += action->duration();
		return static_cast<float>(sum);
	}

	const ActionList actions_;
	std::size_t next_ = 0;
};

class Repeat : public Action {
public:
	explicit Repeat(Ref<Action> action)
		: Action(std::numeric_limits<float>::infinity()), action_(std::move(action)) {}

	bool advance(Node& node, double& seconds) override {
		// A child without duration uses up no seconds, so looping on would never end. A very short
		// one therefore waits for the next step.
		while (action_->advance(node, seconds))
			if (isStopped() || action_->duration() < kShortestRound)
				return isStopped();
		return false;
	}
	void stop() override {
		Action::stop();
		action_->stop();
	}
	Ref<Action> clone() const override { return makeRef<Repeat>(action_->clone()); }

private:
	const Ref<Action> action_;
};

} // namespace

Ref<Action> sequence(ActionList actions) {
	return makeRef<Sequence>(std::move(actions));
}

Ref<Action> repeatForever(Ref<Action> action) {
	return makeRef<Repeat>(std::move(action));
}

} // namespace engine
