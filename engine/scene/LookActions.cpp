/*
 * The timed actions note in `begin` how the node looks and in `progress` set it to a share of the
 * way from there to the target. `clone` hands on the target or the amounts to add, but not the
 * start, which a copy reads from its own node. What happens at once goes through `Instant`, which
 * holds a plain function. The functions at the end choose a class and its arguments.
 */
#include "engine/scene/Actions.h"

#include "engine/render/ProgressTimer.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Node.h"

/// Actions that change a node's shape or look.
namespace engine {

namespace {

class ScaleTo : public Action {
public:
	ScaleTo(float seconds, float x, float y) : Action(seconds), toX_(x), toY_(y) {}
	void begin(Node& node) override {
		fromX_ = node.scaleX();
		fromY_ = node.scaleY();
	}
	void progress(Node& node, float share) override {
		node.setScale(std::lerp(fromX_, toX_, share), std::lerp(fromY_, toY_, share));
	}
	// Made from the target alone; the start values stay at their defaults until the copy begins.
	Ref<Action> clone() const override { return makeRef<ScaleTo>(duration(), toX_, toY_); }

private:
	float fromX_ = 1.0f;
	float fromY_ = 1.0f;
	float toX_;
	float toY_;
};

/// Turns the shorter way round.
class RotateTo : public Action {
public:
	RotateTo(float seconds, float degrees) : Action(seconds), to_(degrees) {}
	// The start is moved by whole turns until the target is at most half a turn away. From 350 to
	// 10 degrees the remainder is 20, so the turn runs from -10 up to 10 instead of back through
	// 180.
	void begin(Node& node) override { from_ = to_ - std::remainder(to_ - node.rotation(), 360.0f); }
	void progress(Node& node, float share) override { node.setRotation(std::lerp(from_, to_, share)); }
	Ref<Action> clone() const override { return makeRef<RotateTo>(duration(), to_); }

private:
	float from_ = 0.0f;
	float to_;
};

class RotateBy : public Action {
public:
	RotateBy(float seconds, float degrees) : Action(seconds), degrees_(degrees) {}
	void begin(Node& node) override { from_ = node.rotation(); }
	// Set from the start angle and not added to the present one, so the node ends exactly
	// `degrees_` further on, however many steps it took.
	void progress(Node& node, float share) override { node.setRotation(from_ + degrees_ * share); }
	Ref<Action> clone() const override { return makeRef<RotateBy>(duration(), degrees_); }

private:
	float from_ = 0.0f;
	float degrees_;
};

// `fadeIn` and `fadeOut` use this too, so both go on from the opacity that the node has when they
// begin.
class FadeTo : public Action {
public:
	FadeTo(float seconds, int opacity) : Action(seconds), to_(opacity) {}
	void begin(Node& node) override { from_ = node.opacity(); }
	void progress(Node& node, float share) override {
		// The distance is rounded, not cut off: from 0 to 255, a share of 0.5 gives 127.5, which
		// becomes 128. At a share of 1 it is exactly `to_`.
		node.setOpacity(from_ + static_cast<int>(std::lround(static_cast<float>(to_ - from_) * share)));
	}
	Ref<Action> clone() const override { return makeRef<FadeTo>(duration(), to_); }

private:
	int from_ = 255;
	int to_;
};

class TintTo : public Action {
public:
	TintTo(float seconds, Colour to) : Action(seconds), to_(to) {}
	void begin(Node& node) override {
		from_ = node.colour();
		// With the same alpha at both ends, the mix leaves the node's own as it is. It is set at
		// each begin, so an alpha given to the constructor has no effect.
		to_.a = from_.a;
	}
	void progress(Node& node, float share) override { node.setColour(mix(from_, to_, share)); }
	Ref<Action> clone() const override { return makeRef<TintTo>(duration(), to_); }

protected:
	// Open to `TintBy`, which works out its own target from the start colour.
	Colour from_;
	Colour to_;
};

class TintBy : public TintTo {
public:
	// White only fills the place of the target until `begin` works it out.
	TintBy(float seconds, int red, int green, int blue)
	    : TintTo(seconds, kWhite), red_(red), green_(green), blue_(blue) {}
	void begin(Node& node) override {
		// Has to come first, since the target is counted from `from_`.
		TintTo::begin(node);
		// Each sum is kept within 0 to 255 by wrapping: 200 and 100 give 300, which becomes 44,
		// and 10 less 20 becomes 246.
		to_ = {(from_.r + red_) & 255, (from_.g + green_) & 255, (from_.b + blue_) & 255, from_.a};
	}
	// Hands on the amounts and not `to_`, so that the copy adds them to the colour of its own
	// node.
	Ref<Action> clone() const override { return makeRef<TintBy>(duration(), red_, green_, blue_); }

private:
	int red_;
	int green_;
	int blue_;
};

/// Leaves the node as visible as it was.
class Blink : public Action {
public:
	Blink(float seconds, int times) : Action(seconds), times_(times) {}
	void begin(Node& node) override { wasVisible_ = node.isVisible(); }
	void progress(Node& node, float share) override {
		// The fraction of the present round: hidden below a half, shown from there on. With two
		// rounds, a share of 0.1 gives 0.2, hidden, and 0.3 gives 0.6, shown.
		const bool isShown = std::fmod(share * static_cast<float>(times_), 1.0f) >= 0.5f;
		node.setVisible(share < 1.0f ? isShown : wasVisible_);
	}
	Ref<Action> clone() const override { return makeRef<Blink>(duration(), times_); }

private:
	int times_;
	bool wasVisible_ = true;
};

class ProgressTo : public Action {
public:
	ProgressTo(float seconds, float percentage) : Action(seconds), to_(percentage) {}
	void begin(Node& node) override {
		// On a node that is no progress timer, both this and `progress` do nothing, but the action
		// still takes its time.
		if (const auto* timer = dynamic_cast<ProgressTimer*>(&node))
			from_ = timer->percentage();
	}
	void progress(Node& node, float share) override {
		if (auto* timer = dynamic_cast<ProgressTimer*>(&node))
			timer->setPercentage(std::lerp(from_, to_, share));
	}
	Ref<Action> clone() const override { return makeRef<ProgressTo>(duration(), to_); }

private:
	float from_ = 0.0f;
	float to_;
};

/// Something that happens at once.
class Instant : public Action {
public:
	using Deed = void (*)(Node& node);

	// A function pointer can't carry captured values, so a deed that needs one has to have it
	// built in, as `flip` does through its template argument.
	explicit Instant(Deed deed) : Action(0.0f), deed_(deed) {}
	void begin(Node&) override {}
	void progress(Node& node, float) override { deed_(node); }
	Ref<Action> clone() const override { return makeRef<Instant>(deed_); }

private:
	Deed deed_;
};

// Nodes other than sprites are left as they are.
template <bool flipped>
void flip(Node& node) {
	if (auto* sprite = dynamic_cast<Sprite*>(&node))
		sprite->setFlippedX(flipped);
}

} // namespace

Ref<Action> scaleTo(float seconds, float scale) {
	return makeRef<ScaleTo>(seconds, scale, scale);
}

Ref<Action> scaleTo(float seconds, float scaleX, float scaleY) {
	return makeRef<ScaleTo>(seconds, scaleX, scaleY);
}

Ref<Action> rotateTo(float seconds, float degrees) {
	return makeRef<RotateTo>(seconds, degrees);
}

Ref<Action> rotateBy(float seconds, float degrees) {
	return makeRef<RotateBy>(seconds, degrees);
}

Ref<Action> flipX(bool flipped) {
	// Sets the given side and doesn't toggle, so running it twice changes nothing more.
	return makeRef<Instant>(flipped ? flip<true> : flip<false>);
}

Ref<Action> fadeIn(float seconds) {
	return makeRef<FadeTo>(seconds, 255);
}

Ref<Action> fadeOut(float seconds) {
	return makeRef<FadeTo>(seconds, 0);
}

Ref<Action> fadeTo(float seconds, int opacity) {
	return makeRef<FadeTo>(seconds, opacity);
}

Ref<Action> tintTo(float seconds, Colour colour) {
	return makeRef<TintTo>(seconds, colour);
}

Ref<Action> tintBy(float seconds, int red, int green, int blue) {
	return makeRef<TintBy>(seconds, red, green, blue);
}

Ref<Action> blink(float seconds, int times) {
	return makeRef<Blink>(seconds, times);
}

Ref<Action> show() {
	// A lambda without captures turns into the function pointer that `Instant` takes.
	return makeRef<Instant>([](Node& node) { node.setVisible(true); });
}

Ref<Action> hide() {
	return makeRef<Instant>([](Node& node) { node.setVisible(false); });
}

Ref<Action> progressTo(float seconds, float percentage) {
	return makeRef<ProgressTo>(seconds, percentage);
}

Ref<Action> removeSelf() {
	// The node isn't touched again in this deed once it has been removed.
	return makeRef<Instant>([](Node& node) { node.removeFromParent(); });
}

} // namespace engine
