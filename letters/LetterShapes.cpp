/*
 * Turns a language code and a letter key into strokes: the code selects a record, and the record's
 * address selects the class whose shared instance does the work.
 */
#include "letters/LetterShapes.h"

#include "letters/LetterClasses.h" // made by app/CMakeLists.txt

namespace letters {

LettersManagerSingleton::Lines linesInLanguage(const std::string& languageCode, const std::string& letterKey,
                                               engine::Sprite* letterSprite) {
	const WritingSystem* const system = &writingSystemOf(languageCode);
#define WRITING_SYSTEM(record, letterClass, ...)                                                             \
	if (system == &record)                                                                                   \
		return letterClass::getInstance()->getTracingLinesArrayForLetter(letterKey, letterSprite);
#include "letters/systems.inc"
#undef WRITING_SYSTEM
	// writingSystemOf() returns only records that systems.inc names, so one of the tests above
	// always matches first.
	return {};
}

} // namespace letters
