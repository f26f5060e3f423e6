/*
 * Builds the Japanese table; katakana "ja_ka_ヲ" is the fallback for any key not listed.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/japanese/letters.inc"
};

constinit const WritingSystem japanese{.name = "japanese", .letters = kLetters, .unknownKey = "ja_ka_ヲ"};

} // namespace letters
