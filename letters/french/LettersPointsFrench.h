#pragma once

#include "letters/LetterClass.h"

/// Ç, and the acute and the grave accent by themselves.
class LettersPointsFrench {
	LETTER_CLASS(LettersPointsFrench, french)

#include "letters/french/letters.inc"
};
