#include "assets/fonts/Pen.h"

#include <cmath>
#include <numbers>

namespace fonts {

using engine::Vec2;

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kArcStep = kPi / 10.0f; // between two points of a round end
constexpr float kStrayLimit = 1.0f;     // from the stroke's points, where some are left out
constexpr float kDotWidth = 1.25f;      // pen widths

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

/// Adds the pen's edge at the left of its way, where it comes and goes in these directions.
void addTurn(Contour& outline, Vec2 point, float radius, float comes, float goes) {
	float turn = std::remainder(goes - comes, 2.0f * kPi);
	if (turn > 0.0f &&
	    turn < kPi * 0.99f) { // to the left: the edges cross, and the way over the middle keeps all ink
		outline.insert(outline.end(), {onCircle(point, radius, comes + kPi / 2.0f), point,
		                               onCircle(point, radius, goes + kPi / 2.0f)});
		return;
	}
	turn = -std::abs(turn);
	const int steps = std::max(1, static_cast<int>(std::ceil(-turn / kArcStep)));
	for (int i = 0; i <= steps; ++i)
		outline.push_back(onCircle(
			point, radius, comes + kPi / 2.0f + turn * static_cast<float>(i) / static_cast<float>(steps)));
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
		addTurn(outline, way[i], penWidth / 2.0f, direction(i + way.size() - 1), direction(i));
	return outline;
}

} // namespace fonts
