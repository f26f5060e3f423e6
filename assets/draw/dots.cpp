#include "assets/draw/pictures.h"

#include <array>
#include <cmath>
#include <numbers>
#include <string>

namespace art {

namespace {

// A painted dot settles at half this width, a little narrower than the letter, with the next one 3 units further on.
// So each covers all of the one before but its rim, and a pattern shows as what its rim leaves behind.
constexpr double kWidth = 44.0; // units
constexpr double kMiddle = kWidth / 2.0;
constexpr double kRadius = 20.0;

struct Colours {
	Colour main, second;
};
constexpr std::array<Colours, 6> kColours = {{{kCoral, kYellow},
                                              {kAzure, kMint},
                                              {kViolet, kPink},
                                              {kMint, kYellow},
                                              {kPink, kCoral},
                                              {kViolet, kAzure}}};

using Pattern = void (*)(Picture&, const Colours&);

/// Beads on a string.
void bead(Picture& picture, const Colours& colours) {
	picture.circle(0.0, 0.0, kRadius).fill(colours.main.towards(kInk, 0.3));
	picture.circle(0.0, 0.0, kRadius - 2.5).fill(colours.main.towards(kSnow, 0.35), colours.main);
}

/// A ribbon that shows its other side in the bends.
void ribbon(Picture& picture, const Colours& colours) {
	picture.circle(0.0, 0.0, kRadius).fill(colours.main);
	picture.arc(0.0, 0.0, kRadius, -45.0, 135.0).fill(colours.second);
}

/// Threads side by side.
void threads(Picture& picture, const Colours& colours) {
	const std::array<Colour, 4> threads = {colours.main, colours.second, colours.main.towards(kSnow, 0.5), colours.main};
	for (int i = 0; i < 4; ++i) {
		const double reach = 15.0 - 10.0 * i;
		picture.circle(-reach * 0.9, reach * 0.6, 6.5).fill(threads[i]);
	}
}

void flower(Picture& picture, const Colours& colours) {
	for (int petal = 0; petal < 6; ++petal) {
		const double angle = petal * std::numbers::pi / 3.0;
		picture.circle(12.5 * std::cos(angle), 12.5 * std::sin(angle), 7.5)
		    .fill(petal % 2 == 0 ? colours.main : colours.main.towards(colours.second, 0.6));
	}
	picture.circle(0.0, 0.0, 8.0).fill(colours.second);
}

void star(Picture& picture, const Colours& colours) {
	drawStar(picture, 0.0, 0.0, kRadius + 1.5, colours.main.towards(colours.second, 0.5), colours.main);
}

/// A soft tube.
void tube(Picture& picture, const Colours& colours) {
	picture.circle(0.0, 0.0, kRadius).fill(colours.main.at(0.5));
	picture.circle(0.0, 0.0, kRadius - 5.0).fill(colours.second.at(0.5));
	picture.circle(0.0, 0.0, kRadius - 11.0).fill(kSnow.at(0.8));
}

constexpr std::array<Pattern, 6> kPatterns = {bead, ribbon, threads, flower, star, tube};

Picture dot(Pattern pattern, const Colours& colours) {
	Picture picture(kWidth, kWidth, 2.0);
	picture.at(kMiddle, kMiddle, 1.0, [&] { pattern(picture, colours); });
	return picture;
}

} // namespace

void addDots(SpriteSheet& sheet) {
	int number = 0;
	for (const Colours& colours : kColours)
		for (const Pattern pattern : kPatterns)
			sheet.add("pattern_stroke_" + std::to_string(++number) + ".png", dot(pattern, colours));
	sheet.add("pattern_one.png", dot(bead, {kCoral, kYellow}));

	// Runs along the way at half its size.
	Picture light(20.0, 20.0);
	light.circle(10.0, 10.0, 7.0).fill(kAzure);
	light.circle(10.0, 10.0, 4.0).fill(kSnow);
	sheet.add("path_dot_grident.png", std::move(light));
}

} // namespace art
