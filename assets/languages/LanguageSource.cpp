#include "assets/languages/LanguageSource.h"

#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include <fstream>
#include <stdexcept>

namespace languages {
namespace {

std::vector<std::string> splitAtTabs(const std::string& line) {
	std::vector<std::string> fields;
	size_t start = 0;
	for (size_t tab; (tab = line.find('\t', start)) != std::string::npos; start = tab + 1)
		fields.push_back(line.substr(start, tab - start));
	fields.push_back(line.substr(start));
	return fields;
}

} // namespace

LanguageSource LanguageSource::read(const std::filesystem::path& file) {
	std::ifstream in(file);
	if (!in)
		throw std::runtime_error(file.string() + ": can't be read");

	LanguageSource source;
	std::string line;
	for (int number = 1; std::getline(in, line); ++number) {
		if (line.empty() || line.starts_with("# "))
			continue;
		const auto fields = splitAtTabs(line);
		const size_t count = fields.size();
		if (fields[0] == "voice" && count == 2)
			source.voice = fields[1];
		else if (fields[0] == "category" && count == 3)
			source.categories.push_back({fields[1], fields[2], {}});
		else if ((count == 4 || count == 5) && !source.categories.empty())
			source.categories.back().letters.push_back(
				{fields[0], fields[1], fields[2], fields[3], count == 5 ? fields[4] : ""});
		else
			throw std::runtime_error(file.string() + ":" + std::to_string(number) +
			                         ": not understood: " + line);
	}
	return source;
}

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
