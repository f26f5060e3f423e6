#include "assets/fonts/Pen.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace fonts {

using engine::Vec2;

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kHalfTurn = kPi * 0.99f; // at the stroke's ends, where the pen goes round the outside
constexpr float kArcStep = kPi / 10.0f;  // between two points of a round end
constexpr float kStrayLimit = 1.0f;      // from the stroke's points, where some are left out
constexpr float kDotWidth = 1.15f;       // pen widths

float distanceToLine(Vec2 point, Vec2 start, Vec2 end) {
	const Vec2 way = end - start, offset = point - start;
	const float length = way.length();
	return length > 0.0f ? std::abs(way.x * offset.y - way.y * offset.x) / length : offset.length();
}

/// Adds the points after `first`, up to `last`, that the stroke's course needs.
void addNeeded(const std::vector<Vec2>& stroke, std::size_t first, std::size_t last,
               std::vector<Vec2>& needed) {
	std::size_t farthest = first;
	float distance = kStrayLimit;
	for (std::size_t i = first + 1; i < last; ++i)
		if (const float stray = distanceToLine(stroke[i], stroke[first], stroke[last]); stray > distance) {
			farthest = i;
			distance = stray;
		}
	if (farthest == first) {
		needed.push_back(stroke[last]);
		return;
	}
	addNeeded(stroke, first, farthest, needed);
	addNeeded(stroke, farthest, last, needed);
}

Vec2 onCircle(Vec2 centre, float radius, float angle) {
	return centre + Vec2(std::cos(angle), std::sin(angle)) * radius;
}

/// Adds the left edge of a pen that arrives at a point in one direction and leaves it in another.
void addLeftEdge(Contour& outline, Vec2 point, float radius, float arrival, float departure) {
	const float before = arrival + kPi / 2.0f; // from the point to the edge
	const float after = departure + kPi / 2.0f;
	float turn = std::remainder(after - before, 2.0f * kPi);
	if (turn > 0.0f && turn < kHalfTurn) {
		// Edges on the inside of a bend cross each other. By way of the point, the outline keeps all ink.
		outline.insert(outline.end(),
		               {onCircle(point, radius, before), point, onCircle(point, radius, after)});
		return;
	}
	turn = -std::abs(turn);
	const float steps = std::max(1.0f, std::ceil(-turn / kArcStep));
	for (float step = 0.0f; step <= steps; ++step)
		outline.push_back(onCircle(point, radius, before + turn * step / steps));
}

} // namespace

Contour outlineOf(const std::vector<Vec2>& stroke, float penWidth) {
	Contour outline;
	if (stroke.size() == 1) {
		for (float angle = 0.0f; angle > -2.0f * kPi; angle -= kArcStep)
			outline.push_back(onCircle(stroke[0], penWidth * kDotWidth / 2.0f, angle));
		return outline;
	}
	// There and back, always along the pen's left edge.
	std::vector<Vec2> way = {stroke.front()};
	addNeeded(stroke, 0, stroke.size() - 1, way);
	way.insert(way.end(), way.rbegin() + 1, way.rend() - 1);
	const auto direction = [&](std::size_t i) {
		const Vec2 step = way[(i + 1) % way.size()] - way[i % way.size()];
		return std::atan2(step.y, step.x);
	};
	for (std::size_t i = 0; i < way.size(); ++i)
		addLeftEdge(outline, way[i], penWidth / 2.0f, direction(i + way.size() - 1), direction(i));
	return outline;
}

} // namespace fonts
