#pragma once

#include "engine/core/RefCounted.h"

#include <string>

/// One language of the catalogue.
class LanguageModal : public engine::RefCounted {
public:
	/// Also the name of the language's asset folders.
	std::string enName;
	/// In its own script.
	std::string nativeName;
	std::string code;
	/// What the store calls this language's edition.
	std::string playstorePackage;
	bool isLeftToRight = false;
};
