#pragma once

#include "tracing/LettersManagerSingleton.h"

#include <string>

namespace letters {

/// A letter's strokes, ready for a finger, from the class that `systems.inc` names beside the language's
/// code.
LettersManagerSingleton::Lines linesInLanguage(const std::string& languageCode, const std::string& letterKey,
                                               engine::Sprite* letterSprite);

} // namespace letters
