#pragma once

#include "letters/LetterClass.h"

/// Six animals to trace instead of letters.
class LettersPointsDrawing {
	LETTER_CLASS(LettersPointsDrawing, drawing)

#include "letters/drawing/letters.inc"
};
