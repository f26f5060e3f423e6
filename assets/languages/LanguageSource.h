#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace languages {

/// One letter as a child meets it: shown, traced, heard.
struct Letter {
	std::string letter;  // as written on the screen
	std::string key;     // names its strokes, and with ".png" its image
	std::string reading; // how it sounds, for a parent to read
	std::string sound;   // its sound file's name without the extension
	std::string spoken;  // what the voice says; empty when an earlier letter has given this sound
};

struct Category {
	std::string key;
	std::string name;
	std::vector<Letter> letters;
};

/// All that an edition teaches, in the order in which it is shown. Each language has one source file of lines
/// whose fields are parted by tabs:
///
///     voice      name
///     category   key      name
///     letter     key      reading   sound   [spoken]
///
/// A cursive letter is a character of its own, from U+1D4D0 on in Latin and from the private U+E000 on in
/// Hebrew, which assets/fonts/make_fonts.py draws along the strokes that `key` names.
///
/// `voice` is the speaking program's, `spoken` its text, with phonemes in [[ ]]. Empty lines and those that
/// start with "# " are skipped.
struct LanguageSource {
	std::string voice;
	std::vector<Category> categories;

	/// Throws std::runtime_error, which names file and line, when there is something that can't be used.
	static LanguageSource read(const std::filesystem::path& file);
	/// The language pack that the game reads.
	std::string toJson() const;
};

} // namespace languages
