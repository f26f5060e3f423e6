#pragma once

#include "letters/LetterClass.h"

/// The five letters that Romanian adds to the Latin alphabet.
class LettersPointsRomanian {
	LETTER_CLASS(LettersPointsRomanian, romanian)

#include "letters/romanian/letters.inc"
};
