#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

#include <vector>

namespace engine {

/// A ribbon that follows wherever the node is moved, and fades behind it.
class MotionStreak : public Node {
public:
	/// `fadeSeconds` until a spot of the ribbon is gone; spots lie at least `minimumSegment` apart.
	MotionStreak(float fadeSeconds, float minimumSegment, float width, Colour colour,
	             const Ref<Texture>& texture);
	static Ref<MotionStreak> create(float fadeSeconds, float minimumSegment, float width, Colour colour,
	                                const Ref<Texture>& texture) {
		return makeRef<MotionStreak>(fadeSeconds, minimumSegment, width, colour, texture);
	}

	void update(float seconds) override;
	void visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) override;

private:
	struct Spot {
		Vec2 point;
		float age;
	};
	std::vector<Spot> spots_; // in the parent's space, the latest at the back
	float fadeSeconds_;
	float minimumSegment_;
	float width_;
	Ref<Texture> texture_;
};

} // namespace engine
