/*
 * Builds one constant writing system over the table of entries in letters.inc.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/thai/letters.inc"
};

constinit const WritingSystem thai{.name = "thai", .letters = kLetters, .unknownKey = "๙"};

} // namespace letters
