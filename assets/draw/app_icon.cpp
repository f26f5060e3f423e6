#include "assets/draw/pictures.h"

namespace art {

/// A letter on the moon, with dots that lead on to a star.
void saveAppIcon(const std::filesystem::path& file) {
	constexpr double kSide = 256.0; // units, 512 pixels
	Picture icon(kSide, kSide);
	icon.box(0.0, 0.0, kSide, kSide, 56.0).inside([&] {
		icon.box(0.0, 0.0, kSide, kSide).fill(kNight, kDusk);
		icon.glow(128.0, 124.0, 168.0, kCream.at(0.6));
		icon.circle(128.0, 124.0, 108.0).fill(kSnow, kCream.towards(kYellow, 0.3));
		icon.ellipse(50.0, 272.0, 150.0, 48.0).fill(kIce);
		icon.ellipse(214.0, 276.0, 140.0, 50.0).fill(kSnow, kIce);
	});
	icon.circle(104.0, 124.0, 50.0).line({{170.0, 74.0}, {170.0, 174.0}}).stroke(kCoral, 34.0);
	icon.circle(170.0, 76.0, 6.5).circle(170.0, 99.0, 6.5).circle(170.0, 122.0, 6.5).fill(kSnow);
	drawStar(icon, 172.0, 168.0, 39.0, kSnow, kSnow);
	drawStar(icon, 172.0, 168.0, 31.0, kYellow, kOrange);
	icon.save(file);
}

} // namespace art
