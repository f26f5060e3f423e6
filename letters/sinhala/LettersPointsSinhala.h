#pragma once

#include "letters/LetterClass.h"

/// The Sinhala vowels and consonants, and the English numerals.
class LettersPointsSinhala {
	LETTER_CLASS(LettersPointsSinhala, sinhala)

#include "letters/sinhala/letters.inc"
};
