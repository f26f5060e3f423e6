#pragma once

#include "letters/LetterClass.h"

/// The vowels, consonants and conjuncts of Devanagari, and the English numerals.
class LettersPointsHindi {
	LETTER_CLASS(LettersPointsHindi, hindi)

#include "letters/hindi/letters.inc"
};
