#pragma once

#include "engine/scene/Node.h"

namespace engine {

/// A node as large as the window that groups others. It is placed by its lower-left corner and turns about
/// its centre; `setAnchorCounts(true)` places it by its anchor.
class Layer : public Node {
public:
	Layer();
	static Ref<Layer> create() { return makeRef<Layer>(); }

	/// Builds what a layer shows. False when that fails; whoever creates the layer then drops it.
	virtual bool init() { return true; }
};

/// A layer filled with one colour.
class ColourLayer : public Layer {
public:
	ColourLayer() = default;
	explicit ColourLayer(Colour colour);
	static Ref<ColourLayer> create(Colour colour) { return makeRef<ColourLayer>(colour); }

	/// Sets the colour and its opacity.
	bool initWithColour(Colour colour);

protected:
	void draw(Renderer& renderer, const Transform& toWorld, float opacity) override;
};

} // namespace engine
