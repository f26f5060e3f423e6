/*
 * Lays the entries of letters.inc out as a constant table for one writing system.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/vietnamese/letters.inc"
};

constinit const WritingSystem vietnamese{.name = "vietnamese", .letters = kLetters, .unknownKey = "s_ư"};

} // namespace letters
