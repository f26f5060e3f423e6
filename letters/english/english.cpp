/*
 * Builds the English table, which also serves other systems for plain keys and as last fallback.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/english/letters.inc"
};

constinit const WritingSystem english{.name = "english", .letters = kLetters, .unknownKey = "c_z"};

} // namespace letters
