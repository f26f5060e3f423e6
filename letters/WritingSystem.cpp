/*
 * Picks the record for a language code and, within a record, the letter for a key. The list of
 * records and the tests of codes both expand systems.inc, so they cover the same systems in the
 * same order.
 */
#include "letters/WritingSystem.h"

#include <algorithm>

namespace letters {

namespace {

constexpr const WritingSystem* kAll[] = {
#define WRITING_SYSTEM(record, ...) &record,
#include "letters/systems.inc"
#undef WRITING_SYSTEM
};

// The search runs in table order, so the first of several equal keys wins.
const Letter* findOwn(const WritingSystem& system, std::string_view key) {
	const auto letter = std::ranges::find(system.letters, key, &Letter::key);
	return letter == system.letters.end() ? nullptr : &*letter;
}

bool isOneOf(std::string_view code, std::initializer_list<std::string_view> codes) {
	return std::ranges::find(codes, code) != codes.end();
}

bool isBetween(char character, char first, char last) {
	return character >= first && character <= last;
}

} // namespace

const Letter* WritingSystem::find(std::string_view key) const {
	// A plain key is settled here: if the English table lacks it, the result is null and no
	// fallback is tried.
	if (asksEnglishFirst && isEnglishLetter(key))
		return findOwn(english, key);
	if (const Letter* letter = findOwn(*this, key))
		return letter;
	if (const Letter* letter = findOwn(*this, unknownKey))
		return letter;
	return findOwn(english, unknownKey);
}

bool isEnglishLetter(std::string_view key) {
	// "10" is the only longer key that counts; "0" doesn't, since the range below starts at '1'.
	if (key.size() != 1)
		return key == "10";
	return isBetween(key[0], 'A', 'Z') || isBetween(key[0], 'a', 'z') || isBetween(key[0], '1', '9');
}

std::span<const WritingSystem* const> allWritingSystems() {
	return kAll;
}

const WritingSystem& writingSystemOf(std::string_view languageCode) {
#define WRITING_SYSTEM(record, letterClass, ...)                                                             \
	if (isOneOf(languageCode, {__VA_ARGS__}))                                                                \
		return record;
#include "letters/systems.inc"
#undef WRITING_SYSTEM
	return tamil;
}

} // namespace letters
