#pragma once

#include "letters/LetterClass.h"

/// The Hangul vowels and initial consonants.
class LettersPointsKorean {
	LETTER_CLASS(LettersPointsKorean, korean)

#include "letters/korean/letters.inc"
};
