#include "engine/updater/AssetStorage.h"

#include "engine/files/Files.h"
#include "engine/files/ZipArchive.h"
#include "engine/updater/Sha256.h"

#include <fcntl.h>
#include <unistd.h>

#include <array>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace engine {

namespace fs = std::filesystem;

namespace {

// No asset's path has a step that begins with a dot.
constexpr const char* kIncomingFolder = ".incoming/";
constexpr const char* kRecordFile = ".assets";
constexpr const char* kUnpackedEnding = ".unpacked/";
constexpr const char* kUnderWay = "-"; // in place of a hash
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
		std::error_code isNoFile;
		const std::uintmax_t bytes = entry->file_size(isNoFile);
		size += isNoFile ? 0 : bytes + kLeastFileSize;
	}
	return size;
}

/// What takes a place has to be on the disk before, or a power cut leaves an empty file there.
bool syncToDisk(const std::string& path) {
	const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
	if (file < 0)
		return false;
	const bool synced = ::fsync(file) == 0;
	return ::close(file) == 0 && synced;
}

std::string hashOfFile(const std::string& path, const std::atomic<bool>& stop) {
	std::ifstream file(path, std::ios::binary);
	std::array<char, kPieceSize> piece;
	Sha256 hash;
	while (file && !stop) {
		file.read(piece.data(), piece.size());
		hash.add({piece.data(), static_cast<std::size_t>(file.gcount())});
	}
	return file.eof() ? hash.finish() : std::string();
}

/// Writes the archive's current entry and takes its size from `freeBytes`.
bool unpackEntry(ZipArchive& archive, const std::string& path, std::uint64_t& freeBytes,
                 const std::atomic<bool>& stop) {
	if (freeBytes < kLeastFileSize)
		return false;
	freeBytes -= kLeastFileSize;
	if (archive.entrySize() > freeBytes || !archive.openEntry())
		return false;
	std::ofstream file(path, std::ios::binary);
	std::array<char, kPieceSize> piece;
	int count = 0;
	while (file && !stop && (count = archive.read(piece.data(), piece.size())) > 0) {
		if (static_cast<std::uint64_t>(count) > freeBytes)
			return false;
		freeBytes -= static_cast<std::uint64_t>(count);
		file.write(piece.data(), count);
	}
	file.close();
	return file && !stop && count == 0 && syncToDisk(path);
}

std::string folderOf(const std::string& path) {
	return path.substr(0, path.rfind('/') + 1);
}

} // namespace

AssetStorage::AssetStorage(std::string folder, std::uint64_t mostBytes)
	: folder_(std::move(folder)), incomingFolder_(folder_ + kIncomingFolder), mostBytes_(mostBytes) {
	readRecord();
}

// What is in place. The record has a line for each asset, its hash and its path,
// and below it one for each of its files, after a tab.

void AssetStorage::readRecord() {
	std::istringstream text(Files::get().read(folder_ + kRecordFile).value_or(""));
	InPlace* asset = nullptr;
	for (std::string line; std::getline(text, line);) {
		const std::size_t space = line.find(' ');
		if (line.starts_with('\t') && asset) {
			if (isSafeAssetPath(line.substr(1)))
				asset->files.push_back(line.substr(1));
		} else if (space != std::string::npos) {
			asset = &inPlace_[line.substr(space + 1)];
			asset->sha256 = line.substr(0, space);
		}
	}
}

bool AssetStorage::writeRecord(const Record& record) {
	std::string text;
	for (const auto& [path, asset] : record) {
		text += asset.sha256 + " " + path + "\n";
		for (const std::string& file : asset.files)
			text += "\t" + file + "\n";
	}
	inPlace_ = record;
	return Files::get().write(folder_ + kRecordFile, text);
}

std::string AssetStorage::hashInPlace(const std::string& path) const {
	const auto asset = inPlace_.find(path);
	if (asset == inPlace_.end())
		return {};
	for (const std::string& file : asset->second.files)
		if (!Files::get().exists(folder_ + file))
			return {};
	return asset->second.sha256;
}

// What is on its way.

void AssetStorage::makeIncomingFolder() {
	Files::get().makeFolders(incomingFolder_);
}

std::string AssetStorage::incomingFile(const Asset& asset) const {
	return incomingFolder_ + Sha256::of(asset.path + "\n" + asset.sha256);
}

std::uint64_t AssetStorage::bytesOfIncoming(const Asset& asset) const {
	return sizeOfFile(incomingFile(asset));
}

void AssetStorage::removeIncomingExceptFor(const std::vector<Asset>& assets) {
	std::set<std::string> kept;
	for (const Asset& asset : assets) {
		kept.insert(incomingFile(asset));
		kept.insert(incomingFile(asset) + kUnpackedEnding);
	}
	for (const std::string& path : Files::get().list(incomingFolder_))
		if (!kept.contains(path))
			Files::get().remove(path);
}

std::uint64_t AssetStorage::freeBytes() const {
	const std::uint64_t used = sizeOfFolder(folder_);
	return used < mostBytes_ ? mostBytes_ - used : 0;
}

PreparedAsset AssetStorage::prepare(const Asset& asset, const std::atomic<bool>& stop) const {
	const std::string path = incomingFile(asset);
	std::error_code error;
	if (fs::file_size(path, error) < asset.size || error)
		return {}; // cut off; the next try goes on from here
	if (hashOfFile(path, stop) != asset.sha256 || !syncToDisk(path)) {
		if (!stop)
			fs::remove(path, error);
		return {};
	}
	PreparedAsset prepared{PreparedAsset::State::Ready, {}};
	if (!asset.isArchive)
		prepared.files.push_back({path, asset.path});
	else if (!unpack(asset, prepared.files, stop))
		prepared.state = PreparedAsset::State::NotUnpacked;
	return prepared;
}

/// The files get numbers for names until they take their places, so no name
/// in the archive matters before it is checked.
bool AssetStorage::unpack(const Asset& asset, std::vector<PreparedAsset::File>& files,
                          const std::atomic<bool>& stop) const {
	const std::string folder = incomingFile(asset) + kUnpackedEnding;
	std::error_code error;
	fs::remove_all(folder, error);
	fs::create_directories(folder, error);
	std::uint64_t freeBytes = this->freeBytes();

	ZipArchive archive(incomingFile(asset));
	bool isSound = archive.isOpen() && !error;
	for (bool more = isSound && archive.firstEntry(); more && isSound; more = archive.nextEntry()) {
		const std::string name = archive.entryName();
		if (name.ends_with('/'))
			continue;
		files.push_back({folder + std::to_string(files.size()), folderOf(asset.path) + name});
		isSound = files.size() <= kMostFilesInArchive && isSafeAssetPath(files.back().to) &&
		          unpackEntry(archive, files.back().from, freeBytes, stop);
	}
	if (!isSound)
		fs::remove_all(folder, error);
	return isSound;
}

// Taking place.

bool AssetStorage::install(const AssetManifest& manifest, const PreparedAssets& prepared) {
	const Record before = inPlace_;
	const Record after = recordAfter(manifest, prepared);
	if (!writeRecord(recordMeanwhile(prepared)) || !moveIntoPlace(prepared))
		return false;

	std::set<std::string> wanted;
	for (const auto& [path, asset] : after)
		wanted.insert(asset.files.begin(), asset.files.end());
	for (const auto& [path, asset] : before)
		for (const std::string& file : asset.files)
			if (!wanted.contains(file))
				Files::get().remove(folder_ + file);
	Files::get().remove(incomingFolder_);
	return writeRecord(after);
}

AssetStorage::Record AssetStorage::recordAfter(const AssetManifest& manifest,
                                               const PreparedAssets& prepared) const {
	Record record;
	for (const Asset& asset : manifest.assets) {
		const auto fresh = prepared.find(asset.path);
		const auto present = inPlace_.find(asset.path);
		if (fresh != prepared.end()) {
			InPlace& place = record[asset.path];
			place.sha256 = asset.sha256;
			for (const PreparedAsset::File& file : fresh->second.files)
				place.files.push_back(file.to);
		} else if (present != inPlace_.end() && present->second.sha256 == asset.sha256) {
			record.insert(*present);
		}
	}
	return record;
}

/// Should the game end while files move, this record knows of them all, and of no asset that it is whole.
AssetStorage::Record AssetStorage::recordMeanwhile(const PreparedAssets& prepared) const {
	Record record = inPlace_;
	for (const auto& [path, asset] : prepared) {
		InPlace& place = record[path];
		place.sha256 = kUnderWay;
		for (const PreparedAsset::File& file : asset.files)
			place.files.push_back(file.to);
	}
	return record;
}

/// Makes the folders first: what is likeliest to fail then does so before any file has changed.
bool AssetStorage::moveIntoPlace(const PreparedAssets& prepared) const {
	for (const auto& [path, asset] : prepared)
		for (const PreparedAsset::File& file : asset.files)
			if (!Files::get().makeFolders(folder_ + folderOf(file.to)))
				return false;
	std::error_code error;
	for (const auto& [path, asset] : prepared)
		for (const PreparedAsset::File& file : asset.files)
			if (fs::rename(file.from, folder_ + file.to, error); error)
				return false;
	return true;
}

} // namespace engine
