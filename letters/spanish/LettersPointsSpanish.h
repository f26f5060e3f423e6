#pragma once

#include "letters/LetterClass.h"

/// Ñ, and CH and LL, which count as letters.
class LettersPointsSpanish {
	LETTER_CLASS(LettersPointsSpanish, spanish)

#include "letters/spanish/letters.inc"
};
