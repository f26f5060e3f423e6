/*
 * Makes the entries of letters.inc a constant table and wraps a writing system around it.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/tibetan/letters.inc"
};

constinit const WritingSystem tibetan{.name = "tibetan", .letters = kLetters, .unknownKey = "bo_༩"};

} // namespace letters
