/*
 * Turns names into absolute paths, and reads, lists, writes and removes files there. Names pass
 * through fullPath, which tries the search folders in order and remembers where fixed files were
 * found; the setters and addSearchFolder drop that memory, since it depends on them. Writing goes
 * through a draft beside the target: its content is synced, then it is renamed over the target,
 * then the folder is synced. That order is what keeps a half-written file from taking the target's
 * place.
 */
#include "engine/files/Files.h"

#include "engine/core/Log.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <utility>

namespace engine {

namespace fs = std::filesystem;

namespace {

/// Whether one of the path's steps is "..", or the path holds a byte at which the system would cut it off.
bool leadsAstray(std::string_view path) {
	if (path.find('\0') != std::string_view::npos)
		return true;
	// Steps are compared whole, so "a/../b" is refused at its second step while "a..b" passes.
	// Without a further slash, substr takes all that is left.
	while (!path.empty()) {
		const std::size_t slash = path.find('/');
		if (path.substr(0, slash) == "..")
			return true;
		if (slash == std::string_view::npos)
			return false;
		path.remove_prefix(slash + 1);
	}
	return false;
}

bool isAbsolute(std::string_view path) {
	return path.starts_with('/');
}

// Compares text only, so the folder must end with "/": "/data/game/" then doesn't match
// "/data/game2/x". An empty folder has nothing below it, and a folder isn't below itself.
bool isBelow(std::string_view folder, std::string_view path) {
	return !folder.empty() && path.size() > folder.size() && path.starts_with(folder) && !leadsAstray(path);
}

std::string withSlash(std::string folder) {
	if (!folder.ends_with('/'))
		folder += '/';
	return folder;
}

std::string absoluteFolder(const std::string& path) {
	std::error_code error;
	const fs::path absolute = fs::absolute(path, error);
	return withSlash((error ? fs::path(path) : absolute).lexically_normal().string());
}

bool isFile(const std::string& path) {
	std::error_code error;
	return fs::is_regular_file(path, error);
}

bool writeAll(int file, std::string_view content) {
	while (!content.empty()) {
		// The system may take only part: if 4 of 10 bytes are written, the next round offers the
		// other 6.
		const ssize_t written = ::write(file, content.data(), content.size());
		if (written < 0 && errno == EINTR)
			continue;
		if (written < 0)
			return false;
		content.remove_prefix(static_cast<std::size_t>(written));
	}
	return true;
}

bool writeToDisk(const std::string& path, std::string_view content) {
	const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
	if (file < 0)
		return false;
	// The sync comes before the rename in Files::write, or a power cut could leave the new name on
	// missing content. The file is closed even when this fails.
	const bool written = writeAll(file, content) && ::fsync(file) == 0;
	return ::close(file) == 0 && written;
}

/// The game may run twice at once; two that wrote one draft would put a mixture in place.
std::string draftOf(const std::string& path, pid_t writer) {
	return path + "." + std::to_string(writer) + ".new";
}

/// The process that wrote a draft of the file at `path`; 0 when `draft` is none.
pid_t writerOfDraft(const std::string& draft, const std::string& path) {
	if (!draft.starts_with(path + "."))
		return 0;
	// atoi stops at the first character that isn't a digit, so rebuilding the name is the real
	// check: for "a.json", "a.json.41.new" gives 41, but "a.json.41x.new" and "a.json.041.new"
	// give 0.
	const pid_t writer = std::atoi(draft.c_str() + path.size() + 1);
	return draft == draftOf(path, writer) ? writer : 0;
}

bool isRunning(pid_t process) {
	// Signal 0 delivers nothing and only asks. An error other than ESRCH, such as a lack of
	// permission, doesn't say that the process is gone.
	return ::kill(process, 0) == 0 || errno != ESRCH;
}

} // namespace

bool syncToDisk(const std::string& path) {
	const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
	if (file < 0)
		return false;
	const bool synced = ::fsync(file) == 0 || errno == EINVAL; // some file systems can't sync folders
	return ::close(file) == 0 && synced;
}

Files& Files::get() {
	static Files files;
	return files;
}

void Files::setResourceFolder(const std::string& path) {
	resourceFolder_ = absoluteFolder(path);
	known_.clear();
}

void Files::setWritableFolder(const std::string& path) {
	writableFolder_ = path.empty() ? "" : absoluteFolder(path);
	known_.clear();
}

void Files::setSearchFolders(std::vector<std::string> folders) {
	searchFolders_ = std::move(folders);
	known_.clear();
}

void Files::addSearchFolder(const std::string& folder) {
	if (std::find(searchFolders_.begin(), searchFolders_.end(), folder) == searchFolders_.end())
		searchFolders_.push_back(folder);
	// A file found in the resource folder itself has the old number of folders before it, so the
	// new folder would be passed over if that were kept.
	known_.clear();
}

// With folders "a", a writable "/dl" and "b", and a fixed file in "b", the first lookup remembers
// foldersBefore = 2. Later ones go through the first two folders only, pass over "a" because it is
// fixed too, and return the remembered path unless "/dl" has got the file since. Absolute names
// return before known_ is touched; it has no lock, so only the game's thread may look up relative
// ones.
std::string Files::fullPath(const std::string& name) const {
	if (name.empty() || leadsAstray(name))
		return {};
	if (isAbsolute(name)) {
		const bool isOurs = isBelow(resourceFolder_, name) || isBelow(writableFolder_, name);
		return isOurs && isFile(name) ? name : std::string();
	}
	// Only what has been downloaded can have come before one of the game's own files.
	const auto known = known_.find(name);
	const bool isKnown = known != known_.end();
	const std::size_t count = isKnown ? known->second.foldersBefore : searchFolders_.size();
	for (std::size_t i = 0; i < count; ++i) {
		const std::string& folder = searchFolders_[i];
		if (folder.empty() || leadsAstray(folder))
			continue;
		std::string path = withSlash(isAbsolute(folder) ? folder : resourceFolder_ + folder) + name;
		if ((isKnown && isFixed(path)) || !isFile(path))
			continue;
		if (isFixed(path))
			known_[name] = {path, i};
		return path;
	}
	if (isKnown)
		return known->second.path;
	std::string path = resourceFolder_ + name;
	if (!isFile(path))
		return {};
	if (isFixed(path))
		known_[name] = {path, count};
	return path;
}

bool Files::isFixed(const std::string& path) const {
	return isBelow(resourceFolder_, path) && !isBelow(writableFolder_, path);
}

std::optional<std::string> Files::read(const std::string& name, std::uint64_t mostBytes) const {
	const std::string path = fullPath(name);
	if (path.empty())
		return std::nullopt;
	std::ifstream file(path, std::ios::binary | std::ios::ate);
	if (!file)
		return std::nullopt;
	const std::streamoff size = file.tellg();
	if (size < 0 || static_cast<std::uint64_t>(size) > mostBytes)
		return std::nullopt;
	std::string content(static_cast<std::size_t>(size), '\0');
	file.seekg(0);
	if (!file.read(content.data(), size))
		return std::nullopt;
	return content;
}

std::vector<std::string> Files::list(const std::string& folder) const {
	std::vector<std::string> paths;
	if (!isFolder(folder))
		return paths;
	const std::string root = withSlash(isAbsolute(folder) ? folder : resourceFolder_ + folder);
	std::error_code error;
	for (fs::directory_iterator entry(root, error), end; !error && entry != end; entry.increment(error)) {
		// Kept apart from the loop's error, so an entry whose kind can't be told is listed as a
		// file and doesn't end the listing.
		std::error_code unknown;
		const std::string path = root + entry->path().filename().string();
		paths.push_back(entry->is_directory(unknown) ? path + "/" : path);
	}
	std::sort(paths.begin(), paths.end());
	return paths;
}

bool Files::isFolder(const std::string& path) const {
	if (leadsAstray(path))
		return false;
	// The added slash lets the two folders themselves match, given with or without one; an empty
	// path means the resource folder.
	const std::string folder = withSlash(isAbsolute(path) ? path : resourceFolder_ + path);
	const bool isOurs = folder == resourceFolder_ || folder == writableFolder_ ||
	                    isBelow(resourceFolder_, folder) || isBelow(writableFolder_, folder);
	std::error_code error;
	return isOurs && fs::is_directory(folder, error);
}

/// A child taps on while the disk is full, and each tap would say so.
bool Files::fail(const std::string& reason) {
	const std::lock_guard lock(failureMutex_);
	if (reason != std::exchange(lastFailure_, reason))
		log("%s", reason.c_str());
	return false;
}

bool Files::write(const std::string& absolutePath, std::string_view content) {
	if (writableFolder_.empty()) // the host has told
		return false;
	if (!isInsideWritableFolder(absolutePath))
		return fail("\"" + absolutePath + "\" lies outside the writable folder: nothing is written");
	const std::string folder = absolutePath.substr(0, absolutePath.rfind('/') + 1);
	std::error_code ignored; // opening the file tells
	fs::create_directories(folder, ignored);

	const std::string draft = draftOf(absolutePath, ::getpid());
	if (!writeToDisk(draft, content) || std::rename(draft.c_str(), absolutePath.c_str()) != 0) {
		const std::string reason = std::strerror(errno);
		std::remove(draft.c_str());
		return fail("\"" + absolutePath + "\" can't be written: " + reason);
	}
	syncToDisk(folder); // a renamed file is safe only once its folder is on the disk too
	const std::lock_guard lock(failureMutex_);
	// After a success the same failure is news again.
	lastFailure_.clear();
	return true;
}

void Files::removeAbandonedDrafts(const std::string& absolutePath) {
	for (const std::string& path : list(absolutePath.substr(0, absolutePath.rfind('/') + 1)))
		if (const pid_t writer = writerOfDraft(path, absolutePath); writer > 0 && !isRunning(writer))
			remove(path);
}

bool Files::remove(const std::string& absolutePath) {
	std::error_code error;
	// A failing remove_all returns the largest number, which is above 0 too, so the error must be
	// asked as well.
	return isInsideWritableFolder(absolutePath) && fs::remove_all(absolutePath, error) > 0 && !error;
}

bool Files::makeFolders(const std::string& absolutePath) {
	if (withSlash(absolutePath) != writableFolder_ && !isInsideWritableFolder(absolutePath))
		return false;
	std::error_code error;
	fs::create_directories(absolutePath, error);
	return isFolder(absolutePath);
}

bool Files::isInsideWritableFolder(const std::string& absolutePath) const {
	// Asked before normalizing, which would resolve ".." and hide it.
	if (leadsAstray(absolutePath))
		return false;
	return isBelow(writableFolder_, fs::path(absolutePath).lexically_normal().string());
}

} // namespace engine
