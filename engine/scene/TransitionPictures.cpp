#include "engine/scene/TransitionPictures.h"

#include "engine/render/Renderer.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine {

namespace {

constexpr float kPi = static_cast<float>(M_PI);
constexpr float kFarAway = 1e6f; // units
constexpr int kRows = 8;

// The page wraps around a lying roll that moves across the screen from the lower right corner to the left.
constexpr float kRollRadius = 0.09f;    // share of the screen's width
constexpr float kRollLean = 0.22f;      // radians by which the roll leans to the right at its top
constexpr int kBandsAroundRoll = 24;    // flat pieces that make the round part
constexpr float kShadowReach = 1.6f;    // how far the page's shadow reaches, in radii
constexpr float kShadowOpacity = 0.35f; // at its darkest
constexpr int kTurnedShadowLayers = 8;
constexpr float kTurnedShadowOpacity = 0.03f; // of each layer
constexpr float kShadeOfFront = 0.35f;        // darkness where the paper stands upright
constexpr float kShadeOfBack = 0.21f;
constexpr Colour kPaper{250, 247, 240};
constexpr Colour kShiningThrough{255, 255, 255, 30}; // the picture, seen from the paper's back

float smooth(float share) {
	return share * share * (3.0f - 2.0f * share);
}

/// A page's points are told by how far they lie along the way of the
/// roll: `along` grows towards where it comes from.
struct Roll {
	Vec2 way;     // of length 1
	float radius; // in units
	float edge;   // where the page leaves the ground

	float along(Vec2 point) const { return point.x * way.x + point.y * way.y; }

	/// Where a point of the page has gone, seen from above.
	Vec2 bent(Vec2 point) const {
		const float beyond = along(point) - edge;
		if (beyond <= 0.0f)
			return point;
		const float halfTurn = kPi * radius;
		const float reach = beyond < halfTurn ? radius * std::sin(beyond / radius) : halfTurn - beyond;
		return point + way * (reach - beyond);
	}
};

/// The part of a convex polygon where `along` is at least (or, mirrored, at most) `limit`.
std::vector<Vec2> cut(const std::vector<Vec2>& polygon, const Roll& roll, float limit, float side) {
	std::vector<Vec2> kept;
	for (std::size_t i = 0; i < polygon.size(); ++i) {
		const Vec2 from = polygon[i];
		const Vec2 to = polygon[(i + 1) % polygon.size()];
		const float fromInside = (roll.along(from) - limit) * side;
		const float toInside = (roll.along(to) - limit) * side;
		if (fromInside >= 0.0f)
			kept.push_back(from);
		if ((fromInside >= 0.0f) != (toInside >= 0.0f))
			kept.push_back(from + (to - from) * (fromInside / (fromInside - toInside)));
	}
	return kept;
}

Colour shadowOf(float opacity) {
	return {0, 0, 0, static_cast<int>(std::lround(opacity * 255.0f))};
}

class PagePainter {
public:
	PagePainter(Renderer& renderer, Texture* picture, const Rect& visible, const Roll& roll)
		: renderer_(renderer), picture_(picture), visible_(visible), roll_(roll) {
		page_ = {visible.origin,
		         {visible.maxX(), visible.minY()},
		         {visible.maxX(), visible.maxY()},
		         {visible.minX(), visible.maxY()}};
	}

	/// The page between two lines across the roll's way, with a paint for each line.
	template <typename Place>
	void drawBand(Texture* texture, float from, float to, Colour paintFrom, Colour paintTo,
	              const Place& placeOf) {
		const std::vector<Vec2> band = cut(cut(page_, roll_, from, 1.0f), roll_, to, -1.0f);
		std::vector<Vertex> corners;
		const auto add = [&](Vec2 point) {
			const float share =
				to > from ? std::clamp((roll_.along(point) - from) / (to - from), 0.0f, 1.0f) : 0.0f;
			const Vec2 texel((point.x - visible_.minX()) / visible_.size.width,
			                 (visible_.maxY() - point.y) / visible_.size.height);
			corners.push_back(Vertex::painted(placeOf(point), texel, mix(paintFrom, paintTo, share), 1.0f));
		};
		for (std::size_t i = 2; i < band.size(); ++i) {
			add(band[0]);
			add(band[i - 1]);
			add(band[i]);
		}
		if (!corners.empty())
			renderer_.drawTriangles(texture, corners);
	}

	/// What lies still on the ground.
	void drawFlatPart() {
		drawBand(picture_, -kFarAway, roll_.edge, kWhite, kWhite, [](Vec2 point) { return point; });
	}

	/// The part that bends up and over, from the ground on, so that what lies higher is drawn later.
	void drawBentPart() {
		for (int i = 0; i < kBandsAroundRoll; ++i)
			drawPaper(bandStart(i), bandStart(i + 1), turnAt(i), turnAt(i + 1));
		drawPaper(bandStart(kBandsAroundRoll), kFarAway, kPi, kPi);
	}

	/// On the part that still lies flat: a few faint layers, each a little further out, make a soft edge.
	void drawShadowOfTurnedPart() {
		const Colour faint = shadowOf(kTurnedShadowOpacity);
		for (int layer = 1; layer <= kTurnedShadowLayers; ++layer) {
			const Vec2 offset = roll_.way * (roll_.radius * -0.05f * static_cast<float>(layer));
			const auto placeOf = [&](Vec2 point) { return roll_.bent(point) + offset; };
			for (int i = kBandsAroundRoll / 2; i <= kBandsAroundRoll; ++i)
				drawBand(nullptr, bandStart(i), i < kBandsAroundRoll ? bandStart(i + 1) : kFarAway, faint,
				         faint, placeOf);
		}
	}

	/// Darkens the ground from one line across the way to another.
	void drawShadow(float from, float to, float opacityFrom, float opacityTo) {
		drawBand(nullptr, from, to, shadowOf(opacityFrom), shadowOf(opacityTo),
		         [](Vec2 point) { return point; });
	}

private:
	static float turnAt(int band) { return kPi * static_cast<float>(band) / kBandsAroundRoll; }
	float bandStart(int band) const { return roll_.edge + roll_.radius * turnAt(band); }

	/// A band of the page that has turned by an angle from `turnFrom` to `turnTo`: its picture up to a
	/// quarter of a full turn, then its back.
	void drawPaper(float from, float to, float turnFrom, float turnTo) {
		const auto placeOf = [this](Vec2 point) { return roll_.bent(point); };
		const bool showsBack = turnFrom + turnTo > kPi;
		const auto lit = [=](float turn, Colour paper) {
			return mix(paper, kBlack, std::sin(turn) * (showsBack ? kShadeOfBack : kShadeOfFront));
		};
		if (!showsBack) {
			drawBand(picture_, from, to, lit(turnFrom, kWhite), lit(turnTo, kWhite), placeOf);
			return;
		}
		drawBand(nullptr, from, to, lit(turnFrom, kPaper), lit(turnTo, kPaper), placeOf);
		drawBand(picture_, from, to, kShiningThrough, kShiningThrough, placeOf);
	}

	Renderer& renderer_;
	Texture* picture_;
	Rect visible_;
	Roll roll_;
	std::vector<Vec2> page_;
};

} // namespace

void drawTurningPage(Renderer& renderer, Texture* picture, const Rect& visible, float share) {
	Roll roll;
	roll.radius = visible.size.width * kRollRadius;
	roll.way = {std::cos(kRollLean), -std::sin(kRollLean)};
	// From where the roll just touches the lower right corner to where
	// even the page's far end has left the screen.
	const float first = roll.along({visible.maxX(), visible.minY()});
	const float last = roll.along({visible.minX(), visible.maxY()}) - roll.radius * (1.0f + kShadowReach);
	roll.edge = first + (last - first) * 0.5f * (share + smooth(share));

	PagePainter page(renderer, picture, visible, roll);
	const float side = roll.edge + roll.radius;
	page.drawShadow(roll.edge, side, kShadowOpacity, kShadowOpacity);
	page.drawShadow(side, side + roll.radius * kShadowReach, kShadowOpacity, 0.0f);
	page.drawFlatPart();
	page.drawShadowOfTurnedPart();
	page.drawBentPart();
}

void drawPartingRows(Renderer& renderer, Texture* picture, const Rect& visible, float share) {
	const float way = visible.size.width * smooth(share);
	const float height = visible.size.height / kRows;
	for (int row = 0; row < kRows; ++row) {
		const float shift = row % 2 == 0 ? -way : way;
		const Rect place(visible.minX() + shift, visible.maxY() - height * static_cast<float>(row + 1),
		                 visible.size.width, height);
		const Rect texels(0.0f, static_cast<float>(row) / kRows, 1.0f, 1.0f / kRows);
		renderer.drawRect(picture, place, texels, Transform(), kWhite, 1.0f);
	}
}

} // namespace engine
