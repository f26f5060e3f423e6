/*
 * Draws the stencil first and then the node itself through it, so the renderer's calls have to
 * keep the order begin, use, end.
 */
#include "engine/render/ClippingNode.h"

#include "engine/render/Renderer.h"

namespace engine {

void ClippingNode::onEnter() {
	Node::onEnter();
	// The stencil is held apart from the children, so entering and leaving are passed on by hand.
	stencil_->onEnter();
}

void ClippingNode::onExit() {
	stencil_->onExit();
	Node::onExit();
}

void ClippingNode::visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) {
	if (!isVisible())
		return;
	renderer.beginStencil(alphaThreshold_, inverted_);
	// Full opacity, so that fading the node doesn't push the stencil's pixels under the threshold.
	stencil_->visit(renderer, parentToWorld * transformToParent(), 1.0f);
	renderer.useStencil();
	Node::visit(renderer, parentToWorld, inheritedOpacity);
	renderer.endStencil();
}

} // namespace engine
