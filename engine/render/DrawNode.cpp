#include "engine/render/DrawNode.h"

#include <numbers>

namespace engine {

namespace {

Vertex corner(Vec2 point, Colour colour) {
	const auto channel = [&colour](int value) { return static_cast<std::uint8_t>(value * colour.a / 255); };
	return {point, {}, channel(colour.r), channel(colour.g), channel(colour.b), colour.a};
}

} // namespace

void DrawNode::drawLine(Vec2 from, Vec2 to, Colour colour) {
	const float length = from.distanceTo(to);
	if (length == 0.0f)
		return;
	const Vec2 side = Vec2(from.y - to.y, to.x - from.x) * (lineWidth_ / 2.0f / length);
	drawPolygon({from - side, to - side, to + side, from + side}, colour);
}

void DrawNode::drawDot(Vec2 centre, float radius, Colour colour) {
	const int count = std::clamp(static_cast<int>(radius * 4.0f), 12, 64);
	std::vector<Vec2> rim;
	rim.reserve(count);
	for (int i = 0; i < count; ++i) {
		const float angle =
		    2.0f * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(count);
		rim.push_back(centre + Vec2(std::cos(angle), std::sin(angle)) * radius);
	}
	drawPolygon(rim, colour);
}

void DrawNode::drawPolygon(const std::vector<Vec2>& corners, Colour fill) {
	for (std::size_t i = 2; i < corners.size(); ++i)
		for (const Vec2 point : {corners[0], corners[i - 1], corners[i]})
			corners_.push_back(corner(point, fill));
}

void DrawNode::draw(Renderer& renderer, const Transform& toWorld, float opacity) {
	drawn_ = corners_;
	for (Vertex& vertex : drawn_) {
		const auto fade = [opacity](int value) {
			return static_cast<std::uint8_t>(static_cast<float>(value) * opacity);
		};
		vertex.position = toWorld.apply(vertex.position);
		vertex.r = fade(vertex.r);
		vertex.g = fade(vertex.g);
		vertex.b = fade(vertex.b);
		vertex.a = fade(vertex.a);
	}
	renderer.drawTriangles(nullptr, drawn_);
}

} // namespace engine
