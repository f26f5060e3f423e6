/*
 * Builds the Bangla table, which is searched even for plain numerals; "9" answers unknown keys.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/bangla/letters.inc"
};

constinit const WritingSystem bangla{.name = "bangla", .letters = kLetters, .unknownKey = "9"};

} // namespace letters
