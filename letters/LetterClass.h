#pragma once

#include "letters/WritingSystem.h"
#include "tracing/LettersManagerSingleton.h"

#include <string>

namespace letters {

/// The points of the letter that was asked for last are kept, since the tracing screen has each letter
/// several times.
inline const LetterPoints& latestPointsOf(const Letter* letter) {
	static const Letter* latest = nullptr;
	static LetterPoints points;
	if (letter != latest)
		points = letter ? pointsOf(*letter) : LetterPoints{};
	latest = letter;
	return points;
}

/// The strokes that answer a key, ready for a finger, their dots attached to the sprite.
inline LettersManagerSingleton::Lines linesOf(const WritingSystem& system, const std::string& key,
                                              engine::Sprite* letterSprite) {
	const LetterPoints& points = latestPointsOf(system.find(key));
	return LettersManagerSingleton::getInstance()->generateAllLinePathForPointArray(
		points.tracePoints, points.pathPoints, letterSprite);
}

} // namespace letters

/// What all letter-shape classes have in common: one instance for the whole run, and the way from a key to
/// strokes. The class goes on with its `letters.inc`, each of whose letters becomes a member that builds this
/// one letter's strokes.
#define LETTER_CLASS(Class, system)                                                                          \
public:                                                                                                      \
	static Class* getInstance() {                                                                            \
		static Class* const instance = new Class;                                                            \
		return instance;                                                                                     \
	}                                                                                                        \
	Class() = default;                                                                                       \
	virtual ~Class() = default;                                                                              \
	bool init() {                                                                                            \
		return true;                                                                                         \
	}                                                                                                        \
	void loadDefaults() {}                                                                                   \
	LettersManagerSingleton::Lines getTracingLinesArrayForLetter(std::string letterKey,                      \
	                                                             engine::Sprite* letterSprite) {             \
		return letters::linesOf(shapes(), letterKey, letterSprite);                                          \
	}                                                                                                        \
	static const letters::WritingSystem& shapes() {                                                          \
		return letters::system;                                                                              \
	}

#define LETTER(key, builder, ...)                                                                            \
	LettersManagerSingleton::Lines builder(engine::Sprite* letterSprite) {                                   \
		return letters::linesOf(shapes(), key, letterSprite);                                                \
	}
#define SAME_LETTER(key, builder, lender, lenderKey) LETTER(key, builder)
#define ENGLISH_LETTER(key, englishKey)
