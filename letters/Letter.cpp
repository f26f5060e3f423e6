#include "letters/Letter.h"

#include "letters/WritingSystem.h"

#include <span>

namespace letters {

using engine::Vec2;

namespace {

constexpr int kPiecesPerSpan = 24; // straight pieces that stand for the curve from one vertex to the next
constexpr std::size_t kTracePointsPerPathPoint = 5;

/// A chain of short straight pieces that can be asked for the point at a distance from its start.
class Course {
public:
	void add(Vec2 point) {
		if (!points_.empty())
			length_ += points_.back().distanceTo(point);
		points_.push_back(point);
		distances_.push_back(length_);
	}

	float length() const { return length_; }

	/// `spacing` apart, from the start on. Where rounding decides whether one more lies on the end, it does.
	std::vector<Vec2> pointsEvery(float spacing) const {
		return points(static_cast<int>(length_ / spacing + 0.01f) + 1, spacing);
	}

	/// Spread evenly, both ends among them.
	std::vector<Vec2> spread(int count) const {
		std::vector<Vec2> result = points(count, length_ / static_cast<float>(count - 1));
		result.back() = points_.back();
		return result;
	}

private:
	std::vector<Vec2> points(int count, float spacing) const {
		std::vector<Vec2> result;
		result.reserve(static_cast<std::size_t>(count));
		std::size_t end = 1;
		for (int i = 0; i < count; ++i) {
			const float distance = spacing * static_cast<float>(i);
			while (end + 1 < points_.size() && distances_[end] < distance)
				++end;
			const Vec2 start = points_[end - 1];
			const float piece = distances_[end] - distances_[end - 1];
			const float share = std::min((distance - distances_[end - 1]) / piece, 1.0f);
			result.push_back(start + (points_[end] - start) * share);
		}
		return result;
	}

	std::vector<Vec2> points_;
	std::vector<float> distances_;
	float length_ = 0.0f;
};

/// Adds the curve from `b` to `c`, its start left out; `a` and `d` are the vertices before and after. It is a
/// centripetal Catmull-Rom spline, which makes neither loops nor cusps between unevenly spaced vertices.
void addSpan(Course& course, Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
	const float before = std::sqrt(a.distanceTo(b));
	const float here = std::sqrt(b.distanceTo(c));
	const float after = std::sqrt(c.distanceTo(d));
	const Vec2 startSlope = ((b - a) / before - (c - a) / (before + here) + (c - b) / here) * here;
	const Vec2 endSlope = ((c - b) / here - (d - b) / (here + after) + (d - c) / after) * here;
	const Vec2 squared = (c - b) * 3.0f - startSlope * 2.0f - endSlope;
	const Vec2 cubed = (b - c) * 2.0f + startSlope + endSlope;
	for (int i = 1; i < kPiecesPerSpan; ++i) {
		const float t = static_cast<float>(i) / kPiecesPerSpan;
		course.add(b + (startSlope + (squared + cubed * t) * t) * t);
	}
	course.add(c);
}

Vec2 position(const Vertex& vertex) {
	return {vertex.x, vertex.y};
}

/// The neighbour that a vertex at an end or at a corner lacks is the mirror image of the one that it has.
Course courseThrough(std::span<const Vertex> vertices) {
	Course course;
	course.add(position(vertices.front()));
	for (std::size_t i = 0; i + 1 < vertices.size(); ++i) {
		const Vec2 start = position(vertices[i]);
		const Vec2 end = position(vertices[i + 1]);
		const bool startsHere = i == 0 || vertices[i].isCorner;
		const bool endsHere = i + 2 == vertices.size() || vertices[i + 1].isCorner;
		addSpan(course, startsHere ? start * 2.0f - end : position(vertices[i - 1]), start, end,
		        endsHere ? end * 2.0f - start : position(vertices[i + 2]));
	}
	return course;
}

std::vector<Vec2> everyFifth(const std::vector<Vec2>& tracePoints) {
	std::vector<Vec2> result;
	for (std::size_t i = 0; i < tracePoints.size(); i += kTracePointsPerPathPoint)
		result.push_back(tracePoints[i]);
	return result;
}

void addStroke(LetterPoints& points, const Stroke& stroke) {
	std::vector<Vec2> tracePoints;
	if (stroke.tracePoints == asGiven || stroke.vertices.size() == 1) {
		for (const Vertex& vertex : stroke.vertices)
			tracePoints.push_back(position(vertex));
		points.pathPoints.push_back(everyFifth(tracePoints));
	} else {
		const Course course = courseThrough(stroke.vertices);
		tracePoints = course.spread(stroke.tracePoints);
		points.pathPoints.push_back(stroke.pathSpacing > 0.0f ? course.pointsEvery(stroke.pathSpacing)
		                                                      : everyFifth(tracePoints));
	}
	points.tracePoints.push_back(std::move(tracePoints));
}

} // namespace

const Letter& Letter::original() const {
	return lender ? *lender->find(lenderKey) : *this;
}

LetterPoints pointsOf(const Letter& letter) {
	LetterPoints points;
	for (const Stroke& stroke : letter.original().strokes)
		addStroke(points, stroke);
	return points;
}

} // namespace letters
