/*
 * Keeps the settings in two maps: values_ answers the getters, and due_ holds what was set since
 * the last flush. The first get or set loads the file. A flush locks the folder, reads the file
 * again, lays due_ over it and has Files replace it; what other programs wrote stays in the file
 * this way, but values_ sees it only after a reload.
 */
#include "engine/files/Settings.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/FolderLock.h"

#include <rapidjson/document.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include <cstdio>
#include <optional>
#include <utility>

namespace engine {

namespace {

using Value = std::variant<bool, int, std::string>;
using Values = std::map<std::string, Value>;

std::string filePath() {
	return Files::get().writableFolder() + "settings.json";
}

// It is all or nothing: one member of another kind, such as null, 1.5 or 3000000000, which doesn't
// fit an int, makes the whole file count as damaged. The iterative parser keeps deep nesting from
// using up the call stack.
std::optional<Values> parse(const std::string& json) {
	rapidjson::Document document;
	document.Parse<rapidjson::kParseIterativeFlag>(json.data(), json.size());
	if (document.HasParseError() || !document.IsObject())
		return std::nullopt;
	Values values;
	for (const auto& member : std::as_const(document).GetObject()) {
		Value& value = values[{member.name.GetString(), member.name.GetStringLength()}];
		if (member.value.IsBool())
			value = member.value.GetBool();
		else if (member.value.IsInt())
			value = member.value.GetInt();
		else if (member.value.IsString())
			value = std::string(member.value.GetString(), member.value.GetStringLength());
		else
			return std::nullopt;
	}
	return values;
}

std::string toJson(const Values& values) {
	rapidjson::StringBuffer buffer;
	rapidjson::PrettyWriter<rapidjson::StringBuffer> writer(buffer);
	const auto writeText = [&writer](const std::string& text) {
		writer.String(text.data(), static_cast<rapidjson::SizeType>(text.size()));
	};
	writer.StartObject();
	for (const auto& [key, value] : values) {
		writeText(key);
		if (const bool* truth = std::get_if<bool>(&value))
			writer.Bool(*truth);
		else if (const int* number = std::get_if<int>(&value))
			writer.Int(*number);
		else
			writeText(std::get<std::string>(value));
	}
	writer.EndObject();
	return std::string(buffer.GetString(), buffer.GetSize()) + "\n";
}

/// Where the disk refuses, each tap would find the same damage again.
void keepAside(const std::string& path) {
	static std::string told;
	const std::string aside = path + ".damaged";
	const bool kept = std::rename(path.c_str(), aside.c_str()) == 0;
	if (!kept && std::exchange(told, path) == path)
		return;
	log("The settings \"%s\" are damaged: the game does without them%s%s", path.c_str(),
	    kept ? " and keeps them as " : "", kept ? aside.c_str() : "");
}

/// Nothing when there is no file yet, or a damaged one, which is kept aside.
std::optional<Values> readFile() {
	// Without a writable folder the path is a bare "settings.json", which exists would look for in
	// the search folders; the first check stops that.
	const std::string path = filePath();
	if (!Files::get().isInsideWritableFolder(path) || !Files::get().exists(path))
		return std::nullopt;
	const std::optional<std::string> json = Files::get().read(path);
	std::optional<Values> values = json ? parse(*json) : std::nullopt;
	if (!values)
		keepAside(path);
	return values;
}

template <typename T>
T find(const Values& values, const std::string& key) {
	const auto entry = values.find(key);
	const T* value = entry == values.end() ? nullptr : std::get_if<T>(&entry->second);
	return value ? *value : T();
}

} // namespace

Settings& Settings::get() {
	static Settings settings;
	return settings;
}

bool Settings::getBool(const std::string& key) const {
	load();
	return find<bool>(values_, key);
}

int Settings::getInt(const std::string& key) const {
	load();
	return find<int>(values_, key);
}

std::string Settings::getString(const std::string& key) const {
	load();
	return find<std::string>(values_, key);
}

bool Settings::flush() {
	if (due_.empty())
		return true;
	// Held from reading to writing, or two programs could both start from the old file and the
	// later one would undo the other's keys.
	const FolderLock lock(Files::get().writableFolder());
	const std::optional<Values> written = readFile();
	// If the file holds a=1 and b=5, and only a=3 is due, a=3 and b=5 are written, even if values_
	// has an older b. Without a readable file, all of values_ is written.
	Values values = written.value_or(values_);
	for (const auto& [key, value] : due_)
		values.insert_or_assign(key, value);
	if (values != written && !Files::get().write(filePath(), toJson(values)))
		return false;
	due_.clear();
	return true;
}

void Settings::reload() {
	values_.clear();
	due_.clear();
	loaded_ = false;
}

void Settings::load() const {
	// Set before reading, so that a missing or damaged file isn't tried again with each get.
	if (std::exchange(loaded_, true))
		return;
	Files::get().removeAbandonedDrafts(filePath());
	values_ = readFile().value_or(Values());
}

void Settings::set(const std::string& key, Value value) {
	// Loading later would replace values_ and lose what is set here.
	load();
	values_.insert_or_assign(key, value);
	due_.insert_or_assign(key, std::move(value));
}

} // namespace engine
