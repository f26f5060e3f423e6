#include "assets/draw/pictures.h"

namespace art {

/// A letter's first stroke on the moon, a star at its end.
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
	icon.arc(128.0, 120.0, 44.0, 60.0, 330.0).stroke(kCoral, 22.0);
	drawStar(icon, 166.0, 98.0, 26.0, kYellow.towards(kSnow, 0.4), kYellow);
	icon.save(file);
}

} // namespace art
