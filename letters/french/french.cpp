/*
 * Builds the table of French additions; the fallback "A" is sought here first, then among English
 * letters.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/french/letters.inc"
};

constinit const WritingSystem french{
	.name = "french", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "A"};

} // namespace letters
