#pragma once

#include "engine/core/Geometry.h"

#include <initializer_list>
#include <string_view>
#include <vector>

namespace letters {

struct WritingSystem;

/// A point that the middle of the pen runs through, in units of the letter's space: x from the letter's left
/// edge, y from its foot, 300 high.
struct Vertex {
	float x;
	float y;
	/// The pen turns sharply here: the smooth curve ends and another one begins.
	bool isCorner = false;
};
inline constexpr bool corner = true;

/// One movement of the pen: a smooth curve through its vertices, in writing direction. A single vertex is a
/// dot.
struct Stroke {
	/// How many points of the curve a finger has to follow, its ends among them: its length / 3 + 1.
	/// `asGiven` takes the vertices themselves, which suits marks too small for a curve.
	int tracePoints;
	std::initializer_list<Vertex> vertices;
	/// Units between the path points, if they aren't every fifth trace point.
	float pathSpacing = 0.0f;
};
inline constexpr int asGiven = 0;

struct Letter {
	std::string_view key;
	std::initializer_list<Stroke> strokes;
	/// A letter that is written like one of another writing system has that one's strokes and none of its
	/// own.
	const WritingSystem* lender = nullptr;
	std::string_view lenderKey = {};

	/// The letter that holds this one's strokes.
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
