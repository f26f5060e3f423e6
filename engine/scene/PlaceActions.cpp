/*
 * Makes the actions that set a node's position from `share`, the part of the way that is done.
 * Those that start from where the node stands read `from_` in `begin`, which therefore has to run
 * before `progress`; the spline starts at its first point instead. Positions are worked out afresh
 * from fixed values, so rounding errors don't add up, and a position set by others meanwhile is
 * overwritten. `clone` passes on the arguments but not the start.
 */
#include "engine/scene/Actions.h"

#include "engine/scene/Node.h"

/// Actions that bring a node to another place.
namespace engine {

namespace {

Vec2 mix(Vec2 from, Vec2 to, float share) {
	return {std::lerp(from.x, to.x, share), std::lerp(from.y, to.y, share)};
}

class MoveTo : public Action {
public:
	MoveTo(float seconds, Vec2 to) : Action(seconds), to_(to) {}
	void begin(Node& node) override { from_ = node.position(); }
	void progress(Node& node, float share) override { node.setPosition(mix(from_, to_, share)); }
	Ref<Action> clone() const override { return makeRef<MoveTo>(duration(), to_); }

private:
	Vec2 from_;
	Vec2 to_;
};

class MoveBy : public Action {
public:
	MoveBy(float seconds, Vec2 distance) : Action(seconds), distance_(distance) {}
	void begin(Node& node) override { from_ = node.position(); }
	void progress(Node& node, float share) override { node.setPosition(from_ + distance_ * share); }
	Ref<Action> clone() const override { return makeRef<MoveBy>(duration(), distance_); }

private:
	Vec2 from_;
	Vec2 distance_;
};

class JumpTo : public Action {
public:
	JumpTo(float seconds, Vec2 to, float height, int jumps)
	    : Action(seconds), to_(to), height_(height), jumps_(jumps) {}
	void begin(Node& node) override { from_ = node.position(); }
	void progress(Node& node, float share) override {
		const float part = std::fmod(share * static_cast<float>(jumps_), 1.0f);
		// A parabola that is 0 at both ends of a hop and `height_` in its middle: with 2 jumps,
		// share 0.25 gives `part` 0.5 and the full height. From share 1 on the lift is 0, where
		// `fmod` alone would begin another hop.
		const float lift = share < 1.0f ? height_ * 4.0f * part * (1.0f - part) : 0.0f;
		node.setPosition(mix(from_, to_, share) + Vec2(0.0f, lift));
	}
	Ref<Action> clone() const override { return makeRef<JumpTo>(duration(), to_, height_, jumps_); }

private:
	Vec2 from_;
	Vec2 to_;
	float height_;
	int jumps_;
};

class CardinalSplineTo : public Action {
public:
	CardinalSplineTo(float seconds, std::vector<Vec2> points, float tension)
	    : Action(seconds), points_(std::move(points)), tension_(tension) {}
	void begin(Node&) override {}
	void progress(Node& node, float share) override {
		if (points_.empty())
			return;
		const int last = static_cast<int>(points_.size()) - 1;
		const float along = std::clamp(share, 0.0f, 1.0f) * static_cast<float>(last);
		// The last stretch also takes the end. With 4 points, share 0.5 gives `along` 1.5, so
		// stretch 1 at 0.5, and share 1 gives 3, so stretch 2 at 1. A single point yields index 0.
		const int index = std::min(static_cast<int>(along), std::max(last - 1, 0));
		node.setPosition(pointAfter(index, along - static_cast<float>(index)));
	}
	Ref<Action> clone() const override { return makeRef<CardinalSplineTo>(duration(), points_, tension_); }

private:
	Vec2 point(int index) const {
		// Beyond either end the end point repeats, so the first and last stretches have the
		// neighbours they need.
		return points_[static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(points_.size()) - 1))];
	}
	/// A Hermite curve from one point to the next; its slope at each is that between the neighbours.
	Vec2 pointAfter(int index, float t) const {
		// Tension 0 makes each slope half the distance between the neighbours; tension 1 leaves no
		// slope, which makes the stretches straight.
		const float slope = (1.0f - tension_) * 0.5f;
		const Vec2 from = point(index);
		const Vec2 to = point(index + 1);
		const Vec2 slopeFrom = (to - point(index - 1)) * slope;
		const Vec2 slopeTo = (point(index + 2) - from) * slope;
		const float t2 = t * t;
		const float t3 = t2 * t;
		return from * (2.0f * t3 - 3.0f * t2 + 1.0f) + to * (3.0f * t2 - 2.0f * t3) +
		       slopeFrom * (t3 - 2.0f * t2 + t) + slopeTo * (t3 - t2);
	}

	std::vector<Vec2> points_;
	float tension_;
};

} // namespace

Ref<Action> moveTo(float seconds, Vec2 position) {
	return makeRef<MoveTo>(seconds, position);
}

Ref<Action> moveBy(float seconds, Vec2 distance) {
	return makeRef<MoveBy>(seconds, distance);
}

Ref<Action> place(Vec2 position) {
	return makeRef<MoveTo>(0.0f, position);
}

Ref<Action> jumpTo(float seconds, Vec2 position, float height, int jumps) {
	return makeRef<JumpTo>(seconds, position, height, jumps);
}

Ref<Action> cardinalSplineTo(float seconds, std::vector<Vec2> points, float tension) {
	return makeRef<CardinalSplineTo>(seconds, std::move(points), tension);
}

} // namespace engine
