#pragma once

#include "letters/LetterClass.h"

/// The nine letters that Polish adds to the Latin alphabet.
class LettersPointsPolish {
	LETTER_CLASS(LettersPointsPolish, polish)

#include "letters/polish/letters.inc"
};
