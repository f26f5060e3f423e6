/*
 * Draws moons, page dots and a star and adds them to a sprite sheet under fixed names. drawStar
 * paints into a picture that its caller owns, so other families of pictures use it too.
 */
#include "assets/draw/pictures.h"

#include <cmath>
#include <numbers>

namespace art {

namespace {

constexpr double kMoonWidth = 126.0;   // units; five with their gaps fit into a small screen
constexpr double kPageDotWidth = 14.0; // units
constexpr double kStarWidth = 96.0;    // units

struct Crater {
	double x, y, radius; // in shares of the moon's radius
};
/// Along the rim, cut by it: beside a letter, a small ring would read as one of its marks.
constexpr Crater kCraters[] = {{-0.8, -0.5, 0.18}, {0.68, -0.74, 0.13}, {0.88, 0.42, 0.2},
                               {-0.5, 0.82, 0.16}, {0.22, 0.94, 0.11},  {-0.97, 0.12, 0.08}};

Picture moon(Colour lit, Colour shade) {
	const double radius = kMoonWidth / 2.0;
	Picture picture(kMoonWidth, kMoonWidth, 16.0);
	// The light reaches 15 units beyond the moon's square, within the picture's margin of 16.
	picture.glow(radius, radius, radius + 15.0, kCream.at(0.5));
	// One unit is now the disc's radius, 61, so a crater of 0.18 is about 11 units wide from
	// middle to rim.
	picture.at(radius, radius, radius - 2.0, [&] {
		picture.circle(0.0, 0.0, 1.0).fill(lit, shade);
		picture.circle(0.0, 0.0, 1.0).inside([&] {
			for (const Crater& crater : kCraters) {
				picture.circle(crater.x, crater.y, crater.radius).fill(shade.towards(kInk, 0.12).at(0.55));
				// A smaller, lighter disc set slightly lower leaves the dark rim widest at the
				// top.
				picture.circle(crater.x, crater.y + 0.025, crater.radius * 0.86).fill(shade.at(0.7));
			}
		});
	});
	return picture;
}

Picture pageDot(bool isFilled) {
	Picture picture(kPageDotWidth, kPageDotWidth);
	const double middle = kPageDotWidth / 2.0;
	picture.circle(middle, middle, 5.0).fill(isFilled ? kYellow : kIce.at(0.55));
	return picture;
}

} // namespace

void drawStar(Picture& picture, double x, double y, double radius, Colour top, Colour foot) {
	const double rounding = radius * 0.3;
	std::vector<Point> corners;
	for (int i = 0; i < 10; ++i) {
		const double angle = (i * 36.0 - 90.0) * std::numbers::pi / 180.0;
		// Even corners are the points, odd ones the notches. Half the rounding is held back: a
		// radius of 14 gives 11.9 and about 6.7.
		const double reach = (radius - rounding / 2.0) * (i % 2 == 0 ? 1.0 : 0.56);
		corners.push_back({x + reach * std::cos(angle), y + reach * std::sin(angle)});
	}
	picture.outline(corners).fillRounded(foot, rounding);
	picture.outline(corners).fill(top, foot);
}

void addSkyBodies(SpriteSheet& sheet) {
	sheet.add("grid_white_moon.png", moon(kSnow, kCream.towards(kYellow, 0.22)));
	Picture chosen = moon(kAzure, kRoyal);
	// Centred on the disc's edge at 61, the ring covers 59 to 63 and so just touches the square's
	// sides.
	chosen.circle(kMoonWidth / 2.0, kMoonWidth / 2.0, kMoonWidth / 2.0 - 2.0).stroke(kYellow, 4.0);
	sheet.add("grid_blue_moon.png", std::move(chosen));
	sheet.add("pagination_empty.png", pageDot(false));
	sheet.add("pagination_filled.png", pageDot(true));

	Picture star(kStarWidth, kStarWidth);
	// Set 2 units low, because the two feet reach less far down than the point reaches up.
	drawStar(star, kStarWidth / 2.0, kStarWidth / 2.0 + 2.0, kStarWidth / 2.0 - 1.0,
	         kYellow.towards(kSnow, 0.5), kYellow);
	sheet.add("star_filled.png", std::move(star));
}

} // namespace art
