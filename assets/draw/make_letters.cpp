// Draws letters with a thick round pen along their own strokes: make_letters FOLDER BASE SOURCE [CATEGORY]
// SOURCE is a language's text file in assets/languages. The sprite sheets are named after BASE.

#include "assets/draw/SpriteSheet.h"
#include "assets/languages/LetterStrokes.h"

#include <algorithm>
#include <exception>
#include <iostream>

namespace {

constexpr double kHeight = 300.0;  // units, of every letter
constexpr double kPenWidth = 24.0; // units
// Figures have many strokes close together, and the game traces them with a thin line.
constexpr double kFigurePenWidth = 9.0; // units
constexpr double kCellSide = 56.0;      // units, of a figure in the letter grid
constexpr double kCellPenWidth = 14.0;  // units of the figure itself

struct Shape {
	std::vector<std::vector<art::Point>> strokes; // y downwards from the letter's top
	double width;                                 // as much room to the right of the strokes as to their left
};

Shape shapeOf(const letters::Letter& letter) {
	Shape shape;
	double left = kHeight, right = 0.0;
	for (const auto& stroke : letters::pointsOf(letter).tracePoints) {
		auto& points = shape.strokes.emplace_back();
		for (const engine::Vec2 point : stroke) {
			left = std::min<double>(left, point.x);
			right = std::max<double>(right, point.x);
			points.push_back({point.x, kHeight - point.y});
		}
	}
	shape.width = left + right;
	return shape;
}

void draw(art::Picture& picture, const Shape& shape, double penWidth) {
	for (const auto& stroke : shape.strokes)
		picture.line(stroke);
	picture.stroke(art::kCream, penWidth);
}

/// The image's lower left corner is where the strokes' points count from.
art::Picture letterImage(const Shape& shape, double penWidth) {
	art::Picture picture(shape.width, kHeight, kPenWidth, art::Picture::Kind::Mask);
	draw(picture, shape, penWidth);
	return picture;
}

/// The whole figure in a square.
art::Picture cellImage(const Shape& shape) {
	art::Picture picture(kCellSide, kCellSide, 0.0, art::Picture::Kind::Mask);
	const double scale = kCellSide / (std::max(shape.width, kHeight) + kCellPenWidth);
	picture.at(kCellSide / 2.0, kCellSide / 2.0, scale, [&] {
		picture.at(-shape.width / 2.0, -kHeight / 2.0, 1.0, [&] { draw(picture, shape, kCellPenWidth); });
	});
	return picture;
}

} // namespace

int main(int argc, char** argv) try {
	if (argc < 4)
		throw std::runtime_error("usage: make_letters FOLDER BASE SOURCE [CATEGORY]");
	const auto source = languages::LanguageSource::read(argv[3]);
	const std::string onlyCategory = argc > 4 ? argv[4] : "";
	const std::string languageCode = source.file.stem();
	const letters::WritingSystem& system = letters::writingSystemOf(languageCode);
	const bool areFigures = languageCode == "drawing"; // whose grid shows pictures in place of their names

	art::SpriteSheet sheet(art::Picture::Kind::Mask, art::kCream);
	for (const languages::Category& category : source.categories) {
		if (!onlyCategory.empty() && category.key != onlyCategory)
			continue;
		for (const languages::Letter& letter : category.letters) {
			const Shape shape = shapeOf(strokesOf(system, source, letter));
			sheet.add(letter.key + ".png", letterImage(shape, areFigures ? kFigurePenWidth : kPenWidth));
			if (areFigures)
				sheet.add(letter.letter + ".png", cellImage(shape));
		}
	}
	if (sheet.isEmpty())
		throw std::runtime_error(source.file.string() + ": has no category " + onlyCategory);
	sheet.write(argv[1], argv[2]);
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
