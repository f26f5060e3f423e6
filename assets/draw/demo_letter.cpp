/*
 * Draws one fixed letter as an image: its strokes become lines on a square picture, which a single
 * pen then inks together before the picture is saved to the given file.
 */
#include "assets/draw/pictures.h"
#include "letters/Letter.h"

namespace art {

namespace {

constexpr double kSide = 200.0; // units

/// Its first loop is the way that the experimental scene's marker runs.
constexpr letters::Letter kLetter = {"aaah",
                                     {letters::stroke(),
                                      {61.7, 113},
                                      {77, 108},
                                      {91, 115},
                                      {94, 127},
                                      {86, 139},
                                      {75, 145},
                                      {61, 140},
                                      {57, 127},
                                      {55, 90},
                                      {80, 58},
                                      {118, 62},
                                      {138, 96},
                                      letters::stroke(),
                                      {138, 150},
                                      {138, 45}}};

} // namespace

void saveDemoLetter(const std::filesystem::path& file) {
	Picture picture(kSide, kSide);
	for (const auto& stroke : letters::pointsOf(kLetter).tracePoints) {
		std::vector<Point> points;
		// A letter's points count upwards from the bottom, a picture's downwards from the top. The
		// second stroke's 150 becomes 50 and its 45 becomes 155, so it still runs down the page.
		for (const engine::Vec2 point : stroke)
			points.push_back({point.x, kSide - point.y});
		picture.line(points);
	}
	picture.stroke(kCream, 16.0);
	picture.save(file);
}

} // namespace art
