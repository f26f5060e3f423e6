/*
 * Builds the table of Romanian additions; an "A" listed here would never be found, as English
 * answers it.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/romanian/letters.inc"
};

constinit const WritingSystem romanian{
	.name = "romanian", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "ro_s_ț"};

} // namespace letters
