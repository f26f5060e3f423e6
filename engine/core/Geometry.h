#pragma once

#include <algorithm>
#include <cmath>

namespace engine {

/// A point or a direction: x to the right, y upwards, in design units unless a name says otherwise.
struct Vec2 {
	float x = 0.0f;
	float y = 0.0f;

	constexpr Vec2() = default;
	constexpr Vec2(float x, float y) : x(x), y(y) {}

	constexpr Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
	constexpr Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
	constexpr Vec2 operator-() const { return {-x, -y}; }
	constexpr Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
	constexpr Vec2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
	constexpr Vec2& operator+=(Vec2 other) { return *this = *this + other; }
	constexpr Vec2& operator-=(Vec2 other) { return *this = *this - other; }
	constexpr bool operator==(const Vec2&) const = default;

	float length() const { return std::sqrt(x * x + y * y); }
	float distanceTo(Vec2 other) const { return (*this - other).length(); }
};

struct Size {
	float width = 0.0f;
	float height = 0.0f;

	constexpr Size() = default;
	constexpr Size(float width, float height) : width(width), height(height) {}

	constexpr Size operator*(float factor) const { return {width * factor, height * factor}; }
	constexpr Size operator/(float divisor) const { return {width / divisor, height / divisor}; }
	constexpr bool operator==(const Size&) const = default;
	constexpr bool isEmpty() const { return width <= 0.0f || height <= 0.0f; }
	constexpr Vec2 centre() const { return {width * 0.5f, height * 0.5f}; }
};

/// An upright rectangle, from its lower-left corner. Its edges belong to it.
struct Rect {
	Vec2 origin;
	Size size;

	constexpr Rect() = default;
	constexpr Rect(Vec2 origin, Size size) : origin(origin), size(size) {}
	constexpr Rect(float x, float y, float width, float height) : origin(x, y), size(width, height) {}
	/// From one corner to the opposite one, whichever comes first.
	static Rect between(Vec2 a, Vec2 b) {
		return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
	}

	constexpr float minX() const { return origin.x; }
	constexpr float minY() const { return origin.y; }
	constexpr float maxX() const { return origin.x + size.width; }
	constexpr float maxY() const { return origin.y + size.height; }
	constexpr Vec2 centre() const { return origin + size.centre(); }
	constexpr bool contains(Vec2 point) const {
		return point.x >= minX() && point.x <= maxX() && point.y >= minY() && point.y <= maxY();
	}
	constexpr bool intersects(const Rect& other) const {
		return minX() < other.maxX() && other.minX() < maxX() && minY() < other.maxY() &&
		       other.minY() < maxY();
	}
	constexpr bool operator==(const Rect&) const = default;
};

/// Turns points of one space into points of another: x' = a·x + c·y + tx, y' = b·x + d·y + ty.
struct Transform {
	float a = 1.0f, b = 0.0f, c = 0.0f, d = 1.0f, tx = 0.0f, ty = 0.0f;

	constexpr Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
	/// The transform that applies `inner` first and this one after it.
	constexpr Transform operator*(const Transform& inner) const {
		return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
		        a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
		        a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
	}
	/// The way back. A transform that flattens everything (a scale of 0) has none: every point
	/// then goes to the far outside, where no touch finds it.
	constexpr Transform inverse() const {
		const float determinant = a * d - b * c;
		if (determinant == 0.0f)
			return {0.0f, 0.0f, 0.0f, 0.0f, -1e9f, -1e9f};
		const float k = 1.0f / determinant;
		return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
	}
	constexpr bool operator==(const Transform&) const = default;
};

} // namespace engine
