#pragma once

#include "letters/LetterClass.h"

/// Å, Æ and Ø, which Norwegian is written with too.
class LettersPointsDanish {
	LETTER_CLASS(LettersPointsDanish, danish)

#include "letters/danish/letters.inc"
};
