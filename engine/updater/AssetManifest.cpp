/*
 * Turns a manifest's text into a list of assets, all or nothing: one bad entry refuses the whole
 * manifest. Paths and numbers are checked as they are read, and the plain files are then compared
 * with one another. The two path checks also serve the record and the storage of downloaded
 * assets, and assetAt searches the finished list.
 */
#include "engine/updater/AssetManifest.h"

#include "engine/files/Files.h"
#include "engine/files/PropertyList.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr std::size_t kMostAssets = 10'000;
constexpr std::size_t kLongestPath = 240; // bytes, so that the storage folder's own path fits before it
constexpr double kLargestVersion = 1e9;
constexpr double kLargestSize = 1e12; // bytes

bool isWholeNumber(const PropertyValue& value, double most) {
	// What isn't a number becomes -1 and fails the first test; 1.5 fails the last.
	const double number = value.asNumber(-1.0);
	return number >= 0.0 && number <= most && number == std::floor(number);
}

bool isHash(const std::string& text) {
	return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == std::string::npos;
}

bool isControlCharacter(char c) {
	return static_cast<unsigned char>(c) < 0x20 || c == 0x7f;
}

std::optional<Asset> readAsset(const std::string& path, const PropertyValue& entry) {
	if (!isSafeAssetPath(path) || !isHash(entry["sha256"].asString()) ||
	    !isWholeNumber(entry["size"], kLargestSize))
		return std::nullopt;
	return Asset{path, entry["sha256"].asString(), static_cast<std::uint64_t>(entry["size"].asNumber()),
	             entry["archive"].asBool()};
}

} // namespace

bool isSafeAssetPath(std::string_view path) {
	if (path.size() > kLongestPath || path.ends_with(".manifest") ||
	    path.find_first_of("\\:") != std::string_view::npos ||
	    std::any_of(path.begin(), path.end(), isControlCharacter))
		return false;
	// Checks the path part by part: a/../b loses its a/ and then fails on the dot. Empty parts
	// fail too, so /a, a//b and a/ are refused, as are names such as .assets.
	while (true) {
		const std::size_t slash = path.find('/');
		if (path.empty() || path.front() == '/' || path.front() == '.')
			return false;
		if (slash == std::string_view::npos)
			return true;
		path.remove_prefix(slash + 1);
	}
}

bool leadsThroughFile(const std::string& path, const std::set<std::string>& files) {
	// For a/b/c this looks up a and a/b, but not the path itself.
	for (std::size_t slash = path.find('/'); slash != std::string::npos; slash = path.find('/', slash + 1))
		if (files.contains(path.substr(0, slash)))
			return true;
	return false;
}

std::optional<AssetManifest> AssetManifest::parse(const std::string& text) {
	// Text that can't be parsed goes on as an empty value, which has no version and is refused for
	// that.
	const PropertyValue root = parsePropertyList(text).value_or(PropertyValue());
	const PropertyValue::Dictionary& assets = root["assets"].asDictionary();
	if (!isWholeNumber(root["version"], kLargestVersion) || assets.size() > kMostAssets)
		return std::nullopt;

	AssetManifest manifest;
	manifest.version = static_cast<int>(root["version"].asNumber());
	manifest.url = root["url"].asString();
	if (!manifest.url.empty() && !manifest.url.ends_with('/'))
		manifest.url += '/';
	std::set<std::string> files;
	for (const auto& [path, entry] : assets) {
		std::optional<Asset> asset = readAsset(path, entry);
		if (!asset)
			return std::nullopt;
		// What an archive will unpack isn't known yet, so it takes no part in the comparison
		// below.
		if (!asset->isArchive)
			files.insert(path);
		manifest.assets.push_back(std::move(*asset));
	}
	const bool isSound = std::none_of(files.begin(), files.end(), [&files](const std::string& file) {
		return leadsThroughFile(file, files);
	});
	return isSound ? std::optional(std::move(manifest)) : std::nullopt;
}

std::optional<AssetManifest> AssetManifest::read(const std::string& fileName) {
	return parse(Files::get().read(fileName, kMostBytes).value_or(""));
}

const Asset* AssetManifest::assetAt(std::string_view path) const {
	// This is a binary search, so assets must stay sorted by path; parse keeps the dictionary's
	// order.
	const auto asset =
		std::lower_bound(assets.begin(), assets.end(), path,
	                     [](const Asset& a, std::string_view wanted) { return a.path < wanted; });
	return asset != assets.end() && asset->path == path ? &*asset : nullptr;
}

} // namespace engine
