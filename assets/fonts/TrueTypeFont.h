#pragma once

#include "engine/core/Geometry.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

namespace fonts {

/// A closed outline. Where outlines overlap, or one overlaps itself, there is ink as well.
using Contour = std::vector<engine::Vec2>;

/// Measures are thousandths of the font's size: x to the right from where the glyph begins, y upwards from
/// the line that letters stand on.
struct Glyph {
	char32_t character = 0;
	int advance = 0; // from this glyph's beginning to the next one's
	std::vector<Contour> contours = {};
};

struct TrueTypeFont {
	std::string family;
	int ascent = 0;                 // of a line of text, upwards from the line that letters stand on
	int descent = 0;                // downwards
	std::vector<Glyph> glyphs = {}; // in the order of their characters

	/// Writes a TrueType file with the tables that the game's text layout reads, and no others. Throws
	/// std::runtime_error when that fails.
	void write(const std::filesystem::path& file) const;
};

} // namespace fonts
