#pragma once

#include "engine/core/RefCounted.h"

#include <string>

/// One letter, or figure, of a category.
class LetterModal : public engine::RefCounted {
public:
	/// As it is written on buttons.
	std::string letter;
	/// The letter's key among the letter shapes.
	std::string alias;
	/// The sprite frame of its image.
	std::string sprite;
	/// The file of its spoken sound.
	std::string sound;
	/// How a parent would read it out.
	std::string pronounciation;
};
