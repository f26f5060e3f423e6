/*
 * Builds the Tamil table, which also serves every language code that systems.inc doesn't name.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/tamil/letters.inc"
};

constinit const WritingSystem tamil{.name = "tamil", .letters = kLetters, .unknownKey = "அ"};

} // namespace letters
