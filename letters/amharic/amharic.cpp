/*
 * Builds the constant Amharic table from its list; unlisted keys are answered by "am_፲".
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/amharic/letters.inc"
};

constinit const WritingSystem amharic{.name = "amharic", .letters = kLetters, .unknownKey = "am_፲"};

} // namespace letters
