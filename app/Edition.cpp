// The build's settings. They reach this file alone, so that another edition compiles nothing else anew.

#include "app/Edition.h"

const char* const editionLanguageCode = EDITION_LANGUAGE_CODE;
const char* const makerPageUrl = MAKER_PAGE_URL;

std::string storePageOf(const LanguageModal& language) {
	return STORE_DETAILS_URL + language.playstorePackage;
}
