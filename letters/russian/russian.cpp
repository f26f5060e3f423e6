/*
 * Builds the Russian table; with no unknownKey set, an unlisted key yields empty points.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/russian/letters.inc"
};

constinit const WritingSystem russian{.name = "russian", .letters = kLetters};

} // namespace letters
