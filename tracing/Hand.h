#pragma once

#include "engine/render/Sprite.h"

/// Turns the palm to the lower right, where it covers neither the way down nor the way to the left. A goal
/// that it would hide there, so far from the fingertip, turns it to the lower left.
inline void leanHand(engine::Sprite* hand, engine::Vec2 goal) {
	constexpr float kLean = 45.0f;  // degrees
	constexpr float kReach = 90.0f; // units from the fingertip to the end of the largest hand
	const bool toTheLeft = goal.x > 0.0f && goal.y < 0.0f && goal.length() < kReach;
	hand->setRotation(toTheLeft ? kLean : -kLean);
	hand->setFlippedX(toTheLeft);
}

/// A hand that points with its fingertip, where its position is.
inline engine::Ref<engine::Sprite> pointingHand() {
	const engine::Ref<engine::Sprite> hand = engine::Sprite::withFile("hand.png");
	hand->setAnchor(0.5f, 1.0f);
	return hand;
}
