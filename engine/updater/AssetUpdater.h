#pragma once

#include "engine/input/EventDispatcher.h"
#include "engine/updater/AssetStorage.h"
#include "engine/updater/Downloads.h"

#include <atomic>
#include <functional>
#include <future>
#include <optional>

namespace engine {

struct AssetLimits {
	std::uint64_t storageBytes = std::uint64_t{1} << 30; // that the storage folder may take
	int patience = 20;                                   // seconds after which a silent server counts as gone
};

/// Brings the assets of a storage folder up to date with a server. A manifest that ships with the game names
/// the server; a version file there tells whether something newer exists, a manifest there what it consists
/// of. Only what changed is fetched, several files at a time, and takes its place when all of it has arrived
/// whole. "Asset manifests" in the design notes describes the files.
///
/// Everything happens within `step`, which never waits, and is reported from there as events.
class AssetUpdater : public RefCounted {
public:
	enum class EventCode {
		NoLocalManifest,
		ManifestNotDownloaded, // or the version file
		ManifestNotUnderstood,
		NewVersionFound,
		AlreadyUpToDate, // ends the update
		Progress,
		AssetUpdated,
		AssetFailed,      // an `UpdateFailed` follows when the others are through
		UpdateFinished,   // ends the update
		UpdateFailed,     // ends the update, but for `downloadFailedAssets`
		AssetNotUnpacked, // as `AssetFailed`
	};
	struct Event {
		EventCode code;
		std::string assetId;  // the asset's path, or one of the two below
		float percent = 0.0f; // of the version file or the manifest, or of all assets together
	};
	static constexpr const char* kVersionFileId = ".version";
	static constexpr const char* kManifestId = ".manifest";

	/// The manifest is found through the search folders; the storage folder lies in
	/// the writable folder, and its path ends with "/".
	AssetUpdater(std::string manifestName, const std::string& storageFolder, const AssetLimits& limits);
	~AssetUpdater() override;
	static Ref<AssetUpdater> create(const std::string& manifestName, const std::string& storageFolder,
	                                const AssetLimits& limits = {}) {
		return makeRef<AssetUpdater>(manifestName, storageFolder, limits);
	}

	/// Whether the manifest that ships with the game was found and names a server.
	bool hasLocalManifest() const { return !shipped_.url.empty(); }
	/// A listener for this updater's events, not yet registered. It may do
	/// anything, giving up the updater included.
	Ref<NamedListener> listener(std::function<void(const Event&)> received) const;

	/// Looks for a newer version and fetches it. Does nothing while an update runs.
	void start();
	/// After `UpdateFailed`: tries once more to fetch what is missing, after a moment's pause.
	void downloadFailedAssets();
	void step(float seconds);

private:
	enum class Stage { Idle, Version, Manifest, Assets };
	enum class Progress { Missing, Loading, Loaded, Preparing, Ready, Failed };
	struct Wanted {
		Asset asset;
		Progress progress = Progress::Missing;
	};

	void report(EventCode code, const std::string& assetId = {}, float percent = 0.0f);
	void sendEvents();
	void end(EventCode code);

	int localVersion() const;
	void beginDocument(Stage stage);
	void stepDocument();
	void hearVersion(const AssetManifest& version);
	void hearManifest(AssetManifest manifest, std::string text);
	bool isNeeded(const Asset& asset) const;

	void beginAssets();
	void stepAssets();
	void beginDownloads();
	void hearDownloads();
	void stepPreparation();
	void fail(Wanted& wanted, EventCode code, const std::string& problem);
	void reportShare();
	void finishAssets();

	std::string manifestName_;
	std::string storageFolder_;
	std::string eventName_;
	AssetManifest shipped_;
	AssetStorage storage_;
	Downloads downloads_;

	Stage stage_ = Stage::Idle;
	float pause_ = 0.0f; // seconds until the next try
	std::vector<Event> events_;
	float reportedPercent_ = -1.0f;
	int newVersion_ = 0;
	AssetManifest manifest_;
	std::string manifestText_;
	std::vector<Wanted> wanted_;
	PreparedAssets prepared_;

	// One asset at a time is checked and unpacked, on a thread of its own.
	std::atomic<bool> stopPreparing_ = false;
	Wanted* inPreparation_ = nullptr;
	std::future<PreparedAsset> preparation_;
};

} // namespace engine
