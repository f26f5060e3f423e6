/*
 * Turns the command line into an Options value, starting from the defaults and overwriting what is
 * named. readOptions walks the arguments in pairs of option and value, with help as the one that
 * stands alone, and apply hands each value to the reader that fits. The first pair that doesn't
 * fit ends the reading, and its text becomes the error.
 */
#include "host/Options.h"

#include <cstdio>
#include <map>

namespace host {

using engine::PlatformKind;
using engine::Size;

namespace {

constexpr int kSmallestSide = 160; // pixels
constexpr int kLargestSide = 8192; // pixels

std::optional<Size> readSize(const std::string& text) {
	int width = 0;
	int height = 0;
	char rest = 0;
	// The trailing %c catches anything after the height: "1600x900" gives 2 and passes,
	// "1600x900px" gives 3 and fails. Five digits at most keep the numbers within an int; in
	// "123456x900" the 6 stands where the x must be, so it fails too.
	if (std::sscanf(text.c_str(), "%5dx%5d%c", &width, &height, &rest) != 2)
		return std::nullopt;
	// Both limits are allowed themselves: 160x8192 passes, 159x900 doesn't.
	for (const int side : {width, height}) {
		if (side < kSmallestSide || side > kLargestSide)
			return std::nullopt;
	}
	return Size(static_cast<float>(width), static_cast<float>(height));
}

std::optional<PlatformKind> readPlatform(const std::string& text) {
	static const std::map<std::string, PlatformKind> kinds = {{"desktop", PlatformKind::Desktop},
	                                                          {"android", PlatformKind::Android},
	                                                          {"iphone", PlatformKind::IPhone},
	                                                          {"ipad", PlatformKind::IPad}};
	// Only the exact lower-case names match.
	const auto kind = kinds.find(text);
	return kind == kinds.end() ? std::nullopt : std::optional(kind->second);
}

/// Whether the option is known and the value fits it.
bool apply(const std::string& option, const std::string& value, Options& options) {
	if (option == "--frame") {
		const std::optional<Size> size = readSize(value);
		options.frame = size.value_or(options.frame);
		return size.has_value();
	}
	if (option == "--platform") {
		const std::optional<PlatformKind> kind = readPlatform(value);
		options.platform = kind.value_or(options.platform);
		return kind.has_value();
	}
	if (option == "--data") {
		options.dataFolder = value;
		return !value.empty();
	}
	return false;
}

} // namespace

const char* const kHelp = R"(A game for young children, who trace letters with a finger.

Usage: letter-tracing [options]

  --frame WIDTHxHEIGHT  lay the game out for a screen of so many pixels, 1600x900 without this
  --platform KIND       play as on this device: desktop, android, iphone or ipad
  --data FOLDER         keep settings and downloads in this folder
  --help                show this text
)";

std::optional<Options> readOptions(const std::vector<std::string>& arguments, std::string& error) {
	Options options;
	for (std::size_t i = 0; i < arguments.size(); ++i) {
		const std::string& option = arguments[i];
		if (option == "--help" || option == "-h") {
			// Reading goes on after this, so a later mistake still makes the whole result empty.
			options.help = true;
			continue;
		}
		// A missing value becomes an empty one, which apply refuses for every option. Whatever
		// follows an option is its value, even if it looks like an option: "--data --help" names a
		// folder.
		const std::string value = i + 1 < arguments.size() ? arguments[i + 1] : "";
		if (!apply(option, value, options)) {
			error = option + (value.empty() ? "" : " " + value);
			return std::nullopt;
		}
		// Steps over the value, which has been used up.
		++i;
	}
	return options;
}

} // namespace host
