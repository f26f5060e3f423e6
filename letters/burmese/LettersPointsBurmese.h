#pragma once

#include "letters/LetterClass.h"

/// The Burmese vowels, written on the letter အ, consonants and digits, with the English numerals 1 to 9.
class LettersPointsBurmese {
	LETTER_CLASS(LettersPointsBurmese, burmese)

#include "letters/burmese/letters.inc"
};
