#pragma once

#include "letters/LetterClass.h"

/// The Greek capital and small letters, and the English numerals.
class LettersPointsGreek {
	LETTER_CLASS(LettersPointsGreek, greek)

#include "letters/greek/letters.inc"
};
