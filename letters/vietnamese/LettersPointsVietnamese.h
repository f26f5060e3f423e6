#pragma once

#include "letters/LetterClass.h"

/// The Vietnamese alphabet, which does without F, J, W and Z, and the numerals.
class LettersPointsVietnamese {
	LETTER_CLASS(LettersPointsVietnamese, vietnamese)

#include "letters/vietnamese/letters.inc"
};
