#pragma once

#include "letters/LetterClass.h"

/// Italian has no letters of its own: it is written with the English ones.
class LettersPointsItalian {
	LETTER_CLASS(LettersPointsItalian, italian)
};
