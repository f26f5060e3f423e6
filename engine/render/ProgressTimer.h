#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"

namespace engine {

/// Shows a sprite's picture as a pie that fills clockwise from the top.
class ProgressTimer : public Node {
public:
	explicit ProgressTimer(const Ref<Sprite>& sprite);
	static Ref<ProgressTimer> create(const Ref<Sprite>& sprite) { return makeRef<ProgressTimer>(sprite); }

	/// 0 to 100.
	float percentage() const { return percentage_; }
	void setPercentage(float percentage) { percentage_ = std::clamp(percentage, 0.0f, 100.0f); }
	/// The point that the sweep turns about, as a share of the size.
	void setMidpoint(Vec2 midpoint) { midpoint_ = midpoint; }

protected:
	void draw(Renderer& renderer, const Transform& toWorld, float opacity) override;

private:
	Ref<Sprite> sprite_;
	std::vector<Vertex> corners_; // kept for its memory
	Vec2 midpoint_{0.5f, 0.5f};
	float percentage_ = 0.0f;
};

} // namespace engine
