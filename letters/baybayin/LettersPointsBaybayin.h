#pragma once

#include "letters/LetterClass.h"

/// The old script of the Philippines: three vowels and fourteen consonants.
class LettersPointsBaybayin {
	LETTER_CLASS(LettersPointsBaybayin, baybayin)

#include "letters/baybayin/letters.inc"
};
