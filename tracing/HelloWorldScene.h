#pragma once

#include "engine/input/Touch.h"
#include "engine/render/ClippingNode.h"
#include "engine/render/DrawNode.h"
#include "engine/render/MotionStreak.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/ui/MenuItem.h"

#include <vector>

/// A scene to try out effects: a picture that a finger rubs away, and a marker that flies along a letter's
/// path with a trail behind it. By itself it shows only its title. No screen opens it.
class HelloWorld : public engine::Scene {
public:
	using Points = std::vector<engine::Vec2>;

	static engine::Ref<engine::Scene> createScene();
	/// Null when the scene can't be built.
	static engine::Ref<HelloWorld> create();
	bool init() override;

	/// Shows a picture that holes can be cut into.
	void eraseFeature();
	/// Cuts a hole; the point is in the picture's space.
	void pokeHoleAtPoint(engine::Vec2 point);
	/// Shows a letter whose path a marker follows, and dots to clear along it.
	void addLetter();

	void touchesBegan(const std::vector<engine::Touch>& /*touches*/, const engine::TouchEvent& /*event*/) {}
	/// Cuts a hole under the finger and clears the next dot of the path when a finger is on it.
	void touchesMoved(const std::vector<engine::Touch>& touches, const engine::TouchEvent& event);
	void touchesEnded(const std::vector<engine::Touch>& /*touches*/, const engine::TouchEvent& /*event*/) {}

	engine::ColourF getRandomColorForCorrectLetter();
	void menuCloseCallback(engine::MenuItem* sender);
	void onUpdate(float /*seconds*/) {}

	int getNextDotIndex() const { return nextDotIndex; }
	const std::vector<engine::Ref<engine::Sprite>>& getSmokeDots() const { return smokeDots; }

private:
	void addMarker(Points path);
	void addSmokeDots(engine::Node* container);

	engine::DrawNode* dotDrawNode = nullptr;
	engine::ClippingNode* letterClipper = nullptr;
	Points motionPath;
	int nextDotIndex = 0;
	engine::MotionStreak* motionStreak = nullptr;
	engine::Sprite* faintLetterSprite = nullptr;
	std::vector<engine::Ref<engine::Sprite>> smokeDots;
	std::vector<Points> strokePointArrays;
	engine::Ref<engine::ClippingNode> eraseClipper;
	engine::Ref<engine::Node> holeNode;
};
