#pragma once

#include "letters/LetterClass.h"

/// The umlauts and the sharp s; plain letters and numerals are the English ones.
class LettersPointsGerman {
	LETTER_CLASS(LettersPointsGerman, german)

#include "letters/german/letters.inc"
};
