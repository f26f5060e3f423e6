/*
 * Builds the table of Finnish additions; plain keys bypass it, and other unlisted ones get
 * "fi_s_ö".
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/finnish/letters.inc"
};

constinit const WritingSystem finnish{
	.name = "finnish", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "fi_s_ö"};

} // namespace letters
