// Draws the fonts whose letters are the strokes that the child traces: draw_fonts FOLDER LANGUAGES
// LANGUAGES is the folder of the languages' text files, which tell the character of each letter's key.

#include "assets/fonts/Pen.h"
#include "assets/languages/LetterStrokes.h"

#include <algorithm>
#include <exception>
#include <iostream>
#include <limits>
#include <map>

using engine::Vec2;

namespace {

// Thousandths of the font's size.
constexpr float kPenWidth = 120.0f;     // as wide as the stems of arial.ttf
constexpr float kFinePenWidth = 108.0f; // for letters with small loops, which it keeps open
constexpr float kMargin = 40.0f;        // beside a letter
constexpr int kLineHeight = 1250;       // as of all the game's fonts

/// Strokes fill the frame in which they are traced. On a ruled line letters differ in height, and some hang
/// below it.
struct Placement {
	float line; // where the ruled line runs in the letter's frame, in its units
	float size; // of such a unit, in thousandths of the font's size
};

struct Alphabet {
	const char* file;
	const char* family;
	const char* language;
	std::string_view keyPrefix; // of the language's letters that the font holds
	float penWidth;
	Placement usual;
	std::map<std::string_view, Placement> others;
	/// Marks above or below the letter before them, which take no room. x counts from that letter's middle;
	/// all measures are thousandths of the font's size.
	std::map<char32_t, letters::StrokePoints> marks = {};
};

constexpr Placement kHebrewRising{15.0f, 4.2f};
constexpr Placement kHebrewHanging{102.0f, 4.2f};

const Alphabet kAlphabets[] = {
	{"cursive.ttf",
     "Tracing Cursive",
     "en",
     "c_",
     kFinePenWidth,
     {100.0f, 5.2f},
     {{"c_g", {198.0f, 5.2f}}, {"c_q", {198.0f, 5.2f}}}},
	{"hebrew_cursive.ttf",
     "Tracing Hebrew Cursive",
     "he",
     "he_cur_",
     kFinePenWidth,
     {15.0f, 3.0f},
     {{"he_cur_ל", kHebrewRising},
      {"he_cur_ף", kHebrewRising},
      {"he_cur_ץ", kHebrewRising},
      {"he_cur_ך", kHebrewHanging},
      {"he_cur_ן", kHebrewHanging},
      {"he_cur_ק", kHebrewHanging}}},
	{"baybayin.ttf",
     "Tracing Baybayin",
     "baybayin",
     "",
     kPenWidth,
     {15.0f, 2.5f},
     {{"ᜑ", {-35.0f, 1.8f}}, {"ᜅ", {-10.0f, 2.1f}}},
     {{U'\u1712', {{{0.0f, 870.0f}}}},
      {U'\u1713', {{{0.0f, -200.0f}}}},
      {U'\u1714', {{{-120.0f, -270.0f}, {120.0f, -270.0f}}, {{0.0f, -390.0f}, {0.0f, -150.0f}}}}}},
};

struct Span {
	float low = std::numeric_limits<float>::max();
	float high = std::numeric_limits<float>::lowest();

	float middle() const { return (low + high) / 2.0f; }
};

/// How far the ink reaches along an axis.
Span spanOf(const fonts::Glyph& glyph, float Vec2::*axis) {
	Span span;
	for (const fonts::Contour& contour : glyph.contours)
		for (const Vec2 point : contour)
			span = {std::min(span.low, point.*axis), std::max(span.high, point.*axis)};
	return span;
}

void moveRight(fonts::Glyph& glyph, float distance) {
	for (fonts::Contour& contour : glyph.contours)
		for (Vec2& point : contour)
			point.x += distance;
}

fonts::Glyph drawn(char32_t character, const letters::StrokePoints& strokes, float penWidth) {
	fonts::Glyph glyph{character};
	for (const auto& stroke : strokes)
		glyph.contours.push_back(fonts::outlineOf(stroke, penWidth));
	return glyph;
}

/// Of a text in UTF-8.
char32_t firstCharacter(const std::string& text) {
	const auto lead = static_cast<unsigned char>(text[0]);
	char32_t character = lead < 0x80 ? lead : lead & (lead >= 0xF0 ? 0x07 : lead >= 0xE0 ? 0x0F : 0x1F);
	for (std::size_t i = 1; i < text.size() && (text[i] & 0xC0) == 0x80; ++i)
		character = character << 6 | (text[i] & 0x3F);
	return character;
}

fonts::Glyph letterOf(const Alphabet& alphabet, const languages::LanguageSource& source,
                      const languages::Letter& letter) {
	const letters::Letter& shape =
		languages::strokesOf(letters::writingSystemOf(alphabet.language), source, letter);
	const auto other = alphabet.others.find(letter.key);
	const Placement& place = other == alphabet.others.end() ? alphabet.usual : other->second;
	letters::StrokePoints strokes = letters::pointsOf(shape).tracePoints;
	for (auto& stroke : strokes)
		for (Vec2& point : stroke)
			point = (point - Vec2(0.0f, place.line)) * place.size;

	fonts::Glyph glyph = drawn(firstCharacter(letter.letter), strokes, alphabet.penWidth);
	const Span width = spanOf(glyph, &Vec2::x);
	moveRight(glyph, kMargin - width.low);
	glyph.advance = static_cast<int>(width.high - width.low + 2.0f * kMargin);
	return glyph;
}

/// Sets the line of text so that most letters stand in its middle.
void centreLine(fonts::TrueTypeFont& font) {
	std::vector<float> middles;
	for (const fonts::Glyph& glyph : font.glyphs)
		middles.push_back(spanOf(glyph, &Vec2::y).middle());
	std::ranges::sort(middles);
	font.ascent = static_cast<int>(middles[middles.size() / 2]) + kLineHeight / 2;
	font.descent = kLineHeight - font.ascent;
}

/// Letters that carry marks become equally wide, so that a mark finds the middle of each.
void addMarks(fonts::TrueTypeFont& font, const Alphabet& alphabet) {
	if (alphabet.marks.empty())
		return;
	const int widest = std::ranges::max(font.glyphs, {}, &fonts::Glyph::advance).advance;
	for (fonts::Glyph& letter : font.glyphs) {
		moveRight(letter, static_cast<float>(widest - letter.advance) / 2.0f);
		letter.advance = widest;
	}
	for (const auto& [character, strokes] : alphabet.marks) {
		font.glyphs.push_back(drawn(character, strokes, alphabet.penWidth));
		moveRight(font.glyphs.back(), static_cast<float>(-widest) / 2.0f);
	}
}

fonts::TrueTypeFont fontOf(const Alphabet& alphabet, const std::filesystem::path& languages) {
	std::map<char32_t, fonts::Glyph> glyphs;
	const auto source =
		languages::LanguageSource::read(languages / (std::string(alphabet.language) + ".txt"));
	for (const languages::Category& category : source.categories)
		for (const languages::Letter& letter : category.letters)
			if (letter.key.starts_with(alphabet.keyPrefix)) {
				fonts::Glyph glyph = letterOf(alphabet, source, letter);
				glyphs[glyph.character] = std::move(glyph);
			}
	fonts::TrueTypeFont font{alphabet.family};
	for (auto& [character, glyph] : glyphs)
		font.glyphs.push_back(std::move(glyph));
	centreLine(font);
	addMarks(font, alphabet);
	return font;
}

} // namespace

int main(int argc, char** argv) try {
	if (argc != 3)
		throw std::runtime_error("usage: draw_fonts FOLDER LANGUAGES");
	for (const Alphabet& alphabet : kAlphabets)
		fontOf(alphabet, argv[2]).write(std::filesystem::path(argv[1]) / alphabet.file);
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
