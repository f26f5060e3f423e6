#include "letters/Letter.h"

#include "letters/WritingSystem.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace letters {

using engine::Vec2;

namespace {

constexpr int kPiecesPerSpan = 24;    // straight pieces that stand for the curve from one vertex to the next
constexpr float kTraceSpacing = 3.0f; // units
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

/// The neighbour that a vertex at an end or at a corner lacks is the mirror image of the one that it has.
Course courseThrough(std::span<const Mark> vertices) {
	Course course;
	course.add(vertices.front().position());
	for (std::size_t i = 0; i + 1 < vertices.size(); ++i) {
		const Vec2 start = vertices[i].position();
		const Vec2 end = vertices[i + 1].position();
		const bool startsHere = i == 0 || vertices[i].kind() == Mark::Corner;
		const bool endsHere = i + 2 == vertices.size() || vertices[i + 1].kind() == Mark::Corner;
		addSpan(course, startsHere ? start * 2.0f - end : vertices[i - 1].position(), start, end,
		        endsHere ? end * 2.0f - start : vertices[i + 2].position());
	}
	return course;
}

std::vector<Vec2> everyFifth(const std::vector<Vec2>& tracePoints) {
	std::vector<Vec2> result;
	for (std::size_t i = 0; i < tracePoints.size(); i += kTracePointsPerPathPoint)
		result.push_back(tracePoints[i]);
	return result;
}

bool beginsStroke(const Mark& mark) {
	return mark.kind() == Mark::Stroke;
}

int tracePointsByLength(const Course& course) {
	return std::max(static_cast<int>(std::lround(course.length() / kTraceSpacing)) + 1, 2);
}

/// A curve has no direction between two vertices in one place, so that they count as one.
std::vector<Mark> withoutRepeats(std::span<const Mark> vertices) {
	std::vector<Mark> result;
	for (const Mark& vertex : vertices)
		if (result.empty() || vertex.position() != result.back().position())
			result.push_back(vertex);
		else if (vertex.kind() == Mark::Corner)
			result.back() = vertex;
	return result;
}

void addStroke(LetterPoints& points, const Mark& start, const std::vector<Mark>& vertices) {
	std::vector<Vec2> tracePoints;
	if (start.tracePoints() == asGiven || vertices.size() == 1) {
		for (const Mark& vertex : vertices)
			tracePoints.push_back(vertex.position());
		points.pathPoints.push_back(everyFifth(tracePoints));
	} else {
		const Course course = courseThrough(vertices);
		tracePoints = course.spread(start.tracePoints() == byLength ? tracePointsByLength(course)
		                                                            : start.tracePoints());
		points.pathPoints.push_back(start.pathSpacing() > 0.0f ? course.pointsEvery(start.pathSpacing())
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
	const std::span<const Mark> marks(letter.original().marks);
	for (auto start = marks.begin(); start != marks.end();) {
		const auto end = std::find_if(start + 1, marks.end(), beginsStroke);
		addStroke(points, *start, withoutRepeats({start + 1, end}));
		start = end;
	}
	return points;
}

} // namespace letters
