#pragma once

#include "letters/LetterClass.h"

/// Å, Ä and Ö.
class LettersPointsSwedish {
	LETTER_CLASS(LettersPointsSwedish, swedish)

#include "letters/swedish/letters.inc"
};
