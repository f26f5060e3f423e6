#pragma once

#include "engine/updater/AssetManifest.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace engine {

/// A fetched asset that waits to take its place.
struct PreparedAsset {
	enum class State { Ready, Damaged, NotUnpacked };
	struct File {
		std::string from;
		std::string to; // below the storage folder
	};

	State state = State::Damaged;
	std::vector<File> files;
};

using PreparedAssets = std::map<std::string, PreparedAsset>; // by their paths

/// The folder that downloaded assets live in. What is fetched gathers in a folder apart and takes its place
/// only when the whole update is there and sound; until then everything stays as it was.
class AssetStorage {
public:
	/// The folder's path ends with "/". All that lies in it, put together, never takes more than `mostBytes`.
	AssetStorage(std::string folder, std::uint64_t mostBytes);

	/// The hash of the asset that is in place under a path; empty when
	/// there is none, or when its files are gone.
	std::string hashInPlace(const std::string& path) const;

	// The folder apart.
	void makeIncomingFolder();
	std::string incomingFile(const std::string& name) const { return incomingFolder_ + name; }
	/// Where an asset is to be fetched to. Each content of each path has a file of its own.
	std::string incomingFile(const Asset& asset) const;
	/// How much of it an earlier try has left there.
	std::uint64_t bytesOfIncoming(const Asset& asset) const;
	/// Removes all that belongs to none of these assets.
	void removeIncomingExceptFor(const std::vector<Asset>& assets);
	std::uint64_t freeBytes() const;

	/// Checks a fetched asset against its hash and unpacks an archive. Takes its time: made for a thread of
	/// its own, which soon ends when `stop` turns true.
	PreparedAsset prepare(const Asset& asset, const std::atomic<bool>& stop) const;

	/// Puts the prepared assets in place and removes the files of those that the manifest doesn't list any
	/// more. False when the disk refuses; all that was prepared then counts as missing.
	bool install(const AssetManifest& manifest, const PreparedAssets& prepared);

private:
	struct InPlace {
		std::string sha256;
		std::vector<std::string> files; // below the storage folder
	};
	using Record = std::map<std::string, InPlace>; // by the assets' paths

	void readRecord();
	bool writeRecord(const Record& record);
	Record recordAfter(const AssetManifest& manifest, const PreparedAssets& prepared) const;
	Record recordMeanwhile(const PreparedAssets& prepared) const;
	bool moveIntoPlace(const PreparedAssets& prepared) const;
	bool unpack(const Asset& asset, std::vector<PreparedAsset::File>& files,
	            const std::atomic<bool>& stop) const;

	std::string folder_;
	std::string incomingFolder_;
	std::uint64_t mostBytes_;
	Record inPlace_;
};

} // namespace engine
