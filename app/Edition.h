#pragma once

#include "app/records/LanguageModal.h"

#include <string>

/// The one language that this build offers. The letter shapes of all others are part of it too.
extern const char* const editionLanguageCode;

/// Where the store shows a language's edition; the bare address when the language has none.
std::string storePageOf(const LanguageModal& language);

/// Where the store shows everything by the maker.
extern const char* const makerPageUrl;
