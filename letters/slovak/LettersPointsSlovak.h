#pragma once

#include "letters/LetterClass.h"

/// The accented letters, and DZ, DŽ and CH.
class LettersPointsSlovak {
	LETTER_CLASS(LettersPointsSlovak, slovak)

#include "letters/slovak/letters.inc"
};
