/*
 * Gives layers the window's size and fills coloured ones with a rectangle.
 */
#include "engine/scene/Layer.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

namespace engine {

Layer::Layer() {
	setAnchor(0.5f, 0.5f);
	setAnchorCounts(false);
	// Read once; a later change of the design resolution doesn't resize the layer.
	setContentSize(Director::get().windowSize());
}

ColourLayer::ColourLayer(Colour colour) {
	initWithColour(colour);
}

bool ColourLayer::initWithColour(Colour colour) {
	if (!Layer::init())
		return false;
	// The colour's alpha becomes the node's opacity, so fades can change it.
	setOpacity(colour.a);
	setColour({colour.r, colour.g, colour.b});
	return true;
}

void ColourLayer::draw(Renderer& renderer, const Transform& toWorld, float opacity) {
	if (opacity > 0.0f)
		renderer.drawRect(nullptr, Rect({}, contentSize()), Rect(), toWorld, colour(), opacity);
}

} // namespace engine
