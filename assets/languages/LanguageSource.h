#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

namespace languages {

/// One letter as a child meets it: shown, traced, heard.
struct Letter {
	std::string letter;  // as written on the screen
	std::string key;     // names its strokes, and with ".png" its image
	std::string reading; // how it sounds, for a parent to read
	std::string sound;   // its sound file's name without the extension
	std::string spoken;  // what the voice says; empty where another letter gives this sound
	int line = 0;        // of the source file
};

/// Who speaks, and how.
struct Voice {
	std::string name;     // one of espeak-ng's, "en-us" for instance
	int wordsAMinute = 0; // 80 at least
	int pitchRange = 50;  // how far tones rise and fall, 100 at most
};

struct Category {
	std::string key;
	std::string name;
	std::vector<Letter> letters;
};

/// All that an edition teaches, in the order in which it is shown. Each language has one source file of lines
/// whose fields are parted by tabs:
///
///     voice      name     words a minute   [pitch range]
///     category   key      name
///     letter     key      reading   sound   [spoken]
///
/// A cursive letter is a character of its own, from U+1D4D0 on in Latin and from the private U+E000 on in
/// Hebrew, which assets/fonts/draw_fonts.cpp draws along the strokes that `key` names.
///
/// The voice speaks 120 words a minute where letters have names, and 80 where they are single syllables, so
/// that short vowels stay short beside long ones. `spoken` is its text, with phonemes in [[ ]]; of letters
/// that share a sound, one has it. Empty lines and those that start with "# " are skipped.
///
/// Readings tell letters apart as the ear does. Letters of languages with the Latin alphabet are read in that
/// language's own spelling; all others in one plain romanisation, whose marks part what sounds different (ṭa
/// and ta, ā and a). Only letters that sound alike share a reading, and none is a rude word, in English or in
/// the language itself.
struct LanguageSource {
	std::filesystem::path file;
	Voice voice;
	std::vector<Category> categories;

	/// Throws std::runtime_error, which names file and line, when there is something that can't be used.
	static LanguageSource read(const std::filesystem::path& file);
	/// The same error for a line that only its user finds wrong.
	std::runtime_error wrong(int line, const std::string& what) const;
	/// The language pack that the game reads.
	std::string toJson() const;

private:
	void readVoice(const std::vector<std::string>& fields, int line);
	void readCategory(const std::vector<std::string>& fields, int line);
	void readLetter(const std::vector<std::string>& fields, int line);
};

} // namespace languages
