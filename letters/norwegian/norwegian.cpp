/*
 * Builds the table of Norwegian additions; it has its own fallback, "no_s_ø", separate from the
 * Danish one.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/norwegian/letters.inc"
};

constinit const WritingSystem norwegian{
	.name = "norwegian", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "no_s_ø"};

} // namespace letters
