#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace engine {

/// A value of a property list: a text, a number, a truth, a list or a dictionary. Asking
/// for another kind than it holds, or for a key that isn't there, gives an empty value, 0,
/// false or "", so a damaged file never needs a second check.
class PropertyValue {
public:
	using List = std::vector<PropertyValue>;
	using Dictionary = std::map<std::string, PropertyValue>;

	PropertyValue() = default;
	PropertyValue(bool value) : value_(value) {}
	PropertyValue(double value) : value_(value) {}
	PropertyValue(std::string value) : value_(std::move(value)) {}
	PropertyValue(const char* value) : value_(std::string(value)) {}
	PropertyValue(List value) : value_(std::move(value)) {}
	PropertyValue(Dictionary value) : value_(std::move(value)) {}

	bool isEmpty() const { return std::holds_alternative<std::monostate>(value_); }
	bool isDictionary() const { return std::holds_alternative<Dictionary>(value_); }
	bool asBool(bool fallback = false) const;
	double asNumber(double fallback = 0.0) const;
	const std::string& asString() const;
	const List& asList() const;
	const Dictionary& asDictionary() const;
	const PropertyValue& operator[](const std::string& key) const;

private:
	std::variant<std::monostate, bool, double, std::string, List, Dictionary> value_;
};

/// Reads a property list's XML. Nothing when the text is none; nesting deeper than 64 counts as damaged.
std::optional<PropertyValue> parsePropertyList(const std::string& xml);

/// Reads a property-list file through the search folders; an empty value when it is missing, damaged or
/// larger than 1 MiB. `why` then tells the reason in a few words.
PropertyValue readPropertyList(const std::string& fileName, std::string* why = nullptr);

} // namespace engine
