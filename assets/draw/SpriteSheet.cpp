#include "assets/draw/SpriteSheet.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <fstream>
#include <stdexcept>

namespace art {

namespace {

constexpr int kGap = 8;          // pixels between frames, which keeps them apart at an eighth of their size too
constexpr int kSheetSide = 2048; // pixels; small enough to be read while a screen opens

struct Place {
	int sheet, x, y;
};

/// The smallest side that all graphics can keep smaller copies of.
int roundedUp(int side) {
	return static_cast<int>(std::bit_ceil(static_cast<unsigned>(side)));
}

bool hasInk(cairo_surface_t* surface, int x, int y) {
	const unsigned char* row = cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
	return cairo_image_surface_get_format(surface) == CAIRO_FORMAT_A8 ? row[x] != 0 : row[4 * x + 3] != 0;
}

std::string hex(Colour colour) {
	char text[8];
	std::snprintf(text, sizeof text, "#%02X%02X%02X", static_cast<int>(std::lround(colour.red * 255)),
	              static_cast<int>(std::lround(colour.green * 255)), static_cast<int>(std::lround(colour.blue * 255)));
	return text;
}

void removeSheets(const std::filesystem::path& folder, const std::string& base) {
	for (int number = 1;; ++number) {
		const auto sheet = folder / (base + "_" + std::to_string(number));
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
	cairo_surface_flush(surface);
	const int width = cairo_image_surface_get_width(surface);
	const int height = cairo_image_surface_get_height(surface);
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

void SpriteSheet::write(const std::filesystem::path& folder, const std::string& base) const {
	std::vector<const Frame*> order;
	int side = kSheetSide;
	for (const Frame& frame : frames_) {
		order.push_back(&frame);
		side = std::max(side, roundedUp(std::max(frame.width, frame.height) + 2 * kGap));
	}
	std::ranges::stable_sort(order, std::greater(), &Frame::height);

	// Row below row, the highest pictures first.
	std::vector<Place> places;
	std::vector<int> heights = {0};
	int x = kGap, y = kGap, rowHeight = 0;
	for (const Frame* frame : order) {
		if (x + frame->width + kGap > side) {
			x = kGap;
			y += rowHeight + kGap;
			rowHeight = 0;
		}
		if (y + frame->height + kGap > side) {
			heights.push_back(0);
			x = y = kGap;
			rowHeight = 0;
		}
		places.push_back({static_cast<int>(heights.size()), x, y});
		x += frame->width + kGap;
		rowHeight = std::max(rowHeight, frame->height);
		heights.back() = std::max(heights.back(), y + frame->height + kGap);
	}

	removeSheets(folder, base);
	for (int number = 1; number <= static_cast<int>(heights.size()); ++number) {
		cairo_surface_t* sheet = cairo_image_surface_create(
		    kind_ == Picture::Kind::Mask ? CAIRO_FORMAT_A8 : CAIRO_FORMAT_ARGB32, side, roundedUp(heights[number - 1]));
		cairo_t* pen = cairo_create(sheet);
		std::string list;
		for (std::size_t i = 0; i < order.size(); ++i) {
			const Frame& frame = *order[i];
			const Place& place = places[i];
			if (place.sheet != number)
				continue;
			cairo_set_source_surface(pen, frame.picture.surface(), place.x - frame.x, place.y - frame.y);
			cairo_rectangle(pen, place.x, place.y, frame.width, frame.height);
			cairo_fill(pen);

			const int bleed = frame.picture.bleedPixels();
			list += "\t\t<key>" + frame.name + "</key><dict>";
			const auto entry = [&list](const char* key, int value) {
				list += std::string("<key>") + key + "</key><integer>" + std::to_string(value) + "</integer>";
			};
			entry("x", place.x);
			entry("y", place.y);
			entry("width", frame.width);
			entry("height", frame.height);
			entry("left", frame.x - bleed);
			entry("top", frame.y - bleed);
			entry("fullWidth", frame.picture.pixelWidth());
			entry("fullHeight", frame.picture.pixelHeight());
			list += "</dict>\n";
		}
		const std::string file = (folder / (base + "_" + std::to_string(number))).string();
		cairo_destroy(pen);
		savePng(sheet, file + ".png");
		cairo_surface_destroy(sheet);

		std::ofstream out(file + ".plist");
		out << "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\"><dict>\n"
		    << "\t<key>mask</key><" << (kind_ == Picture::Kind::Mask ? "true" : "false") << "/>\n";
		if (tint_.opacity > 0.0)
			out << "\t<key>tint</key><string>" << hex(tint_) << "</string>\n";
		out << "\t<key>frames</key><dict>\n" << list << "\t</dict>\n</dict></plist>\n";
		if (!out.flush())
			throw std::runtime_error(file + ".plist: can't be written");
	}
}

} // namespace art
