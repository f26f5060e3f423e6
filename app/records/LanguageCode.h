#pragma once

#include <string>

/// The languages that there are letter shapes for.
enum LanguageCode : int {
	LanguageEnglish,
	LanguageTamil,
	LanguageHindi,
	LanguageTelugu,
	LanguageMalayalam,
	LanguageBangla,
	LanguageGujarati,
	LanguageSinhala,
	LanguageKannada,
	LanguageGerman,
	LanguageFrench,
	LanguageArabic,
	LanguageJapanese,
	LanguageSpanish,
	LanguagePortuguese,
	LanguageItalian,
	LanguageTibetan,
	LanguageBurmese,
	LanguageRussian,
	LanguageThai,
	LanguageKorean,
	LanguageVietnamese,
	LanguageBaybayin,
	LanguageDrawing,
	LanguageAmharic,
	LanguageSlovak,
	LanguageGreek,
	LanguageHebrew,
	LanguageCatalan,
	LanguageDanish,
	LanguageFinnish,
	LanguageHungarian,
	LanguageIndonesian,
	LanguageMalay,
	LanguageNorwegian,
	LanguagePolish,
	LanguageRomanian,
	LanguageSwedish,
	LanguagePunjabi,
};

/// The language's code; "en" for a value that is none.
std::string enum_to_string(LanguageCode language);
