/*
 * Builds the German table, searched first even for plain keys because asksEnglishFirst stays
 * false.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/german/letters.inc"
};

constinit const WritingSystem german{.name = "german", .letters = kLetters, .unknownKey = "A"};

} // namespace letters
