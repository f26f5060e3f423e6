#pragma once

#include <cstdint>
#include <optional>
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
	std::string url; // the server's folder, ending with "/"; empty when it is absent or no address of the web
	std::vector<Asset> assets;

	/// Nothing when the text is no manifest, or when any asset in it is described wrongly or dangerously.
	static std::optional<AssetManifest> parse(const std::string& text);
	/// Null when there is none at this path.
	const Asset* assetAt(std::string_view path) const;
};

/// Whether a path from outside may name a file below the storage folder: it leads nowhere else, and means
/// none of the updater's own files.
bool isSafeAssetPath(std::string_view path);

} // namespace engine
