/*
 * Builds the Hindi table at compile time, ready before any runtime initializer needs it.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/hindi/letters.inc"
};

constinit const WritingSystem hindi{.name = "hindi", .letters = kLetters, .unknownKey = "अ"};

} // namespace letters
