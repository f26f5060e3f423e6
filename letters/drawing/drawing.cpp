/*
 * Builds the table of drawings, found by key just as letters are, with "sheep" as fallback.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/drawing/letters.inc"
};

constinit const WritingSystem drawing{.name = "drawing", .letters = kLetters, .unknownKey = "sheep"};

} // namespace letters
