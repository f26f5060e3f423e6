#pragma once

#include "engine/updater/AssetManifest.h"
#include "engine/updater/AssetRecord.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace engine {

struct AssetLimits {
	std::uint64_t storageBytes = std::uint64_t{1} << 30;  // that the storage folder may take
	std::uint64_t reserveBytes = std::uint64_t{64} << 20; // of the disk that stay free for everything else
	int patience = 20; // seconds after which a silent server counts as gone
};

/// A fetched asset that waits to take its place.
struct PreparedAsset {
	enum class State { Ready, Damaged, NotUnpacked };

	State state = State::Damaged;
	std::vector<AssetRecord::Move> files;
};

using PreparedAssets = std::map<std::string, PreparedAsset>; // by their paths

/// The folder that downloaded assets live in, as one manifest's update sees it. What is fetched gathers in a
/// folder apart and takes its place only when the whole update is there and sound; until then everything
/// stays as it was. Its members wait for the disk.
class AssetStorage {
public:
	/// The folder's path ends with "/".
	AssetStorage(std::string folder, std::string manifestName, const AssetLimits& limits);

	/// The version that the manifest's last update has brought; 0 when another manifest has been updated
	/// since, or the stored manifest is gone.
	int version() const;
	/// The hash of the asset that is in place under a path, whichever manifest has brought it; empty when
	/// there is none, or when its files are gone or replaced.
	std::string hashInPlace(const std::string& path) const;

	// The folder apart.
	/// Where a file is to be fetched to; the folder is made if need be.
	std::string incomingFile(const std::string& name) const;
	/// Each content of each path has a file of its own.
	std::string incomingFile(const Asset& asset) const;
	/// How much of it an earlier try has left there.
	std::uint64_t bytesOfIncoming(const Asset& asset) const;
	/// How much these assets still need.
	std::uint64_t missingBytes(const std::vector<Asset>& assets) const;
	/// Removes all that this manifest's update has gathered, but for what these assets can go on with.
	void removeIncomingExceptFor(const std::vector<Asset>& assets) const;
	/// Removes what the other manifests' updates have left unfinished.
	void removeIncomingOfOthers() const;

	/// How much more may be stored, by the folder's limit and by what is free on the disk.
	std::uint64_t freeBytes() const;
	/// Whether the disk still has more free than its reserve.
	bool isDiskFree() const { return freeDiskBytes() > 0; }

	/// Checks a fetched asset against its hash and unpacks an archive. Soon ends when `stop` turns true.
	PreparedAsset prepare(const Asset& asset, const std::atomic<bool>& stop) const;

	/// Puts the prepared assets in place, keeps the manifest's text beside them, and removes the files that
	/// no manifest lists any more. False, with a log line, when the assets don't go together or the disk
	/// refuses. In place is then the version before; or the new one, as soon as `AssetRecord::finishMoves`
	/// can do it.
	bool install(const AssetManifest& manifest, const std::string& manifestText,
	             const PreparedAssets& prepared);

private:
	std::uint64_t freeDiskBytes() const;
	bool unpack(const Asset& asset, std::vector<AssetRecord::Move>& files,
	            const std::atomic<bool>& stop) const;
	bool isWhole(const AssetRecord::Entry& entry) const;
	const AssetRecord::Entry* inPlace(const std::string& path) const;
	AssetRecord::Entries entriesAfter(const AssetManifest& manifest, const PreparedAssets& prepared) const;

	std::string folder_;
	std::string manifestName_;
	std::string incomingFolder_; // below `folder_`
	AssetLimits limits_;
	AssetRecord record_;
};

} // namespace engine
