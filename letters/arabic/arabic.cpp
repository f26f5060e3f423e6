/*
 * Builds the Arabic table; its fallback "A" is sought here before the English table.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/arabic/letters.inc"
};

constinit const WritingSystem arabic{.name = "arabic", .letters = kLetters, .unknownKey = "A"};

} // namespace letters
