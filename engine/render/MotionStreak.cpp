/*
 * Remembers where the node has been and draws a ribbon through those spots. `update` ages them,
 * drops the faded ones and adds a new one once the node has moved far enough; `visit` joins
 * neighbouring spots by quads.
 */
#include "engine/render/MotionStreak.h"

namespace engine {

MotionStreak::MotionStreak(float fadeSeconds, float minimumSegment, float width, Colour colour,
                           const Ref<Texture>& texture)
	: fadeSeconds_(fadeSeconds), minimumSegment_(minimumSegment), width_(width), texture_(texture) {
	setColour(colour);
	scheduleUpdate();
}

void MotionStreak::update(float seconds) {
	for (Spot& spot : spots_)
		spot.age += seconds;
	std::erase_if(spots_, [this](const Spot& spot) { return spot.age >= fadeSeconds_; });
	// An emptied list gets a new spot at once, so the ribbon has a place to go on from.
	if (spots_.empty() || spots_.back().point.distanceTo(position()) >= minimumSegment_)
		spots_.push_back({position(), 0.0f});
}

void MotionStreak::visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) {
	if (!isVisible())
		return;
	const float strength = inheritedOpacity * opacity() / 255.0f;
	std::array<Vertex, 4> quad;
	for (std::size_t i = 0; spots_.size() >= 2 && i < spots_.size(); ++i) {
		// The first and last spots have one neighbour only and stand in for the missing one
		// themselves.
		const Vec2 before = spots_[i == 0 ? 0 : i - 1].point;
		const Vec2 after = spots_[i + 1 == spots_.size() ? i : i + 1].point;
		const float length = std::max(before.distanceTo(after), 0.001f);
		// Half the width, at right angles to the line between the neighbours.
		const Vec2 side = Vec2(before.y - after.y, after.x - before.x) * (width_ / 2.0f / length);

		const float alpha = strength * std::max(1.0f - spots_[i].age / fadeSeconds_, 0.0f);
		// Runs from 0 at the oldest spot to 1 at the latest; the loop needs two spots, so this
		// never divides by zero.
		const float along = static_cast<float>(i) / static_cast<float>(spots_.size() - 1);
		const Vertex left =
			Vertex::painted(parentToWorld.apply(spots_[i].point + side), {0.0f, along}, colour(), alpha);
		Vertex right = left;
		right.position = parentToWorld.apply(spots_[i].point - side);
		right.texel.x = 1.0f;

		// The previous pair of edge points starts the next quad, so neighbours share an edge. The
		// first spot only fills the pair.
		quad[0] = quad[2];
		quad[1] = quad[3];
		quad[2] = left;
		quad[3] = right;
		if (i > 0)
			renderer.drawQuad(texture_.get(), quad);
	}
	Node::visit(renderer, parentToWorld, inheritedOpacity);
}

} // namespace engine
