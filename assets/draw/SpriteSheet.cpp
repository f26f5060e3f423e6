/*
 * Trims pictures to their ink, packs them into images and writes a list beside each image that
 * tells where every frame lies. Adding a picture measures its ink and stores it; writing then
 * sorts the stored frames, gives them places and saves sheet after sheet. The sheets only point
 * into frames_, so nothing may be added or sorted again until they are written. Positions are in
 * pixels throughout.
 */
#include "assets/draw/SpriteSheet.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <fstream>
#include <stdexcept>
#include <utility>

namespace art {

namespace {

constexpr int kGap = 8; // pixels between frames, which keeps them apart at an eighth of their size too
constexpr int kSheetSide = 2048; // pixels; small enough to be read while a screen opens

/// The smallest side that all graphics can keep smaller copies of.
int roundedUp(int side) {
	// A power of two stays as it is: 2048 gives 2048, and 2049 gives 4096.
	return static_cast<int>(std::bit_ceil(static_cast<unsigned>(side)));
}

bool hasInk(cairo_surface_t* surface, int x, int y) {
	const unsigned char* row =
		cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
	// A mask has one byte per pixel. Colour pixels are 32-bit words with the opacity in the
	// highest byte, which comes fourth in memory on little-endian machines.
	return cairo_image_surface_get_format(surface) == CAIRO_FORMAT_A8 ? row[x] != 0 : row[4 * x + 3] != 0;
}

std::string hex(Colour colour) {
	// Room for "#", six digits and the closing zero, which holds as long as each part of the
	// colour is within 0 to 1.
	char text[8];
	std::snprintf(text, sizeof text, "#%02X%02X%02X", static_cast<int>(std::lround(colour.red * 255)),
	              static_cast<int>(std::lround(colour.green * 255)),
	              static_cast<int>(std::lround(colour.blue * 255)));
	return text;
}

void removeSheets(const std::filesystem::path& folder, const std::string& base) {
	for (int number = 1;; ++number) {
		const auto sheet = folder / (base + "_" + std::to_string(number));
		// The numbers run without a gap, so the first missing list ends the search. Clearing them
		// all matters when fewer sheets are written than before: old ones with higher numbers
		// would otherwise remain.
		if (!std::filesystem::remove(sheet.string() + ".plist"))
			return;
		std::filesystem::remove(sheet.string() + ".png");
	}
}

} // namespace

SpriteSheet::SpriteSheet(Picture::Kind kind, Colour tint) : kind_(kind), tint_(tint) {}

void SpriteSheet::add(const std::string& name, Picture picture) {
	if (std::ranges::find(frames_, name, &Frame::name) != frames_.end())
		return;
	cairo_surface_t* surface = picture.surface();
	// Cairo may still hold back drawing; it has to be finished before the pixels are read
	// directly.
	cairo_surface_flush(surface);
	const int width = cairo_image_surface_get_width(surface);
	const int height = cairo_image_surface_get_height(surface);
	// The bounds start inside out so that the first inked pixel sets all four. Right and foot lie
	// one past the ink: columns 10 to 19 give left 10, right 20 and width 10. Right stays 0 only
	// if no pixel has ink.
	int left = width, top = height, right = 0, foot = 0;
	for (int y = 0; y < height; ++y)
		for (int x = 0; x < width; ++x)
			if (hasInk(surface, x, y)) {
				left = std::min(left, x);
				right = std::max(right, x + 1);
				top = std::min(top, y);
				foot = std::max(foot, y + 1);
			}
	if (right == 0)
		throw std::runtime_error(name + ": the picture is empty");
	frames_.push_back({name, std::move(picture), left, top, right - left, foot - top});
}

/// How wide a sheet has to be for a frame.
int SpriteSheet::sideFor(const Frame& frame) {
	// A frame of up to 2032 pixels fits an ordinary sheet with its two gaps; 2033 needs 2049, so
	// its sheet is 4096 wide.
	return std::max(kSheetSide, roundedUp(frame.width + 2 * kGap));
}

/// Each picture goes into the first row that has room: first those that are too wide for an ordinary sheet,
/// then the highest.
std::vector<SpriteSheet::Sheet> SpriteSheet::arrange() {
	struct Row {
		std::size_t sheet;
		int y, height, end;
	};
	// Comes before any pointer to a frame is taken, because sorting moves the frames. Being
	// stable, it keeps equal ones in the order they were added.
	std::ranges::stable_sort(frames_, [](const Frame& a, const Frame& b) {
		return std::pair(sideFor(a), a.height) > std::pair(sideFor(b), b.height);
	});
	std::vector<Sheet> sheets;
	std::vector<Row> rows;
	for (Frame& frame : frames_) {
		auto row = std::ranges::find_if(rows, [&](const Row& row) {
			return row.height >= frame.height && row.end + frame.width + kGap <= sheets[row.sheet].side;
		});
		if (row == rows.end()) {
			// New rows go on the last sheet only. Sides never grow in the sorted order, so that
			// sheet is wide enough for the frame. A frame too high for an ordinary sheet starts a
			// new one, whose height may then pass kSheetSide.
			if (sheets.empty() || sheets.back().height + frame.height + kGap > kSheetSide)
				sheets.push_back({{}, sideFor(frame), kGap});
			rows.push_back({sheets.size() - 1, sheets.back().height, frame.height, kGap});
			sheets.back().height += frame.height + kGap;
			row = std::prev(rows.end());
		}
		frame.sheetX = row->end;
		frame.sheetY = row->y;
		// Two frames 1000 wide move the end from 8 to 1016 and then to 2024, after which a third
		// no longer fits into 2048.
		row->end += frame.width + kGap;
		sheets[row->sheet].frames.push_back(&frame);
	}
	return sheets;
}

void SpriteSheet::write(const std::filesystem::path& folder, const std::string& base) {
	removeSheets(folder, base);
	int number = 0;
	for (const Sheet& sheet : arrange()) {
		const std::string file = (folder / (base + "_" + std::to_string(++number))).string();
		// The image goes first because savePng makes the folder, which writeList needs to exist.
		writeImage(sheet, file + ".png");
		writeList(sheet, file + ".plist");
	}
}

void SpriteSheet::writeImage(const Sheet& sheet, const std::filesystem::path& file) const {
	const cairo_format_t format = kind_ == Picture::Kind::Mask ? CAIRO_FORMAT_A8 : CAIRO_FORMAT_ARGB32;
	cairo_surface_t* image = cairo_image_surface_create(format, sheet.side, roundedUp(sheet.height));
	cairo_t* pen = cairo_create(image);
	for (const Frame* frame : sheet.frames) {
		// Shifts the whole picture so that its ink lands on the frame's place: ink at 10 bound for
		// 8 needs an offset of -2. The rectangle then lets only the ink's bounds through.
		cairo_set_source_surface(pen, frame->picture.surface(), frame->sheetX - frame->x,
		                         frame->sheetY - frame->y);
		cairo_rectangle(pen, frame->sheetX, frame->sheetY, frame->width, frame->height);
		cairo_fill(pen);
	}
	cairo_destroy(pen);
	savePng(image, file);
	cairo_surface_destroy(image);
}

void SpriteSheet::writeList(const Sheet& sheet, const std::filesystem::path& file) const {
	std::ofstream out(file);
	out << "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\"><dict>\n"
		<< "\t<key>mask</key><" << (kind_ == Picture::Kind::Mask ? "true" : "false") << "/>\n";
	if (tint_.opacity > 0.0)
		out << "\t<key>tint</key><string>" << hex(tint_) << "</string>\n";
	out << "\t<key>frames</key><dict>\n";
	const auto entry = [&out](const char* key, int value) {
		out << "<key>" << key << "</key><integer>" << value << "</integer>";
	};
	for (const Frame* frame : sheet.frames) {
		out << "\t\t<key>" << frame->name << "</key><dict>";
		entry("x", frame->sheetX);
		entry("y", frame->sheetY);
		entry("width", frame->width);
		entry("height", frame->height);
		// Measured from the picture's own edge, without the bleed, and so negative for ink beyond
		// it: a bleed of 10 pixels with ink from 4 gives -6.
		entry("left", frame->x - frame->picture.bleedPixels());
		entry("top", frame->y - frame->picture.bleedPixels());
		entry("fullWidth", frame->picture.pixelWidth());
		entry("fullHeight", frame->picture.pixelHeight());
		out << "</dict>\n";
	}
	out << "\t</dict>\n</dict></plist>\n";
	// The stream keeps any earlier failure, so this one check covers opening the file as well as
	// each write.
	if (!out.flush())
		throw std::runtime_error(file.string() + ": can't be written");
}

} // namespace art
