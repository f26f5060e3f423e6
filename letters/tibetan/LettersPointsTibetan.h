#pragma once

#include "letters/LetterClass.h"

/// The Tibetan vowels, written on the letter ཨ, consonants and digits, and the English numerals.
class LettersPointsTibetan {
	LETTER_CLASS(LettersPointsTibetan, tibetan)

#include "letters/tibetan/letters.inc"
};
