#include "engine/files/Settings.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <rapidjson/document.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include <cstdio>
#include <optional>
#include <utility>

namespace engine {

namespace {

using Value = std::variant<bool, int, std::string>;

std::string filePath() {
	return Files::get().writableFolder() + "settings.json";
}

std::optional<std::map<std::string, Value>> parse(const std::string& json) {
	rapidjson::Document document;
	document.Parse<rapidjson::kParseIterativeFlag>(json.data(), json.size());
	if (document.HasParseError() || !document.IsObject())
		return std::nullopt;
	std::map<std::string, Value> values;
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

std::string toJson(const std::map<std::string, Value>& values) {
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

void keepAside(const std::string& path) {
	const std::string aside = path + ".damaged";
	const bool kept = std::rename(path.c_str(), aside.c_str()) == 0;
	log("The settings \"%s\" are damaged: the game starts from its defaults%s%s", path.c_str(),
	    kept ? " and keeps them as " : "", kept ? aside.c_str() : "");
}

template <typename T>
T find(const std::map<std::string, Value>& values, const std::string& key) {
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
	if (changed_ && Files::get().write(filePath(), toJson(values_)))
		changed_ = false;
	return !changed_;
}

void Settings::reload() {
	values_.clear();
	loaded_ = false;
	changed_ = false;
}

void Settings::load() const {
	if (loaded_)
		return;
	loaded_ = true;
	const std::string path = filePath();
	if (!Files::get().exists(path))
		return;
	const std::optional<std::string> json = Files::get().read(path);
	auto values = json ? parse(*json) : std::nullopt;
	if (values)
		values_ = std::move(*values);
	else
		keepAside(path);
}

void Settings::set(const std::string& key, Value value) {
	load();
	const auto [entry, isNew] = values_.try_emplace(key, value);
	if (!isNew && entry->second == value)
		return;
	entry->second = std::move(value);
	changed_ = true;
}

} // namespace engine
