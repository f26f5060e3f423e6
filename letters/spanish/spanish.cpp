/*
 * Builds the table of Spanish additions; "C" goes to English, but "CH" has two bytes and is
 * searched here.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/spanish/letters.inc"
};

constinit const WritingSystem spanish{
	.name = "spanish", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "A"};

} // namespace letters
