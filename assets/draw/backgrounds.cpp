#include "assets/draw/pictures.h"

#include <cmath>
#include <random>
#include <tuple>

namespace art {

namespace {

// Wide screens cut strips off the picture's top and foot, so all that matters lies between 120 and 480.
constexpr double kWidth = 800.0;
constexpr double kHeight = 600.0;

/// A soft ridge: a few slow waves laid over each other.
struct Ridge {
	double y;      // units from the top, on average
	double height; // of its waves
	double phase;
	Colour top, foot;

	double at(double x) const {
		return y - height * (0.6 * std::sin(x / 170.0 + phase) + 0.4 * std::sin(x / 71.0 + 2.3 * phase));
	}
};

/// Snow under the night sky: bright enough to see, dark enough for white letters.
constexpr Colour kFarSnow = kDusk.towards(kIce, 0.25);
constexpr Ridge kRidges[] = {
	{392.0, 26.0, 0.6, kFarSnow, kDusk.towards(kNight, 0.25)},
	{440.0, 20.0, 2.9, kDusk.towards(kIce, 0.12), kDusk.towards(kNight, 0.45)},
	{492.0, 14.0, 5.0, kDusk.towards(kNight, 0.1), kNight.towards(kDusk, 0.35)},
};

void drawRidge(Picture& picture, const Ridge& ridge, double width, double height) {
	std::vector<Point> corners = {{0.0, height}};
	for (double x = 0.0; x <= width; x += 4.0)
		corners.push_back({x, ridge.at(x)});
	corners.push_back({width, height});
	picture.outline(corners).fill(ridge.top, ridge.foot);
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

/// A few stars nearer than the others.
void drawBrightStars(Picture& picture) {
	for (const auto& [x, y, reach] : {std::tuple{146.0, 122.0, 6.0},
	                                  {250.0, 156.0, 4.5},
	                                  {318.0, 212.0, 4.0},
	                                  {516.0, 158.0, 5.0},
	                                  {584.0, 236.0, 4.0},
	                                  {660.0, 118.0, 5.5}}) {
		picture.glow(x, y, reach * 2.2, kSnow.at(0.25));
		drawTwinkle(picture, x, y, reach, kSnow.at(0.85));
	}
}

void drawTree(Picture& picture, double x, double foot, double height, Colour colour) {
	picture.box(x - height * 0.04, foot - height * 0.15, height * 0.08, height * 0.18)
		.fill(colour.towards(kNight, 0.4));
	for (int tier = 0; tier < 3; ++tier) {
		const double base = foot - height * (0.1 + 0.25 * tier);
		const double half = height * (0.26 - 0.06 * tier);
		picture.outline({{x, base - height * 0.38}, {x + half, base}, {x - half, base}})
			.fillRounded(colour, height * 0.05);
	}
}

/// Someone is at home.
void drawHut(Picture& picture, double x, double foot) {
	picture.glow(x, foot - 6.0, 38.0, kCream.at(0.2));
	picture.box(x + 5.0, foot - 23.0, 4.0, 10.0, 1.0).fill(kInk);
	picture.box(x - 11.0, foot - 12.0, 22.0, 13.0, 1.5).fill(kInk);
	picture.outline({{x, foot - 21.0}, {x + 13.0, foot - 12.0}, {x - 13.0, foot - 12.0}})
		.fillRounded(kIce, 3.0);
	picture.box(x - 7.0, foot - 8.0, 5.0, 5.5, 1.0).box(x + 2.0, foot - 8.0, 5.0, 5.5, 1.0).fill(kYellow);
}

Picture landscape() {
	Picture picture(kWidth, kHeight);
	picture.box(0.0, 0.0, kWidth, 420.0).fill(kNight, kDusk);
	drawStars(picture, kWidth, 330.0, 110);
	drawBrightStars(picture);
	drawRidge(picture, kRidges[0], kWidth, kHeight);
	drawRidge(picture, kRidges[1], kWidth, kHeight);
	drawHut(picture, 624.0, kRidges[1].at(624.0) + 2.0);
	const Colour needles = kDusk.towards(kNight, 0.42);
	for (const auto& [x, height] : {std::pair{209.0, 44.0}, {230.0, 31.0}, {656.0, 42.0}, {676.0, 30.0}})
		drawTree(picture, x, kRidges[1].at(x) + 4.0, height, needles);
	drawRidge(picture, kRidges[2], kWidth, kHeight);
	return picture;
}

} // namespace

void saveBackgrounds(const std::filesystem::path& folder) {
	landscape().save(folder / "background.png");

	// The same sky without land, and a veil to lie over it.
	Picture sky(200.0, 150.0);
	sky.box(0.0, 0.0, 200.0, 150.0).fill(kNight, kDusk);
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
	drawRidge(ground, {50.0, 12.0, 1.0, kSnow, kIce}, kGroundWidth, kGroundHeight);
	sheet.add("gameplay/level_backgrounds/1/ground_01.png", std::move(ground));
}

} // namespace art
