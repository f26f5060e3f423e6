/*
 * Turns a property list's XML into a tree of PropertyValue. readValue picks a reader by the
 * element's name, and the readers of lists and dictionaries call it again for what they hold, one
 * level deeper; a single value that can't be read makes the whole result nothing. The accessors
 * for texts, lists and dictionaries return references into the tree or to shared empty values, so
 * a reference into the tree lasts only as long as the value it came from.
 */
#include "engine/files/PropertyList.h"

#include "engine/files/Files.h"

#include <pugixml.hpp>

#include <cmath>
#include <cstring>
#include <locale>
#include <sstream>

namespace engine {

namespace {

constexpr int kDeepestNesting = 64;
/// A list takes some 15 times as much memory while it is read.
constexpr std::uint64_t kMostFileBytes = 1 << 20;

std::optional<PropertyValue> readValue(const pugi::xml_node& node, int depth);

std::optional<PropertyValue> readNumber(const pugi::xml_node& node) {
	std::istringstream text(node.text().get());
	// Numbers are read with a decimal point, whatever locale the program has set. The text must be
	// used up: " 12 " is read, "12 px" is not.
	text.imbue(std::locale::classic());
	double number = 0.0;
	if (!(text >> number) || !(text >> std::ws).eof() || !std::isfinite(number))
		return std::nullopt;
	return PropertyValue(number);
}

std::optional<PropertyValue> readList(const pugi::xml_node& node, int depth) {
	PropertyValue::List list;
	for (const pugi::xml_node& child : node.children()) {
		std::optional<PropertyValue> value = readValue(child, depth + 1);
		if (!value)
			return std::nullopt;
		list.push_back(std::move(*value));
	}
	return std::optional<PropertyValue>(std::in_place, std::move(list));
}

std::optional<PropertyValue> readDictionary(const pugi::xml_node& node, int depth) {
	PropertyValue::Dictionary dictionary;
	// Each round takes a key and the value after it, then moves to the value so that the loop's
	// step reaches the next key. A key without a value makes the dictionary damaged; of two equal
	// keys the later one wins.
	for (pugi::xml_node key = node.first_child(); key; key = key.next_sibling()) {
		const pugi::xml_node valueNode = key.next_sibling();
		if (std::strcmp(key.name(), "key") != 0 || !valueNode)
			return std::nullopt;
		std::optional<PropertyValue> value = readValue(valueNode, depth + 1);
		if (!value)
			return std::nullopt;
		dictionary.insert_or_assign(key.text().get(), std::move(*value));
		key = valueNode;
	}
	return std::optional<PropertyValue>(std::in_place, std::move(dictionary));
}

std::optional<PropertyValue> readValue(const pugi::xml_node& node, int depth) {
	const std::string_view kind = node.name();
	// The root has depth 1, so a value inside the 64th nested list has depth 65 and is refused
	// before the calls go deeper.
	if (depth > kDeepestNesting)
		return std::nullopt;
	if (kind == "dict")
		return readDictionary(node, depth);
	if (kind == "array")
		return readList(node, depth);
	if (kind == "integer" || kind == "real")
		return readNumber(node);
	if (kind == "true" || kind == "false")
		return PropertyValue(kind == "true");
	if (kind == "string" || kind == "date" || kind == "data")
		return PropertyValue(std::string(node.text().get()));
	return std::nullopt;
}

template <typename T>
const T& emptyValue() {
	static const T empty;
	return empty;
}

} // namespace

bool PropertyValue::asBool(bool fallback) const {
	const bool* value = std::get_if<bool>(&value_);
	return value ? *value : fallback;
}

double PropertyValue::asNumber(double fallback) const {
	const double* value = std::get_if<double>(&value_);
	return value ? *value : fallback;
}

const std::string& PropertyValue::asString() const {
	const auto* value = std::get_if<std::string>(&value_);
	return value ? *value : emptyValue<std::string>();
}

const PropertyValue::List& PropertyValue::asList() const {
	const auto* value = std::get_if<List>(&value_);
	return value ? *value : emptyValue<List>();
}

const PropertyValue::Dictionary& PropertyValue::asDictionary() const {
	const auto* value = std::get_if<Dictionary>(&value_);
	return value ? *value : emptyValue<Dictionary>();
}

// Steps can be chained: when "a" is missing, value["a"]["b"] asks the empty value, whose
// dictionary is empty too, and gives the empty value again.
const PropertyValue& PropertyValue::operator[](const std::string& key) const {
	const Dictionary& dictionary = asDictionary();
	const auto entry = dictionary.find(key);
	return entry == dictionary.end() ? emptyValue<PropertyValue>() : entry->second;
}

std::optional<PropertyValue> parsePropertyList(const std::string& xml) {
	pugi::xml_document document;
	if (!document.load_buffer(xml.data(), xml.size()))
		return std::nullopt;
	// Without a plist element pugixml gives a null node, whose first child is null as well.
	const pugi::xml_node root = document.child("plist").first_child();
	return root ? readValue(root, 1) : std::nullopt;
}

PropertyValue readPropertyList(const std::string& fileName, std::string* why) {
	const std::optional<std::string> xml = Files::get().read(fileName, kMostFileBytes);
	std::optional<PropertyValue> value = xml ? parsePropertyList(*xml) : std::nullopt;
	if (value)
		return std::move(*value);
	if (why)
		*why = xml ? "it is damaged" : Files::get().exists(fileName) ? "it is too large" : "it is missing";
	return {};
}

} // namespace engine
