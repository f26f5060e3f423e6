/*
 * Builds actions out of pairs of functions: one reads a start value from the node, the other sets
 * the node to a share of the way from that value. `tween` wraps a pair in a `Change`, which keeps
 * the start value between the two. Every new value is worked out from the start and not from the
 * last step, so rounding doesn't add up. The eases at the end are set on a finished tween and bend
 * its share.
 */
#include "engine/scene/Actions.h"

#include "engine/render/ProgressTimer.h"
#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

/// A tween in two functions: one tells what counts of the node when the action begins, the other brings the
/// node from there to a share of the way.
template <typename Begin, typename Progress>
class Change : public Tween {
public:
	Change(float seconds, Begin begin, Progress progress)
		: Tween(seconds), begin_(std::move(begin)), progress_(std::move(progress)) {}
	// The start value isn't copied, since the clone reads it from its own node when it begins. The
	// ease has to be handed over apart, as the constructor doesn't take it.
	Ref<Action> clone() const override {
		const auto copy = makeRef<Change>(duration(), begin_, progress_);
		copy->setEase(ease_);
		return copy;
	}

private:
	void begin(Node& node) override { from_ = begin_(node); }
	void progress(Node& node, float share) override { progress_(node, from_, share); }

	Begin begin_;
	Progress progress_;
	// The type follows from what `begin_` returns, so that function has to return a value that can
	// be made empty and assigned.
	std::invoke_result_t<Begin, Node&> from_{};
};

// Each lambda has a type of its own; this lets the compiler find both types, which a caller
// couldn't write out.
template <typename Begin, typename Progress>
Ref<Tween> tween(float seconds, Begin begin, Progress progress) {
	return makeRef<Change<Begin, Progress>>(seconds, std::move(begin), std::move(progress));
}

// For tweens that need no start value. It returns an int because `from_` can't be a void member.
int nothingOf(Node&) {
	return 0;
}

Vec2 positionOf(Node& node) {
	return node.position();
}

Vec2 scaleOf(Node& node) {
	return {node.scaleX(), node.scaleY()};
}

float rotationOf(Node& node) {
	return node.rotation();
}

int opacityOf(Node& node) {
	return node.opacity();
}

Colour colourOf(Node& node) {
	return node.colour();
}

bool visibilityOf(Node& node) {
	return node.isVisible();
}

// A node that is no progress timer counts as 0; `progressTo` then leaves it alone.
float percentageOf(Node& node) {
	const auto* timer = dynamic_cast<ProgressTimer*>(&node);
	return timer ? timer->percentage() : 0.0f;
}

/// Something that happens at once.
template <typename Deed>
Ref<Action> instant(Deed deed) {
	return tween(0.0f, nothingOf, [deed = std::move(deed)](Node& node, int, float) { deed(node); });
}

Vec2 mix(Vec2 from, Vec2 to, float share) {
	return {std::lerp(from.x, to.x, share), std::lerp(from.y, to.y, share)};
}

/// A point of the curve through all points, at a share of the way. Between two of them runs a Hermite curve,
/// whose slope at each is that between the neighbours.
Vec2 pointOfSpline(const std::vector<Vec2>& points, float tension, float share) {
	// `points` must hold at least one point, which `cardinalSplineTo` sees to. With five points,
	// `last` is 4 and a share of 0.625 lies 2.5 along: halfway from point 2 to point 3.
	const int last = static_cast<int>(points.size()) - 1;
	// An elastic ease can send the share past either end; the curve stops at its end points
	// instead.
	const float along = std::clamp(share, 0.0f, 1.0f) * static_cast<float>(last);
	// At a share of 1 the index would be the last point, with nothing after it. It is held one
	// lower, so that `t` becomes 1 and the curve lands on that last point.
	const int index = std::min(static_cast<int>(along), std::max(last - 1, 0));
	// Neighbours beyond either end are replaced by the end point itself. This also makes a single
	// point work.
	const auto point = [&](int i) { return points[static_cast<std::size_t>(std::clamp(i, 0, last))]; };

	// A tension of 1 makes this 0, so both slopes vanish and the way between two points is
	// straight.
	const float slope = (1.0f - tension) * 0.5f;
	const Vec2 from = point(index);
	const Vec2 to = point(index + 1);
	const Vec2 slopeFrom = (to - point(index - 1)) * slope;
	const Vec2 slopeTo = (point(index + 2) - from) * slope;
	const float t = along - static_cast<float>(index);
	const float t2 = t * t;
	const float t3 = t2 * t;
	return from * (2.0f * t3 - 3.0f * t2 + 1.0f) + to * (3.0f * t2 - 2.0f * t3) +
	       slopeFrom * (t3 - 2.0f * t2 + t) + slopeTo * (t3 - t2);
}

Ref<Tween> fadeTo(float seconds, int opacity) {
	return tween(seconds, opacityOf, [=](Node& node, int from, float share) {
		// Rounded to whole steps: from 255 to 0, half the way is -127.5, rounded to -128, which
		// gives 127.
		node.setOpacity(from + static_cast<int>(std::lround(static_cast<float>(opacity - from) * share)));
	});
}

// Speeds up in the first half and mirrors that in the second; both meet at 0.5. With a rate of 2,
// a share of 0.25 gives 0.125 and one of 0.75 gives 0.875.
float inOut(float share, float rate) {
	const float twice = share * 2.0f;
	return twice < 1.0f ? 0.5f * std::pow(twice, rate) : 1.0f - 0.5f * std::pow(2.0f - twice, rate);
}

float elasticInOut(float share, float period) {
	// The swing is small but not zero at the ends, so they are returned as they are and the action
	// ends exactly on its target.
	if (share <= 0.0f || share >= 1.0f)
		return share;
	const float fromMiddle = share * 2.0f - 1.0f;
	const float turn = 2.0f * static_cast<float>(M_PI) / period;
	// In the middle the sine is -1, which makes both halves below 0.5, so they join without a
	// jump. `period` must not be 0, as it is divided by.
	const float swing = std::sin((fromMiddle - period / 4.0f) * turn);
	return fromMiddle < 0.0f ? -0.5f * std::exp2(10.0f * fromMiddle) * swing
	                         : 0.5f * std::exp2(-10.0f * fromMiddle) * swing + 1.0f;
}

} // namespace

Ref<Action> delay(float seconds) {
	return tween(seconds, nothingOf, [](Node&, int, float) {});
}

Ref<Action> call(std::function<void()> callback) {
	return instant([callback = std::move(callback)](Node&) {
		// Calling an empty `std::function` would throw.
		if (callback)
			callback();
	});
}

// Place.

Ref<Tween> moveTo(float seconds, Vec2 position) {
	return tween(seconds, positionOf,
	             [=](Node& node, Vec2 from, float share) { node.setPosition(mix(from, position, share)); });
}

Ref<Tween> moveBy(float seconds, Vec2 distance) {
	return tween(seconds, positionOf,
	             [=](Node& node, Vec2 from, float share) { node.setPosition(from + distance * share); });
}

Ref<Action> place(Vec2 position) {
	return instant([=](Node& node) { node.setPosition(position); });
}

Ref<Tween> jumpTo(float seconds, Vec2 position, float height, int jumps) {
	return tween(seconds, positionOf, [=](Node& node, Vec2 from, float share) {
		// How far the present jump has come, from 0 to 1. With two jumps, a share of 0.25 gives
		// 0.5, where the lift below is exactly `height`.
		const float part = std::fmod(share * static_cast<float>(jumps), 1.0f);
		const float lift = share < 1.0f ? height * 4.0f * part * (1.0f - part) : 0.0f;
		node.setPosition(mix(from, position, share) + Vec2(0.0f, lift));
	});
}

Ref<Tween> cardinalSplineTo(float seconds, std::vector<Vec2> points, float tension) {
	return tween(seconds, positionOf, [=](Node& node, Vec2 from, float share) {
		// The curve begins at the first point, not where the node stands; with no points the node
		// stays in place.
		node.setPosition(points.empty() ? from : pointOfSpline(points, tension, share));
	});
}

// Shape.

Ref<Tween> scaleTo(float seconds, float scale) {
	return tween(seconds, scaleOf, [=](Node& node, Vec2 from, float share) {
		const Vec2 now = mix(from, {scale, scale}, share);
		node.setScale(now.x, now.y);
	});
}

Ref<Tween> rotateTo(float seconds, float degrees) {
	return tween(seconds, rotationOf, [=](Node& node, float from, float share) {
		// From 10 to 350 degrees the shorter way is -20, so the node starts at 370, which looks
		// the same as 10, and turns down to 350. It ends on the number asked for, not on one a
		// full turn off.
		const float shorterWay = std::remainder(degrees - from, 360.0f);
		node.setRotation(std::lerp(degrees - shorterWay, degrees, share));
	});
}

Ref<Tween> rotateBy(float seconds, float degrees) {
	return tween(seconds, rotationOf,
	             [=](Node& node, float from, float share) { node.setRotation(from + degrees * share); });
}

// Look.

Ref<Tween> fadeIn(float seconds) {
	// Starts from the opacity that the node has, not from 0.
	return fadeTo(seconds, 255);
}

Ref<Tween> fadeOut(float seconds) {
	return fadeTo(seconds, 0);
}

Ref<Tween> tintTo(float seconds, Colour colour) {
	return tween(seconds, colourOf, [=](Node& node, Colour from, float share) {
		// The node's own alpha is the target too, so a tint changes red, green and blue alone.
		node.setColour(mix(from, {colour.r, colour.g, colour.b, from.a}, share));
	});
}

Ref<Tween> tintBy(float seconds, int red, int green, int blue) {
	return tween(seconds, colourOf, [=](Node& node, Colour from, float share) {
		// The mask wraps below 0 as well: 100 less 120 is -20, which becomes 236.
		const Colour to((from.r + red) & 255, (from.g + green) & 255, (from.b + blue) & 255, from.a);
		node.setColour(mix(from, to, share));
	});
}

Ref<Tween> blink(float seconds, int times) {
	return tween(seconds, visibilityOf, [=](Node& node, bool wasVisible, float share) {
		// Each round is hidden in its first half and shown in its second. With three rounds, a
		// share of 0.1 gives 0.3, hidden, and 0.2 gives 0.6, shown.
		const bool isShown = std::fmod(share * static_cast<float>(times), 1.0f) >= 0.5f;
		node.setVisible(share < 1.0f ? isShown : wasVisible);
	});
}

Ref<Tween> progressTo(float seconds, float percentage) {
	return tween(seconds, percentageOf, [=](Node& node, float from, float share) {
		if (auto* timer = dynamic_cast<ProgressTimer*>(&node))
			timer->setPercentage(std::lerp(from, percentage, share));
	});
}

// Eases.

Ref<Tween> easeInOut(Ref<Tween> action, float rate) {
	action->setEase({inOut, rate});
	return action;
}

Ref<Tween> easeElasticInOut(Ref<Tween> action, float period) {
	action->setEase({elasticInOut, period});
	return action;
}

} // namespace engine
