#pragma once

#include "letters/LetterClass.h"

/// The Tamil vowels and consonants, and the English numerals. Languages without shapes of their own use
/// them too.
class LettersPointsTamil {
	LETTER_CLASS(LettersPointsTamil, tamil)

#include "letters/tamil/letters.inc"
};
