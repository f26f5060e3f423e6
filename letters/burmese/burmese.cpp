/*
 * Builds the Burmese table; its own "1", if listed, precedes the English one as fallback.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/burmese/letters.inc"
};

constinit const WritingSystem burmese{.name = "burmese", .letters = kLetters, .unknownKey = "1"};

} // namespace letters
