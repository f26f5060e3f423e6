/*
 * Cuts a sprite's picture to a pie slice and hands it to the renderer as loose triangles. A draw
 * starts at the rim straight above the middle, takes in the corners that the sweep has passed,
 * clockwise, and closes where the sweep ends. Angles are measured clockwise from straight up
 * throughout, so the corner angles and the sweep can be compared directly.
 */
#include "engine/render/ProgressTimer.h"

#include <numbers>

namespace engine {

namespace {

constexpr float kFullTurn = 2.0f * std::numbers::pi_v<float>;

/// Where a ray from `from`, `angle` clockwise from straight up, leaves the rectangle that `from` lies in.
Vec2 rimPoint(const Rect& rect, Vec2 from, float angle) {
	// Sine comes first because angle zero points up: a quarter turn gives (1, 0), to the right.
	const Vec2 direction(std::sin(angle), std::cos(angle));
	const float toSide = direction.x > 0.0f ? rect.maxX() - from.x : rect.minX() - from.x;
	const float toTop = direction.y > 0.0f ? rect.maxY() - from.y : rect.minY() - from.y;
	// A ray along one axis never meets the other pair of sides, so infinity leaves the choice to
	// the other reach. The threshold also catches a full turn, whose sine isn't quite zero in
	// floats.
	const float reachX = std::abs(direction.x) > 1e-6f ? toSide / direction.x : INFINITY;
	const float reachY = std::abs(direction.y) > 1e-6f ? toTop / direction.y : INFINITY;
	return from + direction * std::min(reachX, reachY);
}

// With x before y, atan2 counts clockwise from up, but gives the left half as negative: straight
// left is -90 degrees and becomes 270.
float angleOf(Vec2 direction) {
	const float angle = std::atan2(direction.x, direction.y);
	return angle < 0.0f ? angle + kFullTurn : angle;
}

} // namespace

ProgressTimer::ProgressTimer(const Ref<Sprite>& sprite) : sprite_(sprite) {
	setAnchor(0.5f, 0.5f);
	if (sprite_)
		setContentSize(sprite_->contentSize());
}

void ProgressTimer::draw(Renderer& renderer, const Transform& toWorld, float opacity) {
	if (!sprite_ || !sprite_->hasPicture() || percentage_ <= 0.0f)
		return;
	const Rect ink = sprite_->inkRect();
	const Rect& texels = sprite_->texels();
	// Kept inside the ink, as `rimPoint` needs a start within the rectangle.
	const Vec2 middle(std::clamp(midpoint_.x * contentSize().width, ink.minX(), ink.maxX()),
	                  std::clamp(midpoint_.y * contentSize().height, ink.minY(), ink.maxY()));
	const Colour paint = sprite_->paint();
	const auto vertex = [&](Vec2 point) {
		// Texel rows count downwards while points count upwards, hence the share measured from
		// maxY.
		const Vec2 share((point.x - ink.minX()) / ink.size.width, (ink.maxY() - point.y) / ink.size.height);
		const Vec2 texel(texels.minX() + share.x * texels.size.width,
		                 texels.minY() + share.y * texels.size.height);
		return Vertex::painted(toWorld.apply(point), texel, paint, opacity);
	};

	// A fan around the middle: along the rim from corner to corner, up to where the sweep ends.
	const float sweep = percentage_ / 100.0f * kFullTurn;
	corners_.clear();
	Vec2 before = rimPoint(ink, middle, 0.0f);
	const auto addPiece = [&](Vec2 to) {
		for (const Vec2 point : {middle, before, to})
			corners_.push_back(vertex(point));
		before = to;
	};
	for (const Vec2 rectCorner : {Vec2(ink.maxX(), ink.maxY()), Vec2(ink.maxX(), ink.minY()), ink.origin,
	                              Vec2(ink.minX(), ink.maxY())})
		if (angleOf(rectCorner - middle) < sweep)
			addPiece(rectCorner);
	// In a square at 50 percent, the corners at 45 and 135 degrees are in, and this piece ends at
	// the middle of the lower side.
	addPiece(rimPoint(ink, middle, sweep));
	renderer.drawTriangles(sprite_->texture(), corners_);
}

} // namespace engine
