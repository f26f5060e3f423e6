#include "assets/draw/pictures.h"

#include <array>
#include <string>

namespace art {

namespace {

// A painted dot settles at half this width, a little narrower than the letter, with the next one 3 units
// further on. So each covers all of the one before but its rim, and a pattern shows as what its rim leaves
// behind. Colours that change softly along the rim leave a smooth line, hard edges would fray it.
constexpr double kWidth = 44.0; // units
constexpr double kMiddle = kWidth / 2.0;
constexpr double kRadius = 20.0;

struct Colours {
	Colour main, second;
};
constexpr std::array<Colours, 6> kColours = {{{kCoral, kOrange},
                                              {kAzure, kMint},
                                              {kViolet, kPink},
                                              {kMint, kAzure},
                                              {kPink, kOrange},
                                              {kOrange, kPink}}};

/// A disc whose colour changes on its way around: one colour after another, the first to the right,
/// clockwise.
void wheel(Picture& picture, const std::vector<Colour>& colours) {
	constexpr int kSteps = 90;
	for (int step = 0; step < kSteps; ++step) {
		const double place = static_cast<double>(step) * colours.size() / kSteps;
		const auto index = static_cast<std::size_t>(place);
		const double angle = step * 360.0 / kSteps;
		picture.slice(0.0, 0.0, kRadius, angle, angle + 360.0 / kSteps + 1.0);
		picture.fill(colours[index].towards(colours[(index + 1) % colours.size()], place - index));
	}
}

using Pattern = void (*)(Picture&, const Colours&);

/// A caterpillar, its rings edged with light.
void rings(Picture& picture, const Colours& colours) {
	picture.circle(0.0, 0.0, kRadius).fill(colours.main.towards(kSnow, 0.45));
	picture.circle(0.0, 0.0, kRadius - 1.4).fill(colours.main);
	picture.circle(-6.0, -5.0, 2.6).circle(6.0, -5.0, 2.6).fill(kSnow);
	picture.arc(0.0, 0.0, 9.0, 35.0, 145.0).stroke(kSnow, 3.0);
}

/// A ribbon that shows its other side in the bends, with a heart at its end.
void ribbon(Picture& picture, const Colours& colours) {
	const Colour front = colours.main, back = colours.second;
	wheel(picture, {back, back, back, back, back, front, front, front, front, front, front, back});
	picture.circle(-4.6, -3.0, 5.2).circle(4.6, -3.0, 5.2).fill(kSnow);
	picture.outline({{8.0, 0.5}, {0.0, 8.5}, {-8.0, 0.5}, {0.0, -2.0}}).fillRounded(kSnow, 2.6);
}

/// All colours in turn, as the line turns.
void rainbow(Picture& picture, const Colours& colours) {
	wheel(picture, {colours.main, colours.second, colours.second.towards(kSnow, 0.45), kPink, kViolet});
	drawStar(picture, 0.0, 0.0, 11.0, kSnow, kSnow);
}

/// A stick of rock, with a flower at its end.
void flower(Picture& picture, const Colours& colours) {
	const Colour light = colours.main.towards(kSnow, 0.55);
	wheel(picture, {colours.main, colours.main, light, light, colours.main, colours.main, light, light,
	                colours.main, colours.main, light, light});
	for (int petal = 0; petal < 6; ++petal)
		picture.turned(0.0, 0.0, petal * 60.0, [&] { picture.ellipse(8.5, 0.0, 5.0, 4.2); });
	picture.fill(kSnow);
	picture.circle(0.0, 0.0, 4.5).fill(colours.second);
}

/// A balloon, lit from the upper left.
void balloon(Picture& picture, const Colours& colours) {
	const Colour shade = colours.main.towards(kInk, 0.3);
	wheel(picture, {colours.main, shade, colours.main, colours.main.towards(kSnow, 0.15),
	                colours.main.towards(kSnow, 0.75), colours.main.towards(kSnow, 0.15)});
	drawStar(picture, 0.0, 0.0, 12.0, kSnow, colours.second.towards(kSnow, 0.6));
}

/// Two threads twined.
void braid(Picture& picture, const Colours& colours) {
	const Colour light = colours.second.towards(kSnow, 0.6);
	wheel(picture, {colours.main, colours.main, light, colours.second, colours.main, colours.main, light,
	                colours.second});
	picture.circle(0.0, 0.0, 7.0).fill(kSnow);
}

constexpr std::array<Pattern, 6> kPatterns = {rings, ribbon, rainbow, flower, balloon, braid};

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
	sheet.add("pattern_one.png", dot(rings, {kCoral, kOrange}));

	// Runs along the way at half its size.
	Picture light(20.0, 20.0);
	light.circle(10.0, 10.0, 7.0).fill(kAzure);
	light.circle(10.0, 10.0, 4.0).fill(kSnow);
	sheet.add("path_dot_grident.png", std::move(light));
}

} // namespace art
