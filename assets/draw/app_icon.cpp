#include "assets/draw/pictures.h"

namespace art {

/// A letter on the moon, half traced, with dots that lead on to a star.
void saveAppIcon(const std::filesystem::path& file) {
	constexpr double kSide = 256.0; // units, 512 pixels
	Picture icon(kSide, kSide);
	icon.box(0.0, 0.0, kSide, kSide, 56.0).inside([&] {
		icon.box(0.0, 0.0, kSide, kSide).fill(kNight, kDusk);
		icon.glow(128.0, 120.0, 130.0, kCream.at(0.45));
		icon.circle(128.0, 120.0, 84.0).fill(kSnow, kCream.towards(kYellow, 0.25));
		icon.ellipse(60.0, 262.0, 150.0, 50.0).fill(kIce);
		icon.ellipse(210.0, 268.0, 130.0, 50.0).fill(kSnow, kIce);
	});
	icon.line({{162.0, 84.0}, {162.0, 160.0}}).stroke(kIce, 22.0);
	icon.circle(112.0, 122.0, 38.0).stroke(kCoral, 22.0);
	icon.circle(162.0, 88.0, 4.5).circle(162.0, 106.0, 4.5).circle(162.0, 124.0, 4.5).fill(kSnow);
	drawStar(icon, 162.0, 156.0, 21.0, kYellow.towards(kSnow, 0.3), kOrange);
	icon.save(file);
}

} // namespace art
