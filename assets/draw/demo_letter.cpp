#include "assets/draw/pictures.h"
#include "letters/Letter.h"

namespace art {

namespace {

constexpr double kSide = 200.0; // units

/// Its first loop is the way that the experimental scene's marker runs.
const letters::Letter kLetter = {"aaah",
                                 {{80,
                                   {{61.7f, 113.0f},
                                    {77.0f, 108.0f},
                                    {91.0f, 115.0f},
                                    {94.0f, 127.0f},
                                    {86.0f, 139.0f},
                                    {75.0f, 145.0f},
                                    {61.0f, 140.0f},
                                    {57.0f, 127.0f},
                                    {55.0f, 90.0f},
                                    {80.0f, 58.0f},
                                    {118.0f, 62.0f},
                                    {138.0f, 96.0f}}},
                                  {40, {{138.0f, 150.0f}, {138.0f, 45.0f}}}}};

} // namespace

void saveDemoLetter(const std::filesystem::path& file) {
	Picture picture(kSide, kSide);
	for (const auto& stroke : letters::pointsOf(kLetter).tracePoints) {
		std::vector<Point> points;
		for (const engine::Vec2 point : stroke)
			points.push_back({point.x, kSide - point.y});
		picture.line(points);
	}
	picture.stroke(kCream, 16.0);
	picture.save(file);
}

} // namespace art
