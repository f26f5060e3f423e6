#pragma once

#include "engine/scene/Node.h"

namespace engine {

/// Shows its children only where its stencil is opaque, or, inverted, only where it isn't. The stencil lies
/// in the clipping node's space and isn't shown itself.
class ClippingNode : public Node {
public:
	explicit ClippingNode(const Ref<Node>& stencil) : stencil_(stencil) {}
	static Ref<ClippingNode> create(const Ref<Node>& stencil) { return makeRef<ClippingNode>(stencil); }

	void setInverted(bool inverted) { inverted_ = inverted; }
	/// Opacity, 0 to 1, that a pixel of the stencil has to pass to count; 0 at the start.
	void setAlphaThreshold(float threshold) { alphaThreshold_ = threshold; }

	void onEnter() override;
	void onExit() override;
	void visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) override;

private:
	Ref<Node> stencil_;
	float alphaThreshold_ = 0.0f;
	bool inverted_ = false;
};

} // namespace engine
