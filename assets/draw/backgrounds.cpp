#include "assets/draw/pictures.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <tuple>

namespace art {

namespace {

// Wide screens cut strips off the picture's top and foot, so all that matters lies between 120 and 480.
// Narrow ones show its upper right.
constexpr double kWidth = 800.0;
constexpr double kHeight = 600.0;

constexpr Colour kZenith = Colour::of(0x101741);
// No screen puts anything here, whatever part of the picture its frame shows.
constexpr double kHutX = 784.0;

/// A mound of snow, lit by the moon along its crest alone: dark enough for white letters and for paint of any
/// colour.
struct Hill {
	double x, y;  // its top
	double reach; // units to where it has fallen by two thirds of its height
	double height;
	Colour crest, slope, foot;

	double at(double place) const {
		const double away = (place - x) / reach;
		return y + height * (1.0 - std::exp(-away * away));
	}
};

constexpr Colour kShade = kNight.towards(kDusk, 0.25);
constexpr Colour snow(double brightness) {
	return kNight.towards(kDusk, brightness);
}
constexpr Colour crest(double brightness) {
	return kDusk.towards(kIce, brightness);
}
/// From the farthest to the nearest. They cross each other, since equal ones in a row would look like waves.
constexpr Hill kFarLeft = {90.0, 372.0, 270.0, 150.0, crest(0.2), snow(0.8), kShade};
constexpr Hill kFarRight = {560.0, 394.0, 290.0, 130.0, crest(0.3), snow(0.74), kShade};
constexpr Hill kHomeHill = {800.0, 438.0, 230.0, 140.0, crest(0.6), snow(0.7), kShade};
constexpr Hill kNearHills[] = {{300.0, 436.0, 280.0, 140.0, crest(0.5), snow(0.66), kShade},
                               {10.0, 462.0, 290.0, 130.0, crest(0.7), snow(0.6), kShade},
                               {590.0, 484.0, 470.0, 110.0, crest(0.85), snow(0.55), snow(0.15)}};

void drawHill(Picture& picture, const Hill& hill, double width, double height) {
	constexpr int kSteps = 20; // from the crest's light to the slope's shade
	for (int step = 0; step <= kSteps; ++step) {
		const double shade = std::sqrt(static_cast<double>(step) / kSteps);
		std::vector<Point> corners = {{0.0, height}};
		for (double x = 0.0; x <= width; x += 4.0)
			corners.push_back({x, std::min(hill.at(x) + 1.2 * step, height)});
		corners.push_back({width, height});
		picture.outline(corners).fill(hill.crest.towards(hill.slope, shade), hill.foot);
	}
}

void drawStars(Picture& picture, double width, double height, int count) {
	std::mt19937 random(7);
	const auto between = [&random](double low, double high) {
		return low + (high - low) * (random() / 4294967296.0);
	};
	for (int i = 0; i < count; ++i) {
		const double y = height * std::pow(between(0.0, 1.0), 1.3);
		const double x = between(0.0, width);
		picture.circle(x, y, between(0.5, 1.4)).fill(kSnow.at(between(0.25, 0.7) * (1.0 - 0.7 * y / height)));
	}
}

/// A few stars nearer than the others, where no screen has a button or a title.
void drawBrightStars(Picture& picture) {
	for (const auto& [x, y, reach] : {std::tuple{146.0, 118.0, 6.0},
	                                  {244.0, 146.0, 4.5},
	                                  {30.0, 230.0, 4.5},
	                                  {556.0, 112.0, 5.0},
	                                  {612.0, 150.0, 4.0},
	                                  {776.0, 196.0, 5.5}}) {
		picture.glow(x, y, reach * 2.2, kSnow.at(0.25));
		drawTwinkle(picture, x, y, reach, kSnow.at(0.85));
	}
}

void drawFir(Picture& picture, double x, double foot, double height, Colour colour) {
	for (int tier = 0; tier < 3; ++tier) {
		const double base = foot - height * 0.25 * tier;
		const double half = height * (0.3 - 0.06 * tier);
		picture.outline({{x, base - height * 0.46}, {x + half, base}, {x - half, base}});
	}
	picture.fillRounded(colour, height * 0.08);
}

/// Woods on a far hill, hardly darker than the snow: whatever lies over them stays easy to see.
void drawWoods(Picture& picture, const Hill& hill, double from, double to) {
	std::mt19937 random(static_cast<unsigned>(from));
	for (double x = from; x < to; x += 7.0 + random() % 7) {
		const double middle = std::sin((x - from) / (to - from) * std::numbers::pi);
		drawFir(picture, x, hill.at(x) + 4.0, 13.0 + 11.0 * middle + random() % 8, snow(0.5));
	}
}

/// Someone is at home.
void drawHut(Picture& picture, double x, double foot) {
	picture.glow(x, foot - 6.0, 32.0, kYellow.at(0.35));
	picture.at(x, foot, 0.7, [&] {
		picture.box(5.0, -24.0, 4.0, 10.0, 1.0).fill(kInk);
		picture.box(4.2, -25.0, 5.6, 2.4, 1.2).fill(kSnow);
		picture.box(-11.0, -12.0, 22.0, 13.0, 1.5).fill(kInk);
		picture.outline({{0.0, -21.0}, {13.0, -12.0}, {-13.0, -12.0}}).fillRounded(kIce, 3.5);
		picture.outline({{0.0, -21.5}, {12.5, -13.0}, {-12.5, -13.0}}).fillRounded(kSnow, 2.5);
		picture.box(-8.0, -8.5, 6.0, 6.0, 1.0).box(2.0, -8.5, 6.0, 6.0, 1.0).fill(kCream, kYellow);
	});
}

Picture landscape() {
	Picture picture(kWidth, kHeight);
	picture.box(0.0, 0.0, kWidth, 460.0).fill(kZenith, kDusk.towards(kNight, 0.12));
	drawStars(picture, kWidth, 330.0, 90);
	drawBrightStars(picture);
	drawWoods(picture, kFarLeft, 6.0, 138.0);
	drawHill(picture, kFarLeft, kWidth, kHeight);
	drawWoods(picture, kFarRight, 560.0, 700.0);
	drawHill(picture, kFarRight, kWidth, kHeight);
	drawHut(picture, kHutX, kHomeHill.at(kHutX) + 0.5);
	drawHill(picture, kHomeHill, kWidth, kHeight);
	for (const Hill& hill : kNearHills)
		drawHill(picture, hill, kWidth, kHeight);
	return picture;
}

} // namespace

void saveBackgrounds(const std::filesystem::path& folder) {
	landscape().save(folder / "background.png");

	// The same sky without land, and a veil to lie over it.
	Picture sky(200.0, 150.0);
	sky.box(0.0, 0.0, 200.0, 150.0).fill(kZenith, kDusk);
	drawStars(sky, 200.0, 150.0, 24);
	sky.save(folder / "a_bg.png");
	Picture veil(32.0, 32.0);
	veil.box(0.0, 0.0, 32.0, 32.0).fill(kNight.at(0.5));
	veil.save(folder / "bg_tran.png");
}

void addGrounds(SpriteSheet& sheet) {
	constexpr double kGroundWidth = 400.0;
	constexpr double kGroundHeight = 160.0;
	Picture ground(kGroundWidth, kGroundHeight);
	drawHill(ground, {150.0, 40.0, 180.0, 24.0, kSnow, kSnow, kIce}, kGroundWidth, kGroundHeight);
	sheet.add("gameplay/level_backgrounds/1/ground_01.png", std::move(ground));
}

} // namespace art
