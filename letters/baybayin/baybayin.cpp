/*
 * Builds the Baybayin table; a Latin key that isn't listed ends at "ᜌ" too.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/baybayin/letters.inc"
};

constinit const WritingSystem baybayin{.name = "baybayin", .letters = kLetters, .unknownKey = "ᜌ"};

} // namespace letters
