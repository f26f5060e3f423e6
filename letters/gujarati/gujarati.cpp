/*
 * Builds the Gujarati table; kLetters is static, so other systems can reuse the name without
 * clashing.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/gujarati/letters.inc"
};

constinit const WritingSystem gujarati{.name = "gujarati", .letters = kLetters, .unknownKey = "૯"};

} // namespace letters
