#pragma once

#include "letters/LetterClass.h"

/// The Arabic letters, each standing alone, and the Arabic numerals.
class LettersPointsArabic {
	LETTER_CLASS(LettersPointsArabic, arabic)

#include "letters/arabic/letters.inc"
};
