/*
 * Builds the Hebrew table; its const record is visible elsewhere because WritingSystem.h declares
 * it extern.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/hebrew/letters.inc"
};

constinit const WritingSystem hebrew{.name = "hebrew", .letters = kLetters, .unknownKey = "he_ת"};

} // namespace letters
