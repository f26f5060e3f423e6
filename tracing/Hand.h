#pragma once

#include "engine/render/Sprite.h"

/// A hand that points with its fingertip, where its position is. It leans, so that it covers neither the way
/// down nor the way to the left.
inline engine::Ref<engine::Sprite> pointingHand() {
	constexpr float kLean = -45.0f; // degrees; the palm lies to the lower right
	const engine::Ref<engine::Sprite> hand = engine::Sprite::withFile("hand.png");
	hand->setAnchor(0.5f, 1.0f);
	hand->setRotation(kLean);
	return hand;
}
