#pragma once

#include "letters/LetterClass.h"

/// Ä, Ö and Å.
class LettersPointsFinnish {
	LETTER_CLASS(LettersPointsFinnish, finnish)

#include "letters/finnish/letters.inc"
};
