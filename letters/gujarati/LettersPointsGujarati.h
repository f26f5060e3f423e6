#pragma once

#include "letters/LetterClass.h"

/// The Gujarati vowels, consonants, digits and conjuncts, and the English numerals.
class LettersPointsGujarati {
	LETTER_CLASS(LettersPointsGujarati, gujarati)

#include "letters/gujarati/letters.inc"
};
