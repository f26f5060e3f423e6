#pragma once

#include "engine/input/EventDispatcher.h"
#include "engine/updater/AssetUpdate.h"

#include <functional>
#include <future>
#include <mutex>
#include <vector>

namespace engine {

/// Brings the assets of a storage folder up to date with a server. A manifest that ships with the game names
/// the server; a version file there tells whether something newer exists, a manifest there what it consists
/// of. Only what changed is fetched, several files at a time, and takes its place when all of it has arrived
/// whole. "Asset manifests" in the design notes describes the files.
///
/// The work is done on a thread of its own; `step`, which never waits, reports it as events.
class AssetUpdater : public RefCounted {
public:
	using EventCode = AssetEventCode;
	using Event = AssetEvent;

	/// The manifest is found through the search folders; the storage folder lies in
	/// the writable folder, and its path ends with "/".
	AssetUpdater(const std::string& manifestName, const std::string& storageFolder,
	             const AssetLimits& limits);
	~AssetUpdater() override;
	static Ref<AssetUpdater> create(const std::string& manifestName, const std::string& storageFolder,
	                                const AssetLimits& limits = {}) {
		return makeRef<AssetUpdater>(manifestName, storageFolder, limits);
	}

	/// Whether the manifest that ships with the game is still being read.
	bool isReadingLocalManifest() const;
	/// Whether it was found and names a server. Waits until it has been read.
	bool hasLocalManifest() const { return !shipped_.get().url.empty(); }
	/// A listener for this updater's events, not yet registered. It may do
	/// anything, giving up the updater included.
	Ref<NamedListener> listener(std::function<void(const Event&)> received) const;

	/// Looks for a newer version and fetches it. Does nothing while an update runs.
	void start();
	/// After `UpdateFailed`: tries once more to fetch what is missing, after a moment's pause.
	void downloadFailedAssets();
	void step(float seconds);

private:
	enum class Stage { Idle, Failed, Pausing, Running };

	void launch(void (AssetUpdate::*run)()); // on a thread of its own
	void hear(AssetEvent event);

	std::string eventName_;
	std::shared_future<AssetManifest> shipped_;
	Stage stage_ = Stage::Idle;
	float pause_ = 0.0f; // seconds until the next try

	std::mutex mutex_;
	std::vector<Event> events_; // guarded by it, as the update adds them
	AssetUpdate update_;
	std::future<void> run_; // goes first, and waits for the update's end
};

} // namespace engine
