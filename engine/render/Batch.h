#pragma once

#include "engine/core/Geometry.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

namespace engine {

/// A corner as the graphics read it.
struct Corner {
	Vec2 position;
	Vec2 texel;
	std::uint8_t r, g, b, a;
	std::uint8_t ink;
	std::uint8_t unused[3];
};

/// An upright box around points.
struct Bounds {
	Vec2 low{INFINITY, INFINITY};
	Vec2 high{-INFINITY, -INFINITY};

	void add(Vec2 point) {
		low = {std::min(low.x, point.x), std::min(low.y, point.y)};
		high = {std::max(high.x, point.x), std::max(high.y, point.y)};
	}
	bool touches(const Bounds& other) const {
		return low.x <= other.high.x && low.y <= other.high.y && other.low.x <= high.x &&
		       other.low.y <= high.y;
	}
};

/// Quads that go out in one draw call, since they show one texture or none.
class Batch {
public:
	static constexpr int kMostQuads = 4096; // its corners have to be countable in 16 bits

	Ref<Texture> texture; // null while they are all plain
	std::vector<Corner> corners;

	bool takes(const Texture* wanted) const {
		return (!wanted || !texture || texture == wanted) && corners.size() < kMostQuads * 4;
	}
	/// Whether a quad may lie over or under one of these.
	bool touches(const Bounds& quad) {
		for (; measured_ < corners.size(); ++measured_)
			bounds_.add(corners[measured_].position);
		return bounds_.touches(quad);
	}
	void clear() {
		texture = nullptr;
		corners.clear();
		bounds_ = {};
		measured_ = 0;
	}

private:
	Bounds bounds_; // of the first corners; the others are only measured when that matters
	std::size_t measured_ = 0;
};

} // namespace engine
