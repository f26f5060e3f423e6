#pragma once

#include "assets/languages/LanguageSource.h"
#include "letters/WritingSystem.h"

#include <string>

namespace languages {

/// A letter's own strokes. The game has others to show for a key that it doesn't know; for a tool such a key
/// is an error.
inline const letters::Letter& strokesOf(const letters::WritingSystem& system, const LanguageSource& source,
                                        const Letter& letter) {
	const letters::Letter* strokes = system.find(letter.key);
	if (!strokes || strokes->key != letter.key)
		throw source.wrong(letter.line, "letters/" + std::string(system.name) +
		                                    " has no strokes for the key " + letter.key);
	return *strokes;
}

} // namespace languages
