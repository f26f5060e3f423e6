#pragma once

#include "letters/LetterClass.h"

/// The Russian capital letters and the English numerals. An unknown key has no strokes.
class LettersPointsRussian {
	LETTER_CLASS(LettersPointsRussian, russian)

#include "letters/russian/letters.inc"
};
