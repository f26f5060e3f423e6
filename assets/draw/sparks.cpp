#include "assets/draw/pictures.h"

namespace art {

void drawTwinkle(Picture& picture, double x, double y, double reach, Colour colour) {
	const double waist = reach * 0.15;
	picture.outline({{x, y - reach},
	                 {x + waist, y - waist},
	                 {x + reach, y},
	                 {x + waist, y + waist},
	                 {x, y + reach},
	                 {x - waist, y + waist},
	                 {x - reach, y},
	                 {x - waist, y - waist}});
	picture.fill(colour);
}

void saveSparks(const std::filesystem::path& folder) {
	Picture soft(32.0, 32.0);
	soft.glow(16.0, 16.0, 16.0, kSnow);
	soft.save(folder / "particle-soft.png");

	Picture sparkle(32.0, 32.0);
	sparkle.glow(16.0, 16.0, 12.0, kSnow.at(0.6));
	drawTwinkle(sparkle, 16.0, 16.0, 15.0, kSnow);
	sparkle.save(folder / "particle-sparkle.png");

	Picture star(32.0, 32.0);
	drawStar(star, 16.0, 16.5, 14.0, kSnow, kSnow);
	star.save(folder / "particle-star.png");

	// A star in its own light.
	Picture spark(48.0, 48.0);
	spark.glow(24.0, 24.0, 23.0, kSnow.at(0.5));
	drawStar(spark, 24.0, 24.5, 11.0, kSnow, kSnow);
	spark.save(folder / "particle-spark.png");

	// A twinkling star in a wide, faint cloud: many of them are a galaxy.
	Picture nebula(96.0, 96.0);
	nebula.glow(48.0, 48.0, 47.0, kSnow.at(0.23));
	nebula.glow(48.0, 48.0, 7.0, kSnow.at(0.6));
	drawTwinkle(nebula, 48.0, 48.0, 8.0, kSnow);
	nebula.save(folder / "particle-nebula.png");

	Picture ring(64.0, 64.0);
	ring.circle(32.0, 32.0, 27.0).stroke(kSnow, 5.0);
	ring.save(folder / "particle-ring.png");

	// A star that falls to the lower left, its tail behind it.
	Picture falling(96.0, 96.0);
	for (int i = 0; i < 24; ++i) {
		const double share = i / 24.0;
		falling.line({{22.0 + 66.0 * share, 74.0 - 44.0 * share},
		              {22.0 + 66.0 * (share + 1.0 / 24.0), 74.0 - 44.0 * (share + 1.0 / 24.0)}});
		falling.stroke(kCream.at(0.4 * (1.0 - share) * (1.0 - share)), 6.0 * (1.0 - share) + 0.5);
	}
	falling.glow(22.0, 74.0, 18.0, kCream.at(0.4));
	drawStar(falling, 22.0, 74.0, 9.0, kSnow, kYellow);
	falling.save(folder / "particle-falling-star.png");

	// Every dot of the preview's line takes this picture. Discs side by side make a smooth beam, whose light
	// adds up; the star shows in the last one only.
	Picture beam(44.0, 44.0);
	beam.glow(22.0, 22.0, 22.0, kYellow.at(0.12));
	beam.circle(22.0, 22.0, 12.5).fill(kYellow);
	drawStar(beam, 22.0, 22.3, 8.0, kSnow, kSnow);
	beam.save(folder / "star_filled.png");

	// The experimental scene's streak and path.
	Picture fire(32.0, 32.0);
	fire.glow(16.0, 16.0, 16.0, kYellow);
	fire.save(folder / "particle-fire.png");
	Picture smoke(48.0, 48.0);
	smoke.glow(24.0, 24.0, 24.0, kIce.at(0.8));
	smoke.save(folder / "particle-smoke.png");
}

} // namespace art
