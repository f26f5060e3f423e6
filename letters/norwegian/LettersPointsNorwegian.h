#pragma once

#include "letters/LetterClass.h"

/// Å, Æ and Ø, written like the Danish ones.
class LettersPointsNorwegian {
	LETTER_CLASS(LettersPointsNorwegian, norwegian)

#include "letters/norwegian/letters.inc"
};
