#pragma once

#include "letters/LetterClass.h"

/// The Hebrew letters in print and in cursive, and the English numerals.
class LettersPointsHebrew {
	LETTER_CLASS(LettersPointsHebrew, hebrew)

#include "letters/hebrew/letters.inc"
};
