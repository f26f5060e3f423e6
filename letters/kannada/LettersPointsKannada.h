#pragma once

#include "letters/LetterClass.h"

/// The Kannada vowels, consonants and digits, and the English numerals.
class LettersPointsKannada {
	LETTER_CLASS(LettersPointsKannada, kannada)

#include "letters/kannada/letters.inc"
};
