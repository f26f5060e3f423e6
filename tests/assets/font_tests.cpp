/*
 * Checks fonts with FreeType, whose library the fixture opens before a test and closes after it.
 * One test measures the line height of the game's fonts; the other turns pen strokes into a glyph,
 * writes it to a temporary font file, renders it and probes single pixels.
 */
#include "assets/fonts/Pen.h"

#include <gtest/gtest.h>

#include <ft2build.h>
#include FT_FREETYPE_H

#include <memory>

namespace {

class Fonts : public testing::Test {
protected:
	void SetUp() override { ASSERT_EQ(FT_Init_FreeType(&library_), 0); }
	void TearDown() override { FT_Done_FreeType(library_); }

	using Face = std::unique_ptr<FT_FaceRec, decltype(&FT_Done_Face)>;
	// FT_Done_FreeType also frees faces that are still open, so a Face has to be gone before
	// TearDown. As a local of a test body it is. After a failure the pointer stays null, and the
	// deleter isn't called.
	Face open(const std::filesystem::path& file) {
		FT_Face face = nullptr;
		EXPECT_EQ(FT_New_Face(library_, file.c_str(), 0, &face), 0) << file;
		return Face(face, &FT_Done_Face);
	}

private:
	FT_Library library_ = nullptr;
};

} // namespace

TEST_F(Fonts, SetAllScriptsInLinesOfTheSameHeight) {
	for (const auto& file : std::filesystem::directory_iterator(RESOURCES_FOLDER "/fonts")) {
		if (file.path().extension() != ".ttf" || file.path().filename() == "Marker Felt.ttf")
			continue;
		const Face face = open(file.path());
		// Both numbers are in font units: with 1000 units to the em, a height from 1248 to 1252
		// passes.
		EXPECT_NEAR(static_cast<float>(face->height) / face->units_per_EM, 1.25f, 0.002f) << file.path();
	}
}

// A pen that goes right, up, left, and down across its own way: a loop with a tail.
TEST_F(Fonts, HaveInkWhereThePenWentAndNowhereElse) {
	const std::vector<engine::Vec2> stroke = {{100, 100}, {700, 100}, {700, 500}, {300, 500}, {300, -200}};
	const std::filesystem::path file = testing::TempDir() + "drawn.ttf";
	fonts::TrueTypeFont font{"Drawn", 900, 350};
	font.glyphs.push_back(
		{U'\U0001D4D0', 800, {fonts::outlineOf(stroke, 100.0f), fonts::outlineOf({{900, 700}}, 100.0f)}});
	font.write(file);

	const Face face = open(file);
	// At this size the advance of 800 units comes out as 800 pixels, so a unit is a pixel and the
	// probes below can use the stroke's own coordinates.
	ASSERT_EQ(FT_Set_Pixel_Sizes(face.get(), 0, 1000), 0);
	ASSERT_EQ(FT_Load_Char(face.get(), 0x1D4D0, FT_LOAD_RENDER | FT_LOAD_NO_HINTING), 0);
	const FT_GlyphSlot glyph = face->glyph;
	const auto ink = [&](int x, int y) {
		// The glyph's y grows upwards and the bitmap's rows downwards: with bitmap_top at 750, y
		// 700 is row 50.
		const int column = x - glyph->bitmap_left, row = glyph->bitmap_top - y;
		const bool isInside = column >= 0 && row >= 0 && column < static_cast<int>(glyph->bitmap.width) &&
		                      row < static_cast<int>(glyph->bitmap.rows);
		return isInside && glyph->bitmap.buffer[row * glyph->bitmap.pitch + column] > 127;
	};
	EXPECT_EQ(glyph->advance.x, 800 * 64);
	// A pen 100 wide reaches 50 to each side, so at the left end 55 is ink and 45 is not.
	for (const auto& [x, y] : {std::pair{100, 100},
	                           {55, 100},
	                           {300, 100},
	                           {340, 140},
	                           {695, 105},
	                           {660, 460},
	                           {300, -245},
	                           {900, 700}})
		EXPECT_TRUE(ink(x, y)) << x << ", " << y;
	// (740, 60) is about 57 away from the corner at (700, 100): corners have to be round. (500,
	// 300) lies inside the loop, which must stay open.
	for (const auto& [x, y] :
	     {std::pair{45, 100}, {500, 300}, {360, 160}, {740, 60}, {300, -255}, {200, 300}})
		EXPECT_FALSE(ink(x, y)) << x << ", " << y;
}
