#pragma once

#include "engine/updater/AssetEvent.h"
#include "engine/updater/AssetStorage.h"
#include "engine/updater/Downloads.h"

#include <atomic>
#include <functional>
#include <future>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace engine {

/// The course of an update, from the version file to the last file in its place. It waits for the server and
/// the disk and reads whatever a server may send, so it runs on a thread of its own.
class AssetUpdate {
public:
	/// `shipped` is the manifest that ships with the game, and empty when there is none. `report` hears of
	/// everything, on the thread that the update runs on.
	AssetUpdate(std::string manifestName, std::string storageFolder,
	            std::shared_future<AssetManifest> shipped, const AssetLimits& limits,
	            std::function<void(AssetEvent)> report);

	/// Looks for a newer version, fetches it and puts it in place.
	void run();
	/// After a run that couldn't fetch all assets: fetches the rest.
	void runAgain();
	/// From any thread: a run soon ends, and reports nothing more.
	void stop();

private:
	using Assets = std::vector<Asset>;

	bool findNewVersion();
	bool fetchManifest();
	std::optional<AssetManifest> fetchDocument(const char* id, const std::string& name, std::string* text);

	void fetchAssets();
	Assets neededAssets(const AssetStorage& storage) const;
	bool makeRoom(const AssetStorage& storage, const Assets& assets);
	bool download(const AssetStorage& storage, const Assets& assets);
	void reportShare(const std::map<std::string, Asset>& loading, std::uint64_t arrivedBytes,
	                 std::uint64_t wholeBytes) const;
	bool giveUpDownloads(const AssetStorage& storage, const Assets& assets);
	bool prepare(const AssetStorage& storage, const Assets& assets, PreparedAssets& prepared);

	void report(AssetEventCode code, const std::string& assetId = {}, float percent = 0.0f) const;
	void reportFailure(AssetEventCode code, const Asset& asset, const std::string& problem) const;
	void reportFailure(const Assets& assets, const std::string& problem) const;

	std::string manifestName_;
	std::string storageFolder_;
	std::shared_future<AssetManifest> shipped_;
	AssetLimits limits_;
	std::function<void(AssetEvent)> report_;
	Downloads downloads_;
	std::atomic<bool> stop_ = false;

	int newVersion_ = 0;
	AssetManifest manifest_; // of that version
	std::string manifestText_;
	bool isOutdated_ = false; // the server has sent what the manifest doesn't describe
};

} // namespace engine
