#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Geometry.h"
#include "engine/core/Pool.h"
#include "engine/scene/Tween.h"

#include <functional>
#include <vector>

/// What nodes can do. They read like stage directions:
///
///     letter->runAction(sequence({delay(0.25f), moveTo(0.5f, centre), fadeOut(0.1f)}));
///
/// The first argument is the time in seconds. "To" ends at the given value, "by"
/// adds it to what is there when the action begins.
namespace engine {

using ActionList = std::vector<Ref<Action>, PoolAllocator<Ref<Action>>>;

// Order.
Ref<Action> sequence(ActionList actions);
Ref<Action> repeatForever(Ref<Action> action);
Ref<Action> delay(float seconds);
Ref<Action> call(std::function<void()> callback);

// Place.
Ref<Tween> moveTo(float seconds, Vec2 position);
Ref<Tween> moveBy(float seconds, Vec2 distance);
Ref<Action> place(Vec2 position);
/// Jumps `jumps` times, `height` high, and lands at `position`.
Ref<Tween> jumpTo(float seconds, Vec2 position, float height, int jumps);
/// Moves through all points at a steady share of time for each.
/// Tension 0 gives round curves, 1 straight lines.
Ref<Tween> cardinalSplineTo(float seconds, std::vector<Vec2> points, float tension);

// Shape.
Ref<Tween> scaleTo(float seconds, float scale);
Ref<Tween> rotateTo(float seconds, float degrees);
Ref<Tween> rotateBy(float seconds, float degrees);

// Look.
Ref<Tween> fadeIn(float seconds);
Ref<Tween> fadeOut(float seconds);
Ref<Tween> tintTo(float seconds, Colour colour);
/// Adds to each channel of the colour, beginning again at 0 past 255: a white image tinted by 123 settles at
/// a grey of 122. The colour goes there straight.
Ref<Tween> tintBy(float seconds, int red, int green, int blue);
Ref<Tween> blink(float seconds, int times);
/// Fills a progress timer up to `percentage`, from where it stands.
Ref<Tween> progressTo(float seconds, float percentage);

// Eases: how an action's time runs. Each returns the action that it was given.
Ref<Tween> easeInOut(Ref<Tween> action, float rate);
Ref<Tween> easeElasticInOut(Ref<Tween> action, float period);

} // namespace engine
