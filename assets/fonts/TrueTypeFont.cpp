/*
 * Builds a TrueType file in memory, table by table, and writes it out in one go.
 * TrueTypeFont::write walks the glyphs once to fill the outlines, their offsets and the widths
 * side by side; fileOf then joins these with the smaller tables behind a directory. The tables
 * refer to each other by glyph index: 0 is the empty glyph for missing characters, and
 * font.glyphs[i] has index i + 1. A change to the order or number of entries in one table has to
 * be made in the others too.
 */
#include "assets/fonts/TrueTypeFont.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <limits>
#include <map>
#include <stdexcept>

namespace fonts {

namespace {

constexpr int kUnitsPerSize = 1000;

/// The bytes of a table, numbers with their highest byte first.
class Table {
public:
	// Keeps the low 16 bits, so values have to fit them. Negative ones come out in two's
	// complement: -200 becomes FF 38.
	Table& u16(int value) {
		bytes_ += static_cast<char>(value >> 8);
		bytes_ += static_cast<char>(value);
		return *this;
	}
	Table& u32(std::uint32_t value) {
		return u16(static_cast<int>(value >> 16)).u16(static_cast<int>(value & 0xFFFF));
	}
	Table& zeros(int count) {
		bytes_.append(static_cast<std::size_t>(count), '\0');
		return *this;
	}
	Table& text(const std::string& characters) {
		bytes_ += characters;
		return *this;
	}
	Table& padTo(std::size_t alignment) {
		while (bytes_.size() % alignment != 0)
			bytes_ += '\0';
		return *this;
	}

	std::uint32_t size() const { return static_cast<std::uint32_t>(bytes_.size()); }
	const std::string& bytes() const { return bytes_; }

private:
	std::string bytes_;
};

// Starts inside out, so that the first box added replaces all four sides. Only bounds that hold a
// point are fit to be written.
struct Bounds {
	int left = std::numeric_limits<int>::max();
	int bottom = std::numeric_limits<int>::max();
	int right = std::numeric_limits<int>::min();
	int top = std::numeric_limits<int>::min();

	void add(const Bounds& other) {
		left = std::min(left, other.left);
		bottom = std::min(bottom, other.bottom);
		right = std::max(right, other.right);
		top = std::max(top, other.top);
	}
	void write(Table& table) const { table.u16(left).u16(bottom).u16(right).u16(top); }
};

int rounded(float value) {
	return static_cast<int>(std::lround(value));
}

/// With the one for missing characters, which comes first and is empty.
int glyphCount(const TrueTypeFont& font) {
	return static_cast<int>(font.glyphs.size()) + 1;
}

Bounds boundsOf(const Glyph& glyph) {
	Bounds bounds;
	for (const Contour& contour : glyph.contours)
		for (const engine::Vec2 point : contour)
			bounds.add({rounded(point.x), rounded(point.y), rounded(point.x), rounded(point.y)});
	return bounds;
}

// Writes steps from point to point, also across the border between two contours. Positions are
// rounded before they are subtracted, so that errors don't add up: 10.4, 20.8 and 31.2 become 10,
// 21 and 31, written as 10, 11 and 10.
void addCoordinates(Table& table, const Glyph& glyph, float engine::Vec2::*axis) {
	int last = 0;
	for (const Contour& contour : glyph.contours)
		for (const engine::Vec2 point : contour) {
			table.u16(rounded(point.*axis) - last);
			last = rounded(point.*axis);
		}
}

// The glyph needs at least one point: the flags below are one for the first point and points - 1
// for the rest.
void addOutlines(Table& table, const Glyph& glyph) {
	constexpr char kOnCurve = 0x01;
	constexpr char kOverlaps = 0x40;
	table.u16(static_cast<int>(glyph.contours.size()));
	boundsOf(glyph).write(table);
	std::size_t points = 0;
	// A contour is told by the index of its last point: contours of 4 and 3 points give 3 and 6.
	for (const Contour& contour : glyph.contours)
		table.u16(static_cast<int>((points += contour.size()) - 1));
	table.u16(0); // no instructions
	// No flag marks a coordinate as short or repeated, so addCoordinates has to write two bytes
	// for each.
	table.text(std::string(1, kOnCurve | kOverlaps)).text(std::string(points - 1, kOnCurve));
	addCoordinates(table, glyph, &engine::Vec2::x);
	addCoordinates(table, glyph, &engine::Vec2::y);
	table.padTo(4);
}

Table characterMap(const std::vector<Glyph>& glyphs) {
	constexpr int kHeader = 16;
	constexpr int kGroup = 12;
	const auto count = static_cast<std::uint32_t>(glyphs.size());
	Table table;
	table.u16(0).u16(1);
	table.u16(3).u16(10).u32(12); // Unicode, all planes
	// The length counts from the format number on: 52 bytes for three glyphs, 16 + 3 * 12.
	table.u16(12).u16(0).u32(kHeader + kGroup * count).u32(0).u32(count);
	std::uint32_t index = 1; // after the glyph for missing characters
	// Each group spans a single character. The format wants groups in ascending order, which is
	// why the glyphs have to be sorted by character.
	for (const Glyph& glyph : glyphs)
		table.u32(glyph.character).u32(glyph.character).u32(index++);
	return table;
}

/// The family's name, which must be plain ASCII, and the style's.
Table names(const std::string& family) {
	const std::string texts[] = {family, "Regular"};
	constexpr int kHeader = 6;
	constexpr int kRecord = 12;
	Table table;
	table.u16(0).u16(2).u16(kHeader + 2 * kRecord);
	int offset = 0;
	for (int i = 0; i < 2; ++i) {
		// Two bytes a character, as UTF-16 has it: "Tracing Cursive" takes 30, so "Regular" starts
		// at offset 30.
		const int length = static_cast<int>(texts[i].size()) * 2;
		table.u16(3).u16(1).u16(0x409).u16(i + 1).u16(length).u16(offset); // Unicode, in English
		offset += length;
	}
	for (const std::string& text : texts)
		for (const char character : text)
			table.u16(character);
	return table;
}

Table head(const Bounds& bounds) {
	Table table;
	table.u32(0x10000).u32(0x10000).u32(0).u32(0x5F0F3CF5).u16(0).u16(kUnitsPerSize).zeros(16);
	bounds.write(table);
	table.u16(0).u16(8).u16(2).u16(1).u16(0); // the 1: offsets of outlines take 4 bytes
	return table;
}

Table lineMeasures(const TrueTypeFont& font) {
	// There has to be at least one glyph, as an empty range has no maximum.
	const int widest = std::ranges::max(font.glyphs, {}, &Glyph::advance).advance;
	Table table;
	// The table measures upwards from the line, hence the minus before the descent.
	table.u32(0x10000).u16(font.ascent).u16(-font.descent).u16(0).u16(widest).zeros(6).u16(1).zeros(14);
	table.u16(glyphCount(font));
	return table;
}

/// Checksums stay 0: nothing that reads the game's fonts looks at them.
std::string fileOf(const std::map<std::string, Table>& tables) {
	constexpr std::uint32_t kHeader = 12;
	constexpr std::uint32_t kRecord = 16;
	const auto count = static_cast<std::uint32_t>(tables.size());
	Table directory, contents;
	directory.u32(0x10000).u16(static_cast<int>(count)).zeros(6);
	// The map hands out the tags in ascending order, as the directory needs them. Each tag has to
	// have four characters, or the records would not be 16 bytes long.
	for (const auto& [tag, table] : tables) {
		// Offsets count from the start of the file: with eight tables the first begins at 12 + 8 *
		// 16 = 140. The size leaves out the padding that follows.
		directory.text(tag).u32(0).u32(kHeader + kRecord * count + contents.size()).u32(table.size());
		contents.text(table.bytes()).padTo(4);
	}
	return directory.bytes() + contents.bytes();
}

} // namespace

void TrueTypeFont::write(const std::filesystem::path& file) const {
	Table outlines, places, widths;
	Bounds bounds;
	// A glyph reaches from its own offset to the next one, so two equal offsets make the glyph for
	// missing characters empty.
	places.u32(0).u32(0);
	widths.u16(kUnitsPerSize / 2).u16(0);
	for (const Glyph& glyph : glyphs) {
		addOutlines(outlines, glyph);
		// Has to follow addOutlines: the size is now where this glyph ends and the next begins.
		places.u32(outlines.size());
		widths.u16(glyph.advance).u16(boundsOf(glyph).left);
		bounds.add(boundsOf(glyph));
	}
	Table sizes;
	sizes.u32(0x10000).u16(glyphCount(*this)).zeros(26);

	std::ofstream stream(file, std::ios::binary);
	stream << fileOf({{"cmap", characterMap(glyphs)},
	                  {"glyf", outlines},
	                  {"head", head(bounds)},
	                  {"hhea", lineMeasures(*this)},
	                  {"hmtx", widths},
	                  {"loca", places},
	                  {"maxp", sizes},
	                  {"name", names(family)}});
	// A file that couldn't be opened shows up here as well, since its stream has failed from the
	// start.
	if (!stream.flush())
		throw std::runtime_error(file.string() + " can't be written");
}

} // namespace fonts
