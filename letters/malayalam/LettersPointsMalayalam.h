#pragma once

#include "letters/LetterClass.h"

/// The Malayalam vowels, consonants and digits, and the English numerals.
class LettersPointsMalayalam {
	LETTER_CLASS(LettersPointsMalayalam, malayalam)

#include "letters/malayalam/letters.inc"
};
