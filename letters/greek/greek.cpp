/*
 * Builds the Greek table; unknown keys get "10", from here or else from English.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/greek/letters.inc"
};

constinit const WritingSystem greek{.name = "greek", .letters = kLetters, .unknownKey = "10"};

} // namespace letters
