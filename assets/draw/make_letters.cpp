// Draws letters with a thick round pen along their own strokes: make_letters FOLDER BASE SOURCE [CATEGORY]
// SOURCE is a language's text file in assets/languages. The sprite sheets are named after BASE.

#include "assets/draw/SpriteSheet.h"
#include "assets/languages/LanguageSource.h"
#include "letters/WritingSystem.h"

#include <algorithm>
#include <exception>
#include <iostream>

namespace {

constexpr double kHeight = 300.0;  // units, of every letter
constexpr double kPenWidth = 24.0; // units
constexpr double kCellSide = 112.0; // units, of a figure in the letter grid

/// A key says which letter it is, whatever the language.
const letters::Letter& letterOf(const std::string& key) {
	for (const letters::WritingSystem* system : letters::allWritingSystems())
		for (const letters::Letter& letter : system->letters)
			if (letter.key == key)
				return letter;
	throw std::runtime_error("Letter \"" + key + "\" has no strokes");
}

/// The letter stands in the middle of its image, from whose lower left corner its strokes count.
art::Picture imageOf(const letters::Letter& letter) {
	const letters::StrokePoints strokes = letters::pointsOf(letter).tracePoints;
	double left = kHeight, right = 0.0;
	for (const auto& stroke : strokes)
		for (const engine::Vec2 point : stroke) {
			left = std::min<double>(left, point.x);
			right = std::max<double>(right, point.x);
		}
	art::Picture picture(left + right, kHeight, kPenWidth, art::Picture::Kind::Mask);
	for (const auto& stroke : strokes) {
		std::vector<art::Point> points;
		for (const engine::Vec2 point : stroke)
			points.push_back({point.x, kHeight - point.y});
		picture.line(points);
	}
	picture.stroke(art::kCream, kPenWidth);
	return picture;
}

} // namespace

int main(int argc, char** argv) try {
	if (argc < 4)
		throw std::runtime_error("usage: make_letters FOLDER BASE SOURCE [CATEGORY]");
	const std::string onlyCategory = argc > 4 ? argv[4] : "";
	art::SpriteSheet sheet(art::Picture::Kind::Mask, art::kCream);
	for (const languages::Category& category : languages::LanguageSource::read(argv[3]).categories)
		if (onlyCategory.empty() || category.key == onlyCategory)
			for (const languages::Letter& letter : category.letters)
				sheet.add(letter.key + ".png", imageOf(letterOf(letter.key)));
	sheet.write(argv[1], argv[2]);
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
