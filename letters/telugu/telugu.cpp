/*
 * Turns the entries of letters.inc into the constant table behind one writing system.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/telugu/letters.inc"
};

constinit const WritingSystem telugu{.name = "telugu", .letters = kLetters, .unknownKey = "9"};

} // namespace letters
