#include "letters/WritingSystem.h"

#include <cairo.h>

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <vector>

// Draws all letters of a writing system, in their order, to one picture to look at. An unfamiliar shape, a
// stroke in the wrong place or a kink shows at once. The strokes' rows for tests/letters/expected.tsv go to
// the standard output.

namespace {

constexpr double kPenWidth = 24.0;      // units
constexpr double kLetterHeight = 300.0; // units
constexpr double kGap = 50.0;           // units between letters, and around the sheet
constexpr double kSheetWidth = 4800.0;  // units
constexpr double kPixelsPerUnit = 0.35;

struct PlacedLetter {
	letters::LetterPoints points;
	double x;
	double y; // of the letter's foot, from the sheet's upper edge
};

double widthOf(const letters::LetterPoints& points) {
	float width = 0.0f;
	for (const auto& stroke : points.tracePoints)
		for (const engine::Vec2 point : stroke)
			width = std::max(width, point.x);
	return width;
}

/// Sets letters side by side, row below row, as in a text.
std::vector<PlacedLetter> setOut(const letters::WritingSystem& system) {
	std::vector<PlacedLetter> placed;
	double x = kGap;
	double y = kGap + kLetterHeight;
	for (const letters::Letter& letter : system.letters) {
		letters::LetterPoints points = letters::pointsOf(letter);
		const double width = widthOf(points);
		if (x > kGap && x + width + kGap > kSheetWidth) {
			x = kGap;
			y += kLetterHeight + kGap;
		}
		placed.push_back({std::move(points), x, y});
		x += width + kGap;
	}
	return placed;
}

void draw(cairo_t* cairo, const PlacedLetter& letter) {
	for (const auto& stroke : letter.points.tracePoints) {
		for (const engine::Vec2 point : stroke)
			cairo_line_to(cairo, letter.x + point.x, letter.y - point.y);
		if (stroke.size() == 1)
			cairo_close_path(cairo); // a path without length, which the round pen turns into a dot
		cairo_stroke(cairo);
	}
}

bool drawSheet(const letters::WritingSystem& system, const char* fileName) {
	const std::vector<PlacedLetter> placed = setOut(system);
	const double height = (placed.empty() ? 0.0 : placed.back().y) + kGap;
	cairo_surface_t* surface =
		cairo_image_surface_create(CAIRO_FORMAT_RGB24, static_cast<int>(kSheetWidth * kPixelsPerUnit),
	                               static_cast<int>(height * kPixelsPerUnit));
	cairo_t* cairo = cairo_create(surface);
	cairo_scale(cairo, kPixelsPerUnit, kPixelsPerUnit);
	cairo_set_source_rgb(cairo, 1.0, 1.0, 1.0);
	cairo_paint(cairo);
	cairo_set_source_rgb(cairo, 0.15, 0.2, 0.35);
	cairo_set_line_width(cairo, kPenWidth);
	cairo_set_line_cap(cairo, CAIRO_LINE_CAP_ROUND);
	cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
	for (const PlacedLetter& letter : placed)
		draw(cairo, letter);
	cairo_destroy(cairo);
	const cairo_status_t status = cairo_surface_write_to_png(surface, fileName);
	cairo_surface_destroy(surface);
	if (status != CAIRO_STATUS_SUCCESS)
		std::fprintf(stderr, "%s: %s\n", fileName, cairo_status_to_string(status));
	return status == CAIRO_STATUS_SUCCESS;
}

/// One row a stroke; letters that another writing system lends have none.
void printRows(const letters::WritingSystem& system) {
	for (const letters::Letter& letter : system.letters) {
		if (letter.lender)
			continue;
		const letters::LetterPoints points = letters::pointsOf(letter);
		for (std::size_t i = 0; i < points.tracePoints.size(); ++i) {
			const auto& trace = points.tracePoints[i];
			std::cout << system.name << '\t' << letter.key << '\t' << i + 1 << '\t' << trace.size() << '\t'
					  << points.pathPoints[i].size() << '\t' << trace.front().x << ',' << trace.front().y
					  << '\t' << trace.back().x << ',' << trace.back().y << '\n';
		}
	}
}

} // namespace

int main(int argumentCount, char** arguments) {
	if (argumentCount == 3)
		for (const letters::WritingSystem* system : letters::allWritingSystems())
			if (system->name == arguments[1]) {
				printRows(*system);
				return drawSheet(*system, arguments[2]) ? 0 : 1;
			}
	std::fprintf(stderr, "letter_sheet <writing system> <picture.png>\nWriting systems:");
	for (const letters::WritingSystem* system : letters::allWritingSystems())
		std::fprintf(stderr, " %.*s", static_cast<int>(system->name.size()), system->name.data());
	std::fprintf(stderr, "\n");
	return 2;
}
