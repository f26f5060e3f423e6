#include "letters/WritingSystem.h"

#include <algorithm>

namespace letters {

namespace {

constexpr const WritingSystem* kAll[] = {
#define WRITING_SYSTEM(name) &name,
#include "letters/systems.inc"
#undef WRITING_SYSTEM
};

const Letter* findOwn(const WritingSystem& system, std::string_view key) {
	const auto letter = std::ranges::find(system.letters, key, &Letter::key);
	return letter == system.letters.end() ? nullptr : &*letter;
}

bool isBetween(char character, char first, char last) {
	return character >= first && character <= last;
}

} // namespace

const Letter* WritingSystem::find(std::string_view key) const {
	if (asksEnglishFirst && isEnglishLetter(key))
		return findOwn(english, key);
	if (const Letter* letter = findOwn(*this, key))
		return letter;
	if (const Letter* letter = findOwn(*this, unknownKey))
		return letter;
	return findOwn(english, unknownKey);
}

bool isEnglishLetter(std::string_view key) {
	if (key.size() != 1)
		return key == "10";
	return isBetween(key[0], 'A', 'Z') || isBetween(key[0], 'a', 'z') || isBetween(key[0], '1', '9');
}

std::span<const WritingSystem* const> allWritingSystems() {
	return kAll;
}

const Letter* letterNamed(std::string_view key) {
	for (const WritingSystem* system : kAll)
		if (const Letter* letter = findOwn(*system, key))
			return letter;
	return nullptr;
}

} // namespace letters
