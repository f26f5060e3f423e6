#pragma once

#include <string>

namespace engine {

enum class AssetEventCode {
	NoLocalManifest,
	ManifestNotDownloaded, // or the version file
	ManifestNotUnderstood,
	NewVersionFound,
	AlreadyUpToDate, // ends the update
	Progress,
	AssetUpdated,
	AssetFailed,      // an `UpdateFailed` follows when the others are through
	UpdateFinished,   // ends the update
	UpdateFailed,     // ends the update, but for another try
	AssetNotUnpacked, // as `AssetFailed`
};

/// What an update of assets has to tell.
struct AssetEvent {
	static constexpr const char* kVersionFileId = ".version";
	static constexpr const char* kManifestId = ".manifest";

	AssetEventCode code;
	std::string assetId;  // the asset's path, or one of the two above
	float percent = 0.0f; // of the version file or the manifest, or of all assets together
};

} // namespace engine
