#include "engine/updater/AssetManifest.h"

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
	const double number = value.asNumber(-1.0);
	return number >= 0.0 && number <= most && number == std::floor(number);
}

bool isHash(const std::string& text) {
	return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == std::string::npos;
}

bool isControlCharacter(char c) {
	return static_cast<unsigned char>(c) < 0x20 || c == 0x7f;
}

std::string serverFolder(std::string url) {
	const bool isWeb = url.starts_with("https://") || url.starts_with("http://");
	if (!isWeb || url.find_first_of("?#") != std::string::npos ||
	    std::any_of(url.begin(), url.end(), isControlCharacter))
		return {};
	return url.ends_with('/') ? url : url + '/';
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
	while (true) {
		const std::size_t slash = path.find('/');
		if (path.empty() || path.front() == '/' || path.front() == '.')
			return false;
		if (slash == std::string_view::npos)
			return true;
		path.remove_prefix(slash + 1);
	}
}

std::optional<AssetManifest> AssetManifest::parse(const std::string& text) {
	const PropertyValue root = parsePropertyList(text).value_or(PropertyValue());
	const PropertyValue::Dictionary& assets = root["assets"].asDictionary();
	if (!isWholeNumber(root["version"], kLargestVersion) || assets.size() > kMostAssets)
		return std::nullopt;

	AssetManifest manifest;
	manifest.version = static_cast<int>(root["version"].asNumber());
	manifest.url = serverFolder(root["url"].asString());
	for (const auto& [path, entry] : assets) {
		std::optional<Asset> asset = readAsset(path, entry);
		if (!asset)
			return std::nullopt;
		manifest.assets.push_back(std::move(*asset));
	}
	return manifest;
}

const Asset* AssetManifest::assetAt(std::string_view path) const {
	const auto asset =
		std::lower_bound(assets.begin(), assets.end(), path,
	                     [](const Asset& a, std::string_view wanted) { return a.path < wanted; });
	return asset != assets.end() && asset->path == path ? &*asset : nullptr;
}

} // namespace engine
