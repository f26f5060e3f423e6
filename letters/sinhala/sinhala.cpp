/*
 * Builds the Sinhala table; Latin letters are searched here too, and unlisted ones get "අ".
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/sinhala/letters.inc"
};

constinit const WritingSystem sinhala{.name = "sinhala", .letters = kLetters, .unknownKey = "අ"};

} // namespace letters
