/*
 * Builds the table of Hungarian additions; a key of several bytes, such as "Cs", isn't plain and
 * is searched here.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/hungarian/letters.inc"
};

constinit const WritingSystem hungarian{
	.name = "hungarian", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "hu_s_zs"};

} // namespace letters
