/*
 * Builds the table of Swedish additions; changing the key of "sv_s_ö" in the list means changing
 * unknownKey too.
 */
#include "letters/LetterList.h"

namespace letters {

static constexpr Letter kLetters[] = {
#include "letters/swedish/letters.inc"
};

constinit const WritingSystem swedish{
	.name = "swedish", .letters = kLetters, .asksEnglishFirst = true, .unknownKey = "sv_s_ö"};

} // namespace letters
