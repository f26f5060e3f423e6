/*
 * Builds the table of Polish additions; "z" goes to English, but "ż" is two bytes and is searched
 * here.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/polish/letters.inc"
};

constinit const WritingSystem polish{
	.name = "polish", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "pl_s_ż"};

} // namespace letters
