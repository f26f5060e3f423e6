/*
 * Builds the Korean table; the arrays behind each letter's marks live as long as kLetters.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/korean/letters.inc"
};

constinit const WritingSystem korean{.name = "korean", .letters = kLetters, .unknownKey = "ᄒ"};

} // namespace letters
