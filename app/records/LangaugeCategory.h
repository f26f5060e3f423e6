#pragma once

#include "engine/core/RefCounted.h"

#include <string>

/// One category of a language's letters.
class LangaugeCategory : public engine::RefCounted {
public:
	/// Names the category's letters in the language pack.
	std::string key;
	std::string name;
};
