#pragma once

#include "letters/LetterClass.h"

/// The Thai consonants, vowels, tone marks and digits.
class LettersPointsThai {
	LETTER_CLASS(LettersPointsThai, thai)

#include "letters/thai/letters.inc"
};
