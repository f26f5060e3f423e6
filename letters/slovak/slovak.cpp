/*
 * Builds the table of Slovak additions; "s_sk_ž" is used only when a key is neither plain nor
 * listed.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/slovak/letters.inc"
};

constinit const WritingSystem slovak{
	.name = "slovak", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "s_sk_ž"};

} // namespace letters
