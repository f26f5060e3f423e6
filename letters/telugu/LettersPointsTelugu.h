#pragma once

#include "letters/LetterClass.h"

/// The Telugu vowels, consonants and digits, and the English numerals.
class LettersPointsTelugu {
	LETTER_CLASS(LettersPointsTelugu, telugu)

#include "letters/telugu/letters.inc"
};
