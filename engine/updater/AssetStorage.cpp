/*
 * Brings an update's files from download to their places. Assets gather in the manifest's own
 * incoming folder; prepare checks their hashes and unpacks archives there, and install works out
 * the new record, writes it and has AssetRecord make the moves. record_ mirrors the folder's
 * record: it is read on construction and again by install, and answers what is in place. Nothing
 * outside the incoming folders changes until install has written the record.
 */
#include "engine/updater/AssetStorage.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/ZipArchive.h"
#include "engine/updater/Sha256.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <set>

namespace engine {

namespace fs = std::filesystem;

namespace {

constexpr const char* kUnpackedEnding = ".unpacked/";
constexpr std::size_t kMostFilesInArchive = 10'000;
constexpr std::uint64_t kLeastFileSize = 4096; // bytes that even an empty file takes on the disk
constexpr std::size_t kPieceSize = 64 * 1024;  // bytes

std::uint64_t sizeOfFile(const std::string& path) {
	std::error_code error;
	const std::uintmax_t size = fs::file_size(path, error);
	return error ? 0 : size;
}

std::uint64_t sizeOfFolder(const std::string& folder) {
	std::uint64_t size = 0;
	std::error_code error;
	for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
	     entry.increment(error)) {
		// An entry without a size puts its error here, as the other variable would end the walk. A
		// file of 10 bytes counts as 4106.
		std::error_code isNoFile;
		const std::uintmax_t bytes = entry->file_size(isNoFile);
		size += isNoFile ? 0 : bytes + kLeastFileSize;
	}
	return size;
}

std::string hashOfFile(const std::string& path, const std::atomic<bool>& stop) {
	std::ifstream file(path, std::ios::binary);
	std::array<char, kPieceSize> piece;
	Sha256 hash;
	while (file && !stop) {
		file.read(piece.data(), piece.size());
		hash.add({piece.data(), static_cast<std::size_t>(file.gcount())});
	}
	// The last, short read sets eof. A file that can't be opened, or a stop in the middle, leaves
	// it unset, and the empty result matches no asset's hash.
	return file.eof() ? hash.finish() : std::string();
}

/// Writes the archive's current entry and takes its size from `freeBytes`.
bool unpackEntry(ZipArchive& archive, const std::string& path, std::uint64_t& freeBytes,
                 const std::atomic<bool>& stop) {
	// Tested before subtracting, as the unsigned count would wrap round. Of 10,000 free bytes,
	// 5904 are left for the contents.
	if (freeBytes < kLeastFileSize)
		return false;
	freeBytes -= kLeastFileSize;
	if (archive.entrySize() > freeBytes || !archive.openEntry())
		return false;
	std::ofstream file(path, std::ios::binary);
	std::array<char, kPieceSize> piece;
	int count = 0;
	while (file && !stop && (count = archive.read(piece.data(), piece.size())) > 0) {
		// The size that the archive states may be too small, so the bytes that really come out are
		// counted too.
		if (static_cast<std::uint64_t>(count) > freeBytes)
			return false;
		freeBytes -= static_cast<std::uint64_t>(count);
		file.write(piece.data(), count);
	}
	// Closing writes out what is buffered, so a full disk shows in the test below.
	file.close();
	return file && !stop && count == 0 && syncToDisk(path);
}

std::string folderOf(const std::string& path) {
	return path.substr(0, path.rfind('/') + 1);
}

using FileNames = std::set<std::string>;

FileNames filesOf(const AssetRecord::Entries& entries) {
	FileNames files;
	for (const auto& [path, entry] : entries)
		files.insert(entry.files.begin(), entry.files.end());
	return files;
}

FileNames filesOf(const AssetRecord& record) {
	FileNames files;
	for (const auto& [manifest, entries] : record.manifests)
		files.merge(filesOf(entries));
	return files;
}

/// Marks the assets of other manifests that have lost a file to one of these.
void giveUpReplaced(AssetRecord::Entries& others, const AssetRecord::Entries& fresh) {
	const FileNames replaced = filesOf(fresh);
	for (auto& [path, entry] : others) {
		// The same asset with the same hash can belong to both manifests. Otherwise the entry
		// loses the replaced files and its hash, so isWhole no longer accepts it.
		const auto same = fresh.find(path);
		if (same != fresh.end() && same->second.sha256 == entry.sha256)
			continue;
		if (std::erase_if(entry.files, [&](const std::string& file) { return replaced.contains(file); }) > 0)
			entry.sha256.clear();
	}
}

/// Whether a manifest's files can lie beside each other and beside those of the other manifests: no two of
/// them share a path, and none lies below another.
bool fitTogether(const AssetRecord::Entries& own, const FileNames& others) {
	const FileNames files = filesOf(own);
	FileNames all = others;
	all.insert(files.begin(), files.end());
	// Counts the files asset by asset: two assets that both bring a.png make 2 here but 1 in the
	// set, and are refused.
	std::size_t count = 0;
	for (const auto& [path, entry] : own)
		count += entry.files.size();
	// An own file is tested against all files, another manifest's only against the own ones. So
	// own a/b clashes with another's a, and own a with another's a/b, but clashes among the others
	// don't block this update.
	return count == files.size() && std::none_of(all.begin(), all.end(), [&](const std::string& file) {
			   return leadsThroughFile(file, files.contains(file) ? all : files);
		   });
}

} // namespace

AssetStorage::AssetStorage(std::string folder, std::string manifestName, const AssetLimits& limits)
	: folder_(std::move(folder)), manifestName_(std::move(manifestName)),
	  incomingFolder_(kIncomingFolder + manifestName_ + "/"), limits_(limits),
	  record_(AssetRecord::read(folder_)) {}

// What is in place.

int AssetStorage::version() const {
	// The folder has one stored manifest, which belongs to whichever was updated last.
	if (record_.latest != manifestName_)
		return 0;
	const std::optional<AssetManifest> stored = AssetManifest::read(folder_ + kStoredManifest);
	return stored ? stored->version : 0;
}

bool AssetStorage::isWhole(const AssetRecord::Entry& entry) const {
	return !entry.sha256.empty() &&
	       std::all_of(entry.files.begin(), entry.files.end(),
	                   [this](const auto& file) { return Files::get().exists(folder_ + file); });
}

// Looks through all manifests, so an asset that another one brought is found too. The pointer
// leads into record_ and is good until install replaces that.
const AssetRecord::Entry* AssetStorage::inPlace(const std::string& path) const {
	for (const auto& [manifest, entries] : record_.manifests) {
		const auto entry = entries.find(path);
		if (entry != entries.end() && isWhole(entry->second))
			return &entry->second;
	}
	return nullptr;
}

std::string AssetStorage::hashInPlace(const std::string& path) const {
	const AssetRecord::Entry* entry = inPlace(path);
	return entry ? entry->sha256 : "";
}

// What is on its way.

std::string AssetStorage::incomingFile(const std::string& name) const {
	Files::get().makeFolders(folder_ + incomingFolder_);
	return folder_ + incomingFolder_ + name;
}

std::string AssetStorage::incomingFile(const Asset& asset) const {
	// The name depends on path and hash, so a partial download isn't continued with the contents
	// of another version.
	return incomingFile(Sha256::of(asset.path + "\n" + asset.sha256));
}

std::uint64_t AssetStorage::bytesOfIncoming(const Asset& asset) const {
	return sizeOfFile(incomingFile(asset));
}

std::uint64_t AssetStorage::missingBytes(const std::vector<Asset>& assets) const {
	std::uint64_t bytes = 0;
	// Of 10,000 bytes with 4000 present, 6000 are missing; with none present it is 14,096, as a
	// new file is also charged the least file size.
	for (const Asset& asset : assets)
		if (const std::uint64_t present = bytesOfIncoming(asset); present < asset.size)
			bytes += asset.size - present + (present > 0 ? 0 : kLeastFileSize);
	return bytes;
}

void AssetStorage::removeIncomingExceptFor(const std::vector<Asset>& assets) const {
	FileNames kept;
	for (const Asset& asset : assets)
		kept.insert(incomingFile(asset));
	for (const std::string& path : Files::get().list(folder_ + incomingFolder_))
		if (!kept.contains(path))
			Files::get().remove(path);
}

void AssetStorage::removeIncomingOfOthers() const {
	for (const std::string& path : Files::get().list(folder_ + kIncomingFolder))
		if (path != folder_ + incomingFolder_)
			Files::get().remove(path);
}

std::uint64_t AssetStorage::freeDiskBytes() const {
	std::error_code error;
	const std::uintmax_t available = fs::space(folder_, error).available; // the largest number when it fails
	return available > limits_.reserveBytes ? available - limits_.reserveBytes : 0;
}

std::uint64_t AssetStorage::freeBytes() const {
	// Counts the incoming files too, as they lie below the same folder. With a limit of 100, 70
	// used and 50 free on the disk, 30 are left.
	const std::uint64_t used = sizeOfFolder(folder_);
	return std::min(freeDiskBytes(), used < limits_.storageBytes ? limits_.storageBytes - used : 0);
}

PreparedAsset AssetStorage::prepare(const Asset& asset, const std::atomic<bool>& stop) const {
	const std::string path = incomingFile(asset);
	std::error_code error;
	// On failure file_size returns the largest number, which passes the comparison, so error is
	// tested as well.
	if (fs::file_size(path, error) < asset.size || error)
		return {}; // cut off; the next try goes on from here
	// A file that took its place before it is on the disk would be empty after a power cut.
	if (hashOfFile(path, stop) != asset.sha256 || !syncToDisk(path)) {
		// A stop also spoils the hash but says nothing about the file, so the download is kept.
		// Otherwise it goes, or later tries would fail on the same bytes.
		if (!stop)
			fs::remove(path, error);
		return {};
	}
	PreparedAsset prepared{PreparedAsset::State::Ready, {}};
	if (!asset.isArchive)
		prepared.files.push_back({path.substr(folder_.size()), asset.path});
	else if (!unpack(asset, prepared.files, stop))
		prepared.state = PreparedAsset::State::NotUnpacked;
	return prepared;
}

/// The files get numbers for names until they take their places, so no name
/// in the archive matters before it is checked.
bool AssetStorage::unpack(const Asset& asset, std::vector<AssetRecord::Move>& files,
                          const std::atomic<bool>& stop) const {
	const std::string folder = incomingFile(asset) + kUnpackedEnding;
	std::error_code error;
	// The numbering starts at 0 again, so files of an earlier try must go first.
	fs::remove_all(folder, error);
	fs::create_directories(folder, error);
	std::uint64_t freeBytes = this->freeBytes();

	ZipArchive archive(incomingFile(asset));
	bool isSound = archive.isOpen() && !error;
	for (bool more = isSound && archive.firstEntry(); more && isSound; more = archive.nextEntry()) {
		const std::string name = archive.entryName();
		if (name.ends_with('/'))
			continue;
		const std::string unpacked = folder + std::to_string(files.size());
		// For maps/pack.zip, the entry a/b.png gets the target maps/a/b.png.
		files.push_back({unpacked.substr(folder_.size()), folderOf(asset.path) + name});
		isSound = files.size() <= kMostFilesInArchive && isSafeAssetPath(files.back().to) &&
		          unpackEntry(archive, unpacked, freeBytes, stop);
	}
	if (!isSound)
		fs::remove_all(folder, error);
	return isSound;
}

// Taking place.

bool AssetStorage::install(const AssetManifest& manifest, const std::string& manifestText,
                           const PreparedAssets& prepared) {
	AssetRecord after = record_;
	const AssetRecord::Entries own = entriesAfter(manifest, prepared);
	after.manifests.erase(manifestName_);
	for (auto& [name, entries] : after.manifests)
		giveUpReplaced(entries, own);
	if (!fitTogether(own, filesOf(after))) {
		log("The assets of version %d aren't used: two files share a path, or one lies below another",
		    manifest.version);
		removeIncomingExceptFor(manifest.assets); // what was unpacked
		return false;
	}
	after.manifests[manifestName_] = own;
	after.latest = manifestName_;

	const FileNames listed = filesOf(after);
	// With a and b before and b and c now, a is removed. A file that another manifest still lists
	// stays.
	for (const std::string& file : filesOf(record_))
		if (!listed.contains(file))
			after.removals.push_back(file);
	for (const auto& [path, asset] : prepared)
		after.moves.insert(after.moves.end(), asset.files.begin(), asset.files.end());
	// Last of the moves, so version() doesn't tell the new version before the assets are in place.
	after.moves.push_back({incomingFolder_ + kStoredManifest, kStoredManifest});

	// Once the record is written the update is due, and a later finishMoves can complete it; so
	// the manifest must lie in the incoming folder before that.
	const bool isInstalled = Files::get().write(incomingFile(kStoredManifest), manifestText) &&
	                         after.write(folder_) && AssetRecord::finishMoves(folder_);
	// Read again even after a failure, since some moves may be made and others still due. Those
	// need their files, so the incoming folder goes only on success.
	record_ = AssetRecord::read(folder_);
	if (isInstalled)
		Files::get().remove(folder_ + incomingFolder_);
	return isInstalled;
}

AssetRecord::Entries AssetStorage::entriesAfter(const AssetManifest& manifest,
                                                const PreparedAssets& prepared) const {
	AssetRecord::Entries entries;
	for (const Asset& asset : manifest.assets) {
		const auto fresh = prepared.find(asset.path);
		if (fresh != prepared.end()) {
			AssetRecord::Entry& entry = entries[asset.path];
			entry.sha256 = asset.sha256;
			for (const AssetRecord::Move& file : fresh->second.files)
				entry.files.push_back(file.to);
		} else if (hashInPlace(asset.path) == asset.sha256) {
			// Already here with the right contents, perhaps through another manifest, so its files
			// are listed without a move. An asset that is neither prepared nor here gets no entry.
			entries[asset.path] = *inPlace(asset.path);
		}
	}
	return entries;
}

} // namespace engine
