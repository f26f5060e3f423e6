#pragma once

#include "letters/LetterClass.h"

/// The Gurmukhi letters and digits.
class LettersPointsPunjabi {
	LETTER_CLASS(LettersPointsPunjabi, punjabi)

#include "letters/punjabi/letters.inc"
};
