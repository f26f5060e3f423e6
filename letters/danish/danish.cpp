/*
 * Builds the table of Danish additions; "B" goes straight to English, an unknown key to "da_s_ø".
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/danish/letters.inc"
};

constinit const WritingSystem danish{
	.name = "danish", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "da_s_ø"};

} // namespace letters
