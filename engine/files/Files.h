#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

/// Finds, reads and writes files. The game's own files lie below the resource folder; what it stores lies in
/// the writable folder. A name is looked up in the search folders, in their order, and then from the resource
/// folder itself. No name leads out of the folder that it is looked up in: one with ".." in it is found
/// nowhere, and an absolute path only below the resource folder or the writable folder. Other threads than
/// the game's may only use absolute paths.
class Files {
public:
	static Files& get();

	// From the host.
	void setResourceFolder(const std::string& path);
	/// An empty path says that there is none: nothing can be written then.
	void setWritableFolder(const std::string& path);

	/// Absolute, ends with "/"; empty when there is none.
	const std::string& writableFolder() const { return writableFolder_; }
	/// Folders below the resource folder, or absolute ones. They need not exist.
	void setSearchFolders(std::vector<std::string> folders);
	/// Adds a folder at the end; one that is there already stays where it is.
	void addSearchFolder(const std::string& folder);
	const std::vector<std::string>& searchFolders() const { return searchFolders_; }

	/// The absolute path of a file; empty when no search folder has it.
	std::string fullPath(const std::string& name) const;
	bool exists(const std::string& name) const { return !fullPath(name).empty(); }
	/// Whether a path is that of one of the game's own files, which stay as they are while it runs.
	bool isFixed(const std::string& path) const;
	/// The whole file; nothing when it isn't there, can't be read, or is larger than `mostBytes`.
	std::optional<std::string> read(const std::string& name, std::uint64_t mostBytes = UINT64_MAX) const;
	/// The paths of a folder's entries, sorted by name, sub-folders with a "/" at
	/// the end. A folder that doesn't exist has none.
	std::vector<std::string> list(const std::string& folder) const;
	bool isFolder(const std::string& path) const;

	// Only below the writable folder.
	/// Puts a file in place at once and whole: whatever happens, it holds the old content
	/// or all of the new. Folders that it needs are made. False, with a log line, when that fails; a failure
	/// that repeats is told once.
	bool write(const std::string& absolutePath, std::string_view content);
	/// Removes what programs that were killed while they wrote this file have left beside it.
	void removeAbandonedDrafts(const std::string& absolutePath);
	/// Removes a file, or a folder with all that it holds. False when there was none.
	bool remove(const std::string& absolutePath);
	bool makeFolders(const std::string& absolutePath);
	bool isInsideWritableFolder(const std::string& absolutePath) const;

private:
	Files() = default;
	std::string resourceFolder_;
	std::string writableFolder_;
	std::vector<std::string> searchFolders_;
	/// The game's own files that have been looked up: each one's path, and how many search folders come
	/// before it.
	struct Known {
		std::string path;
		std::size_t foldersBefore;
	};
	mutable std::unordered_map<std::string, Known> known_;
	std::mutex failureMutex_; // guards what follows
	std::string lastFailure_;
	bool fail(const std::string& reason);
};

/// Waits until a file's content, or a folder's list of what it holds, is safe from a power cut.
bool syncToDisk(const std::string& path);

} // namespace engine
