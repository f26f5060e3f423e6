#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// One file that a server offers. An archive is unpacked into the folder that its path names.
struct Asset {
	std::string path; // below the storage folder
	std::string sha256;
	std::uint64_t size = 0; // bytes
	bool isArchive = false;
};

/// What a version of the downloadable assets consists of. "Asset
/// manifests" in the design notes describes the file.
struct AssetManifest {
	int version = 0;
	std::string url; // the server's folder, ending with "/"; empty when the manifest names none
	std::vector<Asset> assets;

	/// Nothing when the text is no manifest, when any asset in it is described wrongly or dangerously, or
	/// when one would lie below another.
	static std::optional<AssetManifest> parse(const std::string& text);
	static constexpr std::uint64_t kMostBytes = 4 << 20; // of a manifest's file
	/// Likewise, from a file of the search folders.
	static std::optional<AssetManifest> read(const std::string& fileName);
	/// Null when there is none at this path.
	const Asset* assetAt(std::string_view path) const;
};

/// Whether a path from outside may name a file below the storage folder: it leads nowhere else, and means
/// none of the updater's own files.
bool isSafeAssetPath(std::string_view path);
/// Whether a path names something below one of these files, which would have to be a folder for that.
bool leadsThroughFile(const std::string& path, const std::set<std::string>& files);

} // namespace engine
