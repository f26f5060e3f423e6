/*
 * Turns a language's source file into a LanguageSource, and that into the JSON of a language pack.
 * LanguageSource::read goes through the file line by line and lets the first field decide which of
 * the three readers takes the line; letters join the category read last, so the order of lines
 * matters. What concerns several lines, the voice and the shared sounds, is checked once all are
 * read. The first error ends the reading with an exception.
 */
#include "assets/languages/LanguageSource.h"

#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>

namespace languages {
namespace {

// Empty fields are kept, so that the readers can find them: "a", two tabs and "b" give "a", "" and
// "b". There is at least one field, even for an empty line.
std::vector<std::string> splitAtTabs(const std::string& line) {
	std::vector<std::string> fields;
	size_t start = 0;
	for (size_t tab; (tab = line.find('\t', start)) != std::string::npos; start = tab + 1)
		fields.push_back(line.substr(start, tab - start));
	fields.push_back(line.substr(start));
	return fields;
}

/// A number within limits; 0 where the text is none.
int numberIn(const std::string& text, int lowest, int highest) {
	int number = 0;
	const char* const end = text.data() + text.size();
	const auto [stop, error] = std::from_chars(text.data(), end, number);
	return error == std::errc() && stop == end && number >= lowest && number <= highest ? number : 0;
}

/// Each sound has to be spoken once, by the letter that stands first or by another.
void checkSounds(const LanguageSource& source) {
	std::map<std::string, int> speakers;
	for (const Category& category : source.categories)
		for (const Letter& letter : category.letters)
			if (!letter.spoken.empty() && !speakers.emplace(letter.sound, letter.line).second)
				throw source.wrong(letter.line, "the sound " + letter.sound + " is spoken in line " +
				                                    std::to_string(speakers[letter.sound]) + " already");
	for (const Category& category : source.categories)
		for (const Letter& letter : category.letters)
			if (!speakers.contains(letter.sound))
				throw source.wrong(letter.line, "no letter says what the sound " + letter.sound + " is");
}

} // namespace

std::runtime_error LanguageSource::wrong(int line, const std::string& what) const {
	return std::runtime_error(file.string() + ":" + std::to_string(line) + ": " + what);
}

LanguageSource LanguageSource::read(const std::filesystem::path& file) {
	std::ifstream in(file);
	if (!in)
		throw std::runtime_error(file.string() + ": can't be read");

	LanguageSource source;
	source.file = file;
	std::string text;
	// Skipped lines count too, so that the numbers in messages match the file.
	for (int line = 1; std::getline(in, text); ++line) {
		// The space after "#" is part of the test: a line that has a tab there is read as the
		// letter "#".
		if (text.empty() || text.starts_with("# "))
			continue;
		const auto fields = splitAtTabs(text);
		if (fields[0] == "voice")
			source.readVoice(fields, line);
		else if (fields[0] == "category")
			source.readCategory(fields, line);
		else
			source.readLetter(fields, line);
	}
	// Also catches a voice line whose name is empty, which readVoice lets pass.
	if (source.voice.name.empty())
		throw std::runtime_error(file.string() + ": has no line that names the voice");
	checkSounds(source);
	return source;
}

void LanguageSource::readVoice(const std::vector<std::string>& fields, int line) {
	if (fields.size() != 3 && fields.size() != 4)
		throw wrong(line, "a voice has a name, a rate, and perhaps a pitch range");
	voice.name = fields[1];
	voice.wordsAMinute = numberIn(fields[2], 80, 450);
	if (!voice.wordsAMinute)
		throw wrong(line, "the voice can't speak " + fields[2] + " words a minute, but 80 to 450");
	// Stores the range and tests it in one step. Without a fourth field the default of Voice
	// stays.
	if (fields.size() == 4 && !(voice.pitchRange = numberIn(fields[3], 1, 100)))
		throw wrong(line, "the pitch range goes from 1 to 100, not to " + fields[3]);
}

void LanguageSource::readCategory(const std::vector<std::string>& fields, int line) {
	if (fields.size() != 3 || fields[1].empty() || fields[2].empty())
		throw wrong(line, "a category has a key and a name");
	categories.push_back({fields[1], fields[2], {}});
}

void LanguageSource::readLetter(const std::vector<std::string>& fields, int line) {
	// A letter that leaves its sound to another has four fields. An empty fifth one is refused
	// like any other empty field, so a tab at the end of a line is an error.
	const bool isWhole = fields.size() == 4 || fields.size() == 5;
	if (!isWhole || std::ranges::find(fields, "") != fields.end())
		throw wrong(line, "a letter has a key, a reading, a sound, and perhaps what the voice says");
	if (categories.empty())
		throw wrong(line, "this letter stands above the first category");
	categories.back().letters.push_back(
		{fields[0], fields[1], fields[2], fields[3], fields.size() == 5 ? fields[4] : "", line});
}

// The first member maps the categories' keys to their names; then each key is a member of its own,
// with the array of its letters. Voice, spoken text and line numbers stay out of the pack.
std::string LanguageSource::toJson() const {
	rapidjson::StringBuffer text;
	rapidjson::PrettyWriter<rapidjson::StringBuffer> json(text);
	json.SetIndent('\t', 1);
	const auto member = [&](const char* name, const std::string& value) {
		json.Key(name);
		json.String(value.c_str());
	};

	json.StartObject();
	json.Key("language_categories");
	json.StartObject();
	for (const Category& category : categories)
		member(category.key.c_str(), category.name);
	json.EndObject();
	for (const Category& category : categories) {
		json.Key(category.key.c_str());
		json.StartArray();
		// The source names strokes and sounds without extensions; the pack gets file names, so the
		// key "c_g" becomes the sprite "c_g.png" and the alias "c_g".
		for (const Letter& letter : category.letters) {
			json.StartObject();
			member("letter", letter.letter);
			member("sprite", letter.key + ".png");
			member("sound", letter.sound + ".mp3");
			member("alias", letter.key);
			member("pronounciation", letter.reading);
			json.EndObject();
		}
		json.EndArray();
	}
	json.EndObject();
	return text.GetString();
}

} // namespace languages
