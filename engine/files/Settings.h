#pragma once

#include <map>
#include <string>
#include <variant>

namespace engine {

/// Remembers values by key beyond the end of the program, in one file of the writable folder. A
/// key that was never set, or holds another kind of value, reads as false, 0 or empty. What is set
/// reaches the disk with the next `flush`; the file is replaced as a whole, so a program that is
/// killed leaves the values of one flush or of the next. Programs that run at once keep each other's
/// values: each writes only the keys that it has set. A damaged file is kept aside under
/// another name and told in the log, and the settings start empty.
class Settings {
public:
	static Settings& get();

	bool getBool(const std::string& key) const;
	int getInt(const std::string& key) const;
	std::string getString(const std::string& key) const;
	void setBool(const std::string& key, bool value) { set(key, value); }
	void setInt(const std::string& key, int value) { set(key, value); }
	void setString(const std::string& key, const std::string& value) { set(key, value); }

	/// Writes what was set since the last flush. False when the disk refuses,
	/// or there is no writable folder; the values stay due.
	bool flush();
	/// Reads the file again, dropping what was not flushed.
	void reload();

private:
	using Value = std::variant<bool, int, std::string>;
	using Values = std::map<std::string, Value>;
	Settings() = default;
	void load() const;
	void set(const std::string& key, Value value);

	mutable Values values_;
	mutable bool loaded_ = false;
	Values due_; // set since the last flush
};

} // namespace engine
