#include "engine/files/ZipArchive.h"

#include <zip.h>

#include <algorithm>
#include <fstream>
#include <limits>
#include <string_view>

namespace engine {

namespace {

constexpr std::uint32_t kMostDirectoryBytes = 4 << 20;

// An archive ends with a record that tells where its directory lies, and a comment. The format for large
// archives has another record before that.
constexpr std::string_view kEndMark = "PK\5\6";
constexpr std::string_view kLargeArchiveMark = "PK\6\7";
constexpr std::size_t kEndSize = 22;
constexpr std::size_t kLargeArchiveSize = 20;
constexpr std::size_t kDirectorySizeAt = 12;
constexpr std::size_t kLongestComment = 65535;

std::string lastBytesOf(const std::string& path, std::size_t most) {
	std::ifstream file(path, std::ios::binary | std::ios::ate);
	const std::streamoff size = file ? static_cast<std::streamoff>(file.tellg()) : 0;
	std::string bytes(std::min(most, static_cast<std::size_t>(std::max<std::streamoff>(size, 0))), '\0');
	file.seekg(-static_cast<std::streamoff>(bytes.size()), std::ios::end);
	return file.read(bytes.data(), static_cast<std::streamsize>(bytes.size())) ? bytes : std::string();
}

std::uint32_t numberAt(std::string_view bytes, std::size_t at) {
	std::uint32_t number = 0;
	for (std::size_t i = 4; i-- > 0;)
		number = number << 8 | static_cast<unsigned char>(bytes[at + i]);
	return number;
}

/// The library reads the whole directory when it opens an archive, however few entries that announces. A
/// comment may hold what looks like the last record, and the library may take it for that: each one counts.
bool hasSmallDirectory(const std::string& path) {
	const std::string end = lastBytesOf(path, kLargeArchiveSize + kEndSize + kLongestComment);
	for (std::size_t at = end.find(kEndMark); at != std::string::npos && at + kEndSize <= end.size();
	     at = end.find(kEndMark, at + 1)) {
		const bool isLarge =
			at >= kLargeArchiveSize && end.compare(at - kLargeArchiveSize, 4, kLargeArchiveMark) == 0;
		if (isLarge || numberAt(end, at + kDirectorySizeAt) > kMostDirectoryBytes)
			return false;
	}
	return true;
}

} // namespace

ZipArchive::ZipArchive(const std::string& absolutePath)
	: archive_(hasSmallDirectory(absolutePath) ? zip_open(absolutePath.c_str(), ZIP_RDONLY, nullptr)
                                               : nullptr) {}

ZipArchive::~ZipArchive() {
	closeEntry();
	if (archive_)
		zip_discard(archive_);
}

bool ZipArchive::firstEntry() {
	return moveTo(0);
}

bool ZipArchive::nextEntry() {
	return moveTo(index_ + 1);
}

bool ZipArchive::moveTo(std::uint64_t index) {
	closeEntry();
	if (!archive_ || index >= static_cast<std::uint64_t>(zip_get_num_entries(archive_, 0)))
		return false;
	index_ = index;
	return true;
}

std::string ZipArchive::entryName() const {
	const char* name = archive_ ? zip_get_name(archive_, index_, ZIP_FL_ENC_RAW) : nullptr;
	return name ? name : "";
}

std::uint64_t ZipArchive::entrySize() const {
	zip_stat_t entry;
	const bool isKnown = archive_ && zip_stat_index(archive_, index_, 0, &entry) == 0;
	return isKnown && (entry.valid & ZIP_STAT_SIZE) ? entry.size : 0;
}

bool ZipArchive::openEntry(const std::string& password) {
	closeEntry();
	if (!archive_)
		return false;
	entry_ = password.empty() ? zip_fopen_index(archive_, index_, 0)
	                          : zip_fopen_index_encrypted(archive_, index_, 0, password.c_str());
	return entry_ != nullptr;
}

int ZipArchive::read(void* buffer, std::size_t size) {
	const std::size_t most = std::min<std::size_t>(size, std::numeric_limits<int>::max());
	return entry_ ? static_cast<int>(zip_fread(entry_, buffer, most)) : -1;
}

void ZipArchive::closeEntry() {
	if (entry_)
		zip_fclose(entry_);
	entry_ = nullptr;
}

} // namespace engine
