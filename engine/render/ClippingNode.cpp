#include "engine/render/ClippingNode.h"

#include "engine/render/Renderer.h"

namespace engine {

void ClippingNode::setStencil(const Ref<Node>& stencil) {
	if (stencil_ && isRunning())
		stencil_->onExit();
	stencil_ = stencil;
	if (stencil_ && isRunning())
		stencil_->onEnter();
}

void ClippingNode::onEnter() {
	Node::onEnter();
	if (stencil_)
		stencil_->onEnter();
}

void ClippingNode::onExit() {
	if (stencil_)
		stencil_->onExit();
	Node::onExit();
}

void ClippingNode::visit(Renderer& renderer, const Transform& parentToWorld, float inheritedOpacity) {
	if (!isVisible())
		return;
	if (!stencil_) {
		Node::visit(renderer, parentToWorld, inheritedOpacity);
		return;
	}
	renderer.beginStencil(alphaThreshold_, inverted_);
	stencil_->visit(renderer, parentToWorld * transformToParent(), 1.0f);
	renderer.useStencil();
	Node::visit(renderer, parentToWorld, inheritedOpacity);
	renderer.endStencil();
}

} // namespace engine
