/*
 * Builds the Punjabi table; keys "1" to "10" go to English, while Gurmukhi digits are searched
 * here.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/punjabi/letters.inc"
};

constinit const WritingSystem punjabi{
	.name = "punjabi", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "pa_੯"};

} // namespace letters
