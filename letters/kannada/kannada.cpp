/*
 * Builds the Kannada table; the fallback "೭" is matched by its bytes, not as the numeral "7".
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/kannada/letters.inc"
};

constinit const WritingSystem kannada{.name = "kannada", .letters = kLetters, .unknownKey = "೭"};

} // namespace letters
