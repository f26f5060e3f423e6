/*
 * Gives Japanese letters their strokes, by key or through one builder member each.
 */
#pragma once

#include "letters/LetterClass.h"

/// Hiragana and katakana.
class LettersPointsJapanese {
	LETTER_CLASS(LettersPointsJapanese, japanese)

#include "letters/japanese/letters.inc"
};
