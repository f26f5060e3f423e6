/*
 * Keeps the record of a folder of downloaded assets as lines of text, and finishes an update that
 * the record says is due. read drops unfit removals and moves; carryOut then removes, moves and
 * syncs in that order, and finishMoves writes the record without them once all of it has worked.
 * These steps accept that they were done before, so a run that was cut short can start again from
 * the top.
 */
#include "engine/updater/AssetRecord.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/updater/AssetManifest.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <set>
#include <sstream>

namespace engine {

namespace fs = std::filesystem;

namespace {

constexpr const char* kRecordFile = ".assets";

// Each line begins with a word that tells what it is. That of an asset is its hash; its files follow, each
// after a tab.
constexpr const char* kManifestWord = "manifest";
constexpr const char* kLatestWord = "latest";
constexpr const char* kRemovalWord = "remove";
constexpr const char* kMoveWord = "move";
// Stands for an empty hash. Without it the line would begin with a space and be read as a file of
// the asset before.
constexpr const char* kNotWhole = "-";

// A move may start only in the incoming folder. The stored manifest needs its own test as a
// target, since isSafeAssetPath refuses its ending.
bool mayBeMade(const AssetRecord::Move& move) {
	return move.from.starts_with(kIncomingFolder) && move.from.find("..") == std::string::npos &&
	       (isSafeAssetPath(move.to) || move.to == kStoredManifest);
}

std::string parentOf(const std::string& path) {
	const std::size_t slash = path.rfind('/');
	return slash == std::string::npos ? std::string() : path.substr(0, slash);
}

/// Removes a file, and the folders that become empty by that.
bool removeFile(const std::string& folder, const std::string& path) {
	std::error_code unknown;
	// A file that is already gone, or a folder in its place, counts as removed.
	const bool isGone = ::unlink((folder + path).c_str()) == 0 || errno == ENOENT || errno == ENOTDIR ||
	                    fs::is_directory(folder + path, unknown);
	// For a/b/c.png this tries a/b, then a, and stops at the first folder that isn't empty.
	// Missing ones are passed over, as an earlier run may have removed them.
	for (std::string parent = parentOf(path); !parent.empty(); parent = parentOf(parent))
		if (::rmdir((folder + parent).c_str()) != 0 && errno != ENOENT && errno != ENOTDIR)
			break;
	return isGone;
}

/// Nothing that an asset's record knows of is in the way any more; what still is came from elsewhere.
void clearWay(const std::string& folder, const std::string& path) {
	std::error_code error;
	for (std::string parent = parentOf(path); !parent.empty(); parent = parentOf(parent))
		if (fs::exists(folder + parent, error) && !fs::is_directory(folder + parent, error))
			fs::remove(folder + parent, error);
	if (fs::is_directory(folder + path, error))
		fs::remove_all(folder + path, error);
	fs::create_directories(folder + parentOf(path), error);
}

/// A file that isn't there has been moved before. Only a damaged record names a folder.
bool moveFile(const std::string& folder, const AssetRecord::Move& move) {
	const std::string from = folder + move.from;
	const std::string to = folder + move.to;
	std::error_code error;
	if (!fs::is_regular_file(from, error))
		return true;
	// rename replaces an older file in one step, so the way is cleared only if this fails.
	if (std::rename(from.c_str(), to.c_str()) == 0)
		return true;
	clearWay(folder, move.to);
	return std::rename(from.c_str(), to.c_str()) == 0;
}

bool carryOut(const std::string& folder, const AssetRecord& record) {
	for (const std::string& file : record.removals)
		if (!removeFile(folder, file))
			return false;
	std::set<std::string> changedFolders;
	for (const AssetRecord::Move& move : record.moves) {
		if (!moveFile(folder, move))
			return false;
		changedFolders.insert(parentOf(move.to));
	}
	// A rename is sure to outlast a power cut only when its folder is synced, and this must happen
	// before the record forgets the move.
	for (const std::string& changed : changedFolders)
		if (!syncToDisk(folder + changed) && errno != ENOENT && errno != ENOTDIR)
			return false;
	return true;
}

} // namespace

AssetRecord AssetRecord::read(const std::string& folder) {
	AssetRecord record;
	// Both point into maps, whose elements stay where they are as more are added.
	Entries* entries = nullptr;
	Entry* entry = nullptr;
	std::istringstream text(Files::get().read(folder + kRecordFile).value_or(""));
	for (std::string line; std::getline(text, line);) {
		const std::size_t end = std::min(line.find_first_of(" \t"), line.size());
		const std::string word = line.substr(0, end);
		const std::string rest = line.substr(std::min(end + 1, line.size()));
		if (word == kManifestWord) {
			entries = &record.manifests[rest];
		} else if (word == kLatestWord) {
			record.latest = rest;
		} else if (word == kRemovalWord) {
			record.removals.push_back(rest);
		} else if (word == kMoveWord) {
			const std::size_t tab = rest.find('\t');
			// Without a tab, npos + 1 is 0 and both paths are the whole rest; mayBeMade refuses
			// such a move.
			record.moves.push_back({rest.substr(0, tab), rest.substr(tab + 1)});
		} else if (!word.empty() && entries) {
			entry = &(*entries)[rest];
			entry->sha256 = word == kNotWhole ? "" : word;
		} else if (entry && isSafeAssetPath(rest)) {
			// These lines begin with a tab, so their word is empty.
			entry->files.push_back(rest);
		}
	}
	// These lists decide what is deleted and renamed, so the paths of a damaged record are sorted
	// out before anything acts on them.
	std::erase_if(record.removals, [](const std::string& file) { return !isSafeAssetPath(file); });
	std::erase_if(record.moves, [](const Move& move) { return !mayBeMade(move); });
	return record;
}

bool AssetRecord::write(const std::string& folder) const {
	std::string text;
	for (const auto& [manifest, entries] : manifests) {
		text += std::string(kManifestWord) + " " + manifest + "\n";
		for (const auto& [path, entry] : entries) {
			text += (entry.sha256.empty() ? kNotWhole : entry.sha256) + " " + path + "\n";
			for (const std::string& file : entry.files)
				text += "\t" + file + "\n";
		}
	}
	if (!latest.empty())
		text += std::string(kLatestWord) + " " + latest + "\n";
	for (const std::string& file : removals)
		text += std::string(kRemovalWord) + " " + file + "\n";
	for (const Move& move : moves)
		text += std::string(kMoveWord) + " " + move.from + "\t" + move.to + "\n";
	return Files::get().write(folder + kRecordFile, text);
}

bool AssetRecord::finishMoves(const std::string& folder) {
	if (!Files::get().isInsideWritableFolder(folder)) // there is none, which leaves a relative path
		return false;
	Files::get().removeAbandonedDrafts(folder + kRecordFile);
	AssetRecord record = read(folder);
	if (record.moves.empty() && record.removals.empty())
		return true;
	if (!carryOut(folder, record)) {
		log("The assets that were updated can't all take their places: %s", std::strerror(errno));
		return false;
	}
	// Only now may the work be forgotten: after a failure the record on the disk still lists it.
	record.removals.clear();
	record.moves.clear();
	return record.write(folder);
}

} // namespace engine
