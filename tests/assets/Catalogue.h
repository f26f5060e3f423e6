/*
 * Reads the list of languages from the assets' JSON file into entries that parameterised tests run
 * over, one test instance for each. An entry holds just the names; its letters are read afresh
 * from the language's own text file at every call of source().
 */
#pragma once

#include "assets/languages/LanguageSource.h"

#include <rapidjson/document.h>
#include <rapidjson/istreamwrapper.h>

#include <gtest/gtest.h>

#include <fstream>
#include <ostream>
#include <string>
#include <utility>
#include <vector>

/// One language of the catalogue, for tests that run once for each.
struct CatalogueEntry {
	std::string code;
	std::string englishName;
	std::string nativeName;

	languages::LanguageSource source() const {
		return languages::LanguageSource::read(std::string(ASSETS_FOLDER "/languages/") + code + ".txt");
	}
};

// GoogleTest finds this by the argument's type and prints the code when a test fails.
inline void PrintTo(const CatalogueEntry& entry, std::ostream* out) {
	*out << entry.code;
}

inline std::vector<CatalogueEntry> readCatalogue() {
	std::ifstream in(ASSETS_FOLDER "/languages/available_languages.json");
	rapidjson::IStreamWrapper text(in);
	rapidjson::Document json;
	json.ParseStream(text);
	std::vector<CatalogueEntry> entries;
	// GetString points into memory that json frees on return, so the entries copy the text.
	for (const auto& [code, language] : std::as_const(json).GetObject())
		entries.push_back(
			{code.GetString(), language["en_name"].GetString(), language["native_name"].GetString()});
	return entries;
}

inline std::string codeOf(const testing::TestParamInfo<CatalogueEntry>& info) {
	return info.param.code;
}
