#pragma once

#include "letters/LetterClass.h"

/// The accented vowels and the letters written with two or three signs, such as Cs and Dzs.
class LettersPointsHungarian {
	LETTER_CLASS(LettersPointsHungarian, hungarian)

#include "letters/hungarian/letters.inc"
};
