#include "assets/draw/pictures.h"

namespace art {

/// A glove that points up. The finger's tip is the middle of the upper edge, where the game puts the spot
/// that it shows.
void saveHand(const std::filesystem::path& file) {
	constexpr double kWidth = 56.0;
	constexpr double kHeight = 68.0;
	constexpr double kMiddle = kWidth / 2.0;
	constexpr double kRim = 1.8;
	Picture picture(kWidth, kHeight);

	const auto thumb = [&] { picture.line({{13.0, 36.0}, {21.0, 47.0}}); };
	const auto shapes = [&](double grown) {
		const double g = grown;
		picture.box(kMiddle - 5.5 - g, 2.0 - g, 11.0 + 2 * g, 36.0 + 2 * g, 5.5 + g);
		picture.box(32.0 - g, 24.0 - g, 9.0 + 2 * g, 20.0 + 2 * g, 4.5 + g);
		picture.box(39.5 - g, 27.0 - g, 8.5 + 2 * g, 18.0 + 2 * g, 4.2 + g);
		picture.box(18.5 - g, 33.0 - g, 29.5 + 2 * g, 24.0 + 2 * g, 9.0 + g);
	};
	thumb();
	picture.stroke(kInk, 9.5 + 2 * kRim);
	shapes(kRim);
	picture.fill(kInk);
	picture.box(19.0 - kRim, 52.0 - kRim, 28.0 + 2 * kRim, 14.0 + 2 * kRim, 4.0 + kRim).fill(kInk);
	thumb();
	picture.stroke(kSnow, 9.5);
	shapes(0.0);
	picture.fill(kSnow, kCream);
	picture.line({{33.0, 34.0}, {33.0, 40.0}}).line({{40.5, 35.0}, {40.5, 41.0}}).stroke(kInk.at(0.5), 1.5);
	picture.box(19.0, 52.0, 28.0, 14.0, 4.0).fill(kCoral.towards(kSnow, 0.15), kCoral);
	picture.save(file);
}

} // namespace art
