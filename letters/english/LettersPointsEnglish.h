#pragma once

#include "letters/LetterClass.h"

/// The Latin alphabet in print and in cursive, and the numerals 1 to 10, which many other classes borrow.
class LettersPointsEnglish {
	LETTER_CLASS(LettersPointsEnglish, english)

	/// Whether the key is a plain letter or a numeral, which classes of other Latin alphabets leave to this
	/// one.
	bool isEnglishLetter(std::string letterKey) { return letters::isEnglishLetter(letterKey); }

#include "letters/english/letters.inc"
};
