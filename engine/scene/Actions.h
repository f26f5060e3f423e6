#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Geometry.h"
#include "engine/core/Pool.h"
#include "engine/scene/Action.h"

#include <functional>
#include <initializer_list>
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
Ref<Action> together(ActionList actions);
Ref<Action> repeat(int times, Ref<Action> action);
Ref<Action> repeatForever(Ref<Action> action);
Ref<Action> delay(float seconds);
Ref<Action> call(std::function<void()> callback);

// Place.
Ref<Action> moveTo(float seconds, Vec2 position);
Ref<Action> moveBy(float seconds, Vec2 distance);
Ref<Action> place(Vec2 position);
/// Jumps `jumps` times, `height` high, and lands at `position`.
Ref<Action> jumpTo(float seconds, Vec2 position, float height, int jumps);
/// Moves through all points at a steady share of time for each.
/// Tension 0 gives round curves, 1 straight lines.
Ref<Action> cardinalSplineTo(float seconds, std::vector<Vec2> points, float tension);

// Shape.
Ref<Action> scaleTo(float seconds, float scale);
Ref<Action> scaleTo(float seconds, float scaleX, float scaleY);
Ref<Action> rotateTo(float seconds, float degrees);
Ref<Action> rotateBy(float seconds, float degrees);
/// Mirrors a sprite's image, or turns it back.
Ref<Action> flipX(bool flipped);

// Look.
Ref<Action> fadeIn(float seconds);
Ref<Action> fadeOut(float seconds);
Ref<Action> fadeTo(float seconds, int opacity);
Ref<Action> tintTo(float seconds, Colour colour);
/// Adds to each channel of the colour, beginning again at 0 past 255: a white image tinted by 123 settles at
/// a grey of 122. The colour goes there straight.
Ref<Action> tintBy(float seconds, int red, int green, int blue);
Ref<Action> blink(float seconds, int times);
Ref<Action> show();
Ref<Action> hide();
/// Fills a progress timer up to `percentage`, from where it stands.
Ref<Action> progressTo(float seconds, float percentage);
Ref<Action> removeSelf();

// Eases: how an action's time runs.
Ref<Action> easeInOut(Ref<Action> action, float rate);
Ref<Action> easeElasticInOut(Ref<Action> action, float period);

} // namespace engine
