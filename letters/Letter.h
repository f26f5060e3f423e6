#pragma once

#include "engine/core/Geometry.h"

#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <vector>

namespace letters {

struct WritingSystem;

/// What letters are written with: a flat list, in which `stroke()` begins each movement of the pen, and the
/// points that the middle of the pen runs through follow it in writing direction. A single point is a dot.
///
/// Points are in units of the letter's space: x from the letter's left edge, y from its foot, 300 high. The
/// curve through a stroke's points is smooth; only at a `corner` does the pen turn sharply.
class Mark {
public:
	enum Kind : std::uint8_t { Smooth, Corner, Stroke };

	constexpr Mark(double x, double y, Kind kind = Smooth)
		: x_(static_cast<std::int32_t>(inHundredths(x))), y_(static_cast<std::int16_t>(inHundredths(y))),
		  kind_(kind) {}

	Kind kind() const { return kind_; }
	/// Of a point.
	engine::Vec2 position() const {
		return {static_cast<float>(x_) / 100.0f, static_cast<float>(y_) / 100.0f};
	}
	/// Of a stroke's beginning, as given to `stroke()`.
	int tracePoints() const { return x_ / 100; }
	float pathSpacing() const { return position().y; }

private:
	/// Cutting off the rest rounds the value.
	static constexpr double inHundredths(double value) { return value * 100.0 + (value < 0.0 ? -0.5 : 0.5); }

	// Whole numbers, because the letters hold 46,000 marks, and floats would take half as much room again.
	std::int32_t x_;
	std::int16_t y_;
	Kind kind_;
};
inline constexpr Mark::Kind corner = Mark::Corner;

inline constexpr int byLength = 0; // trace points: as many as make them lie 3 units apart
inline constexpr int asGiven = -1; // trace points: the stroke's own, which suits marks too small for a curve

/// Begins a stroke. `tracePoints` says how many points of the curve a finger has to follow, its ends among
/// them; `pathSpacing` how many units lie between the path points, if they aren't every fifth trace point.
constexpr Mark stroke(int tracePoints = byLength, double pathSpacing = 0.0) {
	return {static_cast<double>(tracePoints), pathSpacing, Mark::Stroke};
}

struct Letter {
	std::string_view key;
	std::initializer_list<Mark> marks;
	/// A letter that is written like one of another writing system has that one's marks and none of its own.
	const WritingSystem* lender = nullptr;
	std::string_view lenderKey = {};

	/// The letter that holds this one's marks.
	const Letter& original() const;
};

/// The points of one stroke after the other, each from the stroke's start to its end.
using StrokePoints = std::vector<std::vector<engine::Vec2>>;

struct LetterPoints {
	/// What a finger follows, 3 units apart.
	StrokePoints tracePoints;
	/// Where arrows show the way, 15 units apart, from each stroke's first trace point on.
	StrokePoints pathPoints;
};

LetterPoints pointsOf(const Letter& letter);

} // namespace letters
