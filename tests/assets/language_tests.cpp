/*
 * Checks each language of the catalogue against the writing system and the fonts, and the reader
 * of language files against wrong input. The parameterised tests take an entry from readCatalogue
 * and read its file anew, then look at how key, letter, reading and sound fit together. The
 * characters of the fonts are gathered once and shared between the languages.
 */
#include "letters/WritingSystem.h"
#include "tests/assets/Catalogue.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

namespace {

/// The characters that at least one of the game's fonts can draw.
std::set<char32_t> drawableCharacters() {
	std::set<char32_t> characters;
	FT_Library library;
	FT_Init_FreeType(&library);
	for (const auto& file : std::filesystem::directory_iterator(RESOURCES_FOLDER "/fonts")) {
		FT_Face face;
		if (file.path().extension() != ".ttf" || FT_New_Face(library, file.path().c_str(), 0, &face) != 0)
			continue;
		FT_UInt glyph;
		// The glyph tells when the characters are at an end: FreeType sets it to 0 after the last
		// one.
		for (FT_ULong point = FT_Get_First_Char(face, &glyph); glyph;
		     point = FT_Get_Next_Char(face, point, &glyph))
			characters.insert(point);
	}
	// This also closes the faces that the loop has opened.
	FT_Done_FreeType(library);
	return characters;
}

// A lead byte starts a new character with its low bits, and each following byte adds six more. For
// é, the bytes C3 A9 give 3, then 3 << 6 | 0x29 = 0xE9. The text has to be valid UTF-8, as a
// following byte needs a character to add to.
std::u32string codePoints(const std::string& utf8) {
	std::u32string points;
	for (const unsigned char byte : utf8)
		if (byte < 0x80)
			points.push_back(byte);
		else if (byte >= 0xC0)
			points.push_back(byte & (byte >= 0xF0 ? 0x07 : byte >= 0xE0 ? 0x0F : 0x1F));
		else
			points.back() = points.back() << 6 | (byte & 0x3F);
	return points;
}

class Language : public testing::TestWithParam<CatalogueEntry> {};

TEST_P(Language, HasStrokesForEachLetter) {
	const letters::WritingSystem& system = letters::writingSystemOf(GetParam().code);
	for (const auto& category : GetParam().source().categories)
		for (const auto& letter : category.letters) {
			// The key is compared as well, so a letter that is found under another key doesn't
			// count.
			const letters::Letter* found = system.find(letter.key);
			EXPECT_TRUE(found && found->key == letter.key) << letter.key;
		}
}

TEST_P(Language, TellsTheLettersOfACategoryApart) {
	for (const auto& category : GetParam().source().categories) {
		EXPECT_FALSE(category.letters.empty()) << category.key;
		// Starts anew for each category, so the same letter may stand in two of them.
		std::set<std::string> shown;
		for (const auto& letter : category.letters)
			EXPECT_TRUE(shown.insert(letter.letter).second) << letter.letter << " twice in " << category.key;
	}
}

/// Else the child taps one letter, and traces or hears another.
TEST_P(Language, GivesNoLetterTheStrokesOrTheSoundOfAnother) {
	// Kept across the categories: a letter may come again elsewhere with the same sound, but then
	// it needs the same reading.
	std::map<std::string, std::string> readings; // by sound
	for (const auto& category : GetParam().source().categories) {
		std::set<std::string> keys;
		for (const auto& letter : category.letters) {
			EXPECT_TRUE(keys.insert(letter.key).second) << letter.letter << " has the key of another letter";
			// A key that doesn't end with its letter is accepted as long as no key in the category
			// does. The letter A with the key B fails if another letter has the key A, for then
			// the two are mixed up.
			const auto isNamedAfterIt = [&](const auto& other) { return other.key.ends_with(letter.letter); };
			EXPECT_TRUE(isNamedAfterIt(letter) || std::ranges::none_of(category.letters, isNamedAfterIt))
				<< letter.letter << " has the key " << letter.key;
			// emplace keeps the first reading of a sound and returns it. If en_a came with "ay"
			// and comes again with "bee", "ay" is compared with "bee" and the test fails.
			EXPECT_EQ(readings.emplace(letter.sound, letter.reading).first->second, letter.reading)
				<< letter.letter << " has the sound of another letter";
		}
	}
}

TEST_P(Language, NamesItsSoundsInPlainLetters) {
	for (const auto& category : GetParam().source().categories)
		for (const auto& letter : category.letters)
			EXPECT_TRUE(std::ranges::all_of(letter.sound, [](char c) { return std::isalnum(c) || c == '_'; }))
				<< letter.sound;
}

TEST_P(Language, CanBeWrittenInTheGamesFonts) {
	// Static, so that the fonts are searched once and not again for each language.
	static const std::set<char32_t> drawable = drawableCharacters();
	std::string text = GetParam().nativeName;
	for (const auto& category : GetParam().source().categories) {
		text += category.name;
		for (const auto& letter : category.letters)
			text += letter.letter + letter.reading;
	}
	// One font is enough for a character; a word may need several.
	for (const char32_t point : codePoints(text))
		EXPECT_TRUE(drawable.contains(point)) << "no font has U+" << std::hex << static_cast<int>(point);
}

TEST(LanguageSource, NamesTheLineThatCantBeUsed) {
	const std::string voice = "voice\ten-us\t120\n";
	const std::string category = "category\tletters\tABC\n";
	const std::string letter = "A\tA\tay\ten_a\t[['eI]]\n";
	// Each complaint is what must follow the file's path in the message. The number is the line,
	// counted from 1: the second voice, category and letter lines are put together so that the
	// wrong one has a known place.
	const std::pair<std::string, std::string> cases[] = {
		{category + letter, ": has no line that names the voice"},
		{"voice\ten-us\n" + category + letter, ":1: "},
		{"voice\ten-us\tslowly\n" + category + letter, ":1: the voice can't speak slowly"},
		{voice + letter, ":2: this letter stands above"},
		{voice + "category\tletters\tABC\t\n" + letter, ":2: a category has"},
		{voice + category + "A\tA\tay\n", ":3: a letter has"},
		{voice + category + "A\tA\t\ten_a\t[['eI]]\n", ":3: a letter has"},
		{voice + category + "A\tA\tay\ten_a\n", ":3: no letter says what the sound en_a is"},
		{voice + category + letter + letter, ":4: the sound en_a is spoken in line 3 already"}};
	const std::filesystem::path file = testing::TempDir() + "wrong_language.txt";
	for (const auto& [text, complaint] : cases) {
		// The temporary stream closes at the end of this statement, so the text is in the file
		// before it is read.
		std::ofstream(file) << text;
		try {
			languages::LanguageSource::read(file);
			ADD_FAILURE() << "accepted: " << text;
		} catch (const std::runtime_error& error) {
			EXPECT_TRUE(std::string(error.what()).starts_with(file.string() + complaint)) << error.what();
		}
	}
}

// The catalogue is read while GoogleTest registers the tests, before the first one runs.
INSTANTIATE_TEST_SUITE_P(Catalogue, Language, testing::ValuesIn(readCatalogue()), codeOf);

} // namespace
