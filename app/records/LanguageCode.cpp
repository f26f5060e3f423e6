/*
 * Turns a language into its code by using the enum's value as an index into a table.
 */
#include "app/records/LanguageCode.h"

#include <iterator>

std::string enum_to_string(LanguageCode language) {
	// In the enum's order: LanguageJapanese is 12 and finds "ja".
	static constexpr const char* kCodes[] = {
		"en", "ta", "hi", "te", "ml", "bn", "gu", "si", "kn", "de",       "fr",      "ar", "ja",
		"es", "pt", "it", "bo", "my", "ru", "th", "ko", "vi", "baybayin", "drawing", "am", "sk",
		"el", "he", "ca", "da", "fi", "hu", "id", "ms", "no", "pl",       "ro",      "sv", "pa"};
	const int index = static_cast<int>(language);
	return index >= 0 && index < static_cast<int>(std::size(kCodes)) ? kCodes[index] : "en";
}
