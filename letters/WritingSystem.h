#pragma once

#include "letters/Letter.h"

#include <span>
#include <string_view>

namespace letters {

/// All letters that one letter-shape class knows, in its order.
struct WritingSystem {
	std::string_view name;
	std::span<const Letter> letters;
	/// Plain Latin letters and numerals are English ones, whatever `letters` holds.
	bool asksEnglishFirst = false;
	/// The key, of this class or else of the English one, whose letter answers an unknown key. None if empty.
	std::string_view unknownKey = {};

	/// The letter that answers a key, which has to match to the byte; null if there is none.
	const Letter* find(std::string_view key) const;
};

/// Whether a key is one of "A" to "Z", "a" to "z" and "1" to "10".
bool isEnglishLetter(std::string_view key);

#define WRITING_SYSTEM(record, ...) extern const WritingSystem record;
#include "letters/systems.inc"
#undef WRITING_SYSTEM

std::span<const WritingSystem* const> allWritingSystems();
/// What a language is written in: the Tamil one if no line of `systems.inc` names the language's code.
const WritingSystem& writingSystemOf(std::string_view languageCode);

} // namespace letters
