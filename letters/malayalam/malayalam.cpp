/*
 * Builds the Malayalam table; a line added to its list also gives LettersPointsMalayalam a member.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/malayalam/letters.inc"
};

constinit const WritingSystem malayalam{.name = "malayalam", .letters = kLetters, .unknownKey = "ഴ"};

} // namespace letters
