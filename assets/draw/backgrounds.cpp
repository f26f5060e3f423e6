#include "assets/draw/pictures.h"

#include <cmath>
#include <random>
#include <tuple>

namespace art {

namespace {

// Wide screens cut strips off the picture's top and foot, so all that matters lies between 120 and 480.
constexpr double kWidth = 800.0;
constexpr double kHeight = 600.0;

constexpr Colour kZenith = Colour::of(0x101741);

/// A soft ridge: a few slow waves laid over each other.
struct Ridge {
	double y;      // units from the top, on average
	double height; // of its waves
	double phase;
	Colour crest; // where the moon lights the snow
	Colour top, foot;

	double at(double x) const {
		return y - height * (0.6 * std::sin(x / 170.0 + phase) + 0.4 * std::sin(x / 71.0 + 2.3 * phase));
	}
};

/// Snow under the night sky: dark enough for white letters and for paint of any colour. Only its crests
/// shine.
constexpr Colour kDeep = kNight.towards(kDusk, 0.3);
constexpr Ridge kRidges[] = {
	{396.0, 26.0, 0.6, kDusk.towards(kIce, 0.45), kDusk.towards(kNight, 0.3), kDeep},
	{444.0, 20.0, 2.9, kDusk.towards(kIce, 0.6), kDusk.towards(kNight, 0.4), kDeep},
	{496.0, 14.0, 1.2, kDusk.towards(kIce, 0.75), kDusk.towards(kNight, 0.5), kNight.towards(kDusk, 0.2)},
};

void drawRidge(Picture& picture, const Ridge& ridge, double width, double height) {
	constexpr int kSteps = 16; // from the crest's light to the slope's shade
	for (int step = 0; step <= kSteps; ++step) {
		const double shade = std::sqrt(static_cast<double>(step) / kSteps);
		std::vector<Point> corners = {{0.0, height}};
		for (double x = 0.0; x <= width; x += 4.0)
			corners.push_back({x, ridge.at(x) + 1.2 * step});
		corners.push_back({width, height});
		picture.outline(corners).fill(ridge.crest.towards(ridge.top, shade), ridge.foot);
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

/// Woods on the far ridge, hardly darker than the snow: whatever lies over them stays easy to see. None stand
/// in the middle, behind the names of the home screen.
void drawWoods(Picture& picture, const Ridge& ridge) {
	std::mt19937 random(3);
	for (double x = 4.0; x < kWidth; x += 6.0 + random() % 8) {
		const double density = std::sin(x / 37.0) + std::sin(x / 101.0 + 1.0);
		if (density < 0.1 || std::abs(x - kWidth / 2.0) < 130.0)
			continue;
		const double height = 11.0 + 6.0 * density + random() % 6;
		for (int tier = 0; tier < 3; ++tier) {
			const double base = ridge.at(x) + 3.0 - height * 0.24 * tier;
			const double half = height * (0.27 - 0.06 * tier);
			picture.outline({{x, base - height * 0.5}, {x + half, base}, {x - half, base}});
		}
		picture.fillRounded(ridge.top.towards(kNight, 0.35), 1.0);
	}
}

/// Someone is at home.
void drawHut(Picture& picture, double x, double foot) {
	picture.glow(x, foot - 6.0, 32.0, kYellow.at(0.35));
	picture.at(x, foot, 0.9, [&] {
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
	drawWoods(picture, kRidges[0]);
	// The strip beside the right edge is the one place that all screens leave free.
	drawHut(picture, 780.0, kRidges[0].at(780.0) + 0.5);
	for (const Ridge& ridge : kRidges)
		drawRidge(picture, ridge, kWidth, kHeight);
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
	drawRidge(ground, {50.0, 12.0, 1.0, kSnow, kSnow, kIce}, kGroundWidth, kGroundHeight);
	sheet.add("gameplay/level_backgrounds/1/ground_01.png", std::move(ground));
}

} // namespace art
