#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace engine {

/// Plain lines, dots and filled shapes in its own space.
class DrawNode : public Node {
public:
	explicit DrawNode(float lineWidth = 1.0f) : lineWidth_(lineWidth) {}
	static Ref<DrawNode> create(float lineWidth = 1.0f) { return makeRef<DrawNode>(lineWidth); }

	void drawLine(Vec2 from, Vec2 to, Colour colour);
	void drawDot(Vec2 centre, float radius, Colour colour);
	/// A shape without dents.
	void drawPolygon(const std::vector<Vec2>& corners, Colour fill);

protected:
	void draw(Renderer& renderer, const Transform& toWorld, float opacity) override;

private:
	float lineWidth_;
	std::vector<Vertex> corners_; // triangles in node space
	std::vector<Vertex> drawn_;   // the same in world space; kept for its memory
};

} // namespace engine
