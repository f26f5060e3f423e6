#pragma once

#include "letters/LetterClass.h"

/// The Bangla vowels, consonants and digits, and the English numerals.
class LettersPointsBangla {
	LETTER_CLASS(LettersPointsBangla, bangla)

#include "letters/bangla/letters.inc"
};
