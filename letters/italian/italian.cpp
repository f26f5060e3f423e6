/*
 * Defines an empty record; without a list to expand, it needs no letter macros.
 */
#include "letters/WritingSystem.h"

namespace letters {

constinit const WritingSystem italian{.name = "italian", .letters = {}};

} // namespace letters
