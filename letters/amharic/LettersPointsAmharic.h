#pragma once

#include "letters/LetterClass.h"

/// The first form of each Ethiopic syllable, and the Ethiopic numerals.
class LettersPointsAmharic {
	LETTER_CLASS(LettersPointsAmharic, amharic)

#include "letters/amharic/letters.inc"
};
