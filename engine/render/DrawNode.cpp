/*
 * Collects triangles in node space and hands the renderer a moved and faded copy whenever the node
 * is drawn. Lines and dots become polygons, so all triangles come from `drawPolygon`. Shapes add
 * up from call to call.
 */
#include "engine/render/DrawNode.h"

#include <numbers>

namespace engine {

namespace {

constexpr float kRim = 0.5f; // units
constexpr Colour kNothing{0, 0, 0, 0};

Vertex corner(Vec2 point, Colour colour) {
	return Vertex::painted(point, {}, colour, 1.0f);
}

/// The polygon with all its edges moved outwards; empty when it has no area.
std::vector<Vec2> widened(const std::vector<Vec2>& corners, float distance) {
	const std::size_t count = corners.size();
	// Twice the signed area; its sign tells which way round the corners go.
	float area = 0.0f;
	for (std::size_t i = 0; i < count; ++i) {
		const Vec2 a = corners[i];
		const Vec2 b = corners[(i + 1) % count];
		area += a.x * b.y - b.x * a.y;
	}
	if (area == 0.0f)
		return {};

	// The sign turns the edges' normals outwards for either direction.
	const float side = area > 0.0f ? distance : -distance;
	const auto outwards = [side](Vec2 from, Vec2 to) {
		// The lower limit keeps a repeated corner from dividing by zero.
		const float length = std::max(from.distanceTo(to), 0.0001f);
		return Vec2(to.y - from.y, from.x - to.x) * (side / length);
	};
	std::vector<Vec2> moved;
	moved.reserve(count);
	for (std::size_t i = 0; i < count; ++i) {
		const Vec2 a = outwards(corners[(i + count - 1) % count], corners[i]);
		const Vec2 b = outwards(corners[i], corners[(i + 1) % count]);
		// Both normals are `distance` long, so this is 1 plus the cosine between them. At a right
		// angle with distance 0.5 it is 1, and the corner moves by (0.5, 0.5). The limit of 0.25
		// keeps sharp corners from shooting far out.
		const float sharpness = 1.0f + (a.x * b.x + a.y * b.y) / (distance * distance);
		moved.push_back(corners[i] + (a + b) / std::max(sharpness, 0.25f));
	}
	return moved;
}

} // namespace

void DrawNode::drawLine(Vec2 from, Vec2 to, Colour colour) {
	const float length = from.distanceTo(to);
	// Without a length there is no direction, and the next step would divide by zero.
	if (length == 0.0f)
		return;
	const Vec2 side = Vec2(from.y - to.y, to.x - from.x) * (lineWidth_ / 2.0f / length);
	drawPolygon({from - side, to - side, to + side, from + side}, colour);
}

void DrawNode::drawDot(Vec2 centre, float radius, Colour colour) {
	// Radius 1 gets the least, 12 corners, radius 5 gets 20, and 64 is the most.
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
	// A fan around the first corner, which fills the shape correctly only if it has no dents. Five
	// corners give three triangles.
	for (std::size_t i = 2; i < corners.size(); ++i)
		for (const Vec2 point : {corners[0], corners[i - 1], corners[i]})
			corners_.push_back(corner(point, fill));

	// Around it a rim that fades out, as nothing else smooths the edge.
	const std::vector<Vec2> outer = widened(corners, kRim);
	// `outer` matches `corners` index by index, or is empty when there is no area. Each edge gets
	// two triangles.
	for (std::size_t i = 0; i < outer.size(); ++i) {
		const std::size_t next = (i + 1) % outer.size();
		const Vertex inside[] = {corner(corners[i], fill), corner(corners[next], fill)};
		const Vertex outside[] = {corner(outer[i], kNothing), corner(outer[next], kNothing)};
		corners_.insert(corners_.end(),
		                {inside[0], inside[1], outside[0], outside[0], inside[1], outside[1]});
	}
}

void DrawNode::draw(Renderer& renderer, const Transform& toWorld, float opacity) {
	// Copied afresh each time, so that moving and fading don't pile up.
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
