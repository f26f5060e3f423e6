#include "engine/files/ZipArchive.h"

#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <limits>
#include <string_view>

namespace engine {

namespace {

constexpr std::uint64_t kMostDirectoryBytes = 4 << 20;

// An archive ends with a record that tells where its directory lies, and a comment. The format for large
// archives has another record before that.
constexpr std::string_view kEndMark = "PK\5\6";
constexpr std::string_view kLargeArchiveMark = "PK\6\7";
constexpr std::size_t kEndSize = 22;
constexpr std::size_t kLargeArchiveSize = 20;
constexpr std::size_t kDirectorySizeAt = 12;
constexpr std::size_t kDirectoryStartAt = 16;
constexpr std::size_t kLongestComment = 65536; // the library looks one byte further than the format goes

// Each entry of the directory ends with three texts, whose lengths stand before them.
constexpr std::string_view kEntryMark = "PK\1\2";
constexpr std::size_t kEntrySize = 46; // without the texts
constexpr std::size_t kTextLengthsAt = 28;

std::uint32_t numberAt(std::string_view bytes, std::size_t at, std::size_t size = 4) {
	std::uint32_t number = 0;
	for (std::size_t i = size; i-- > 0;)
		number = number << 8 | static_cast<unsigned char>(bytes[at + i]);
	return number;
}

std::string bytesAt(std::ifstream& file, std::uint64_t start, std::size_t most) {
	std::string bytes(most, '\0');
	file.clear();
	file.seekg(static_cast<std::streamoff>(start));
	file.read(bytes.data(), static_cast<std::streamsize>(most));
	bytes.resize(static_cast<std::size_t>(file.gcount()));
	return bytes;
}

/// Measures the entries that follow each other, and soon stops beyond the limit.
std::uint64_t directorySize(std::ifstream& file, std::uint64_t start) {
	std::uint64_t size = 0;
	while (size <= kMostDirectoryBytes) {
		const std::string entry = bytesAt(file, start + size, kEntrySize);
		if (entry.size() < kEntrySize || !entry.starts_with(kEntryMark))
			break;
		size += kEntrySize;
		for (const std::size_t text : {0, 2, 4})
			size += numberAt(entry, kTextLengthsAt + text, 2);
	}
	return size;
}

/// The library reads on as long as there are entries, whatever size is announced. A comment may hold what
/// looks like the last record, too: if that names a second directory, the library compares both with the rest
/// of the archive, and an archive of 3 MB can take 8 GB of memory.
bool hasOneSmallDirectory(const std::string& path) {
	std::error_code error;
	const std::uint64_t size = std::filesystem::file_size(path, error);
	if (error)
		return false;
	std::ifstream file(path, std::ios::binary);
	const std::size_t endSize = std::min<std::uint64_t>(size, kLargeArchiveSize + kEndSize + kLongestComment);
	const std::string end = bytesAt(file, size - endSize, endSize);
	int directories = 0;
	for (std::size_t at = end.find(kEndMark); at != std::string::npos && at + kEndSize <= end.size();
	     at = end.find(kEndMark, at + 1)) {
		const bool isLarge =
			at >= kLargeArchiveSize && end.compare(at - kLargeArchiveSize, 4, kLargeArchiveMark) == 0;
		const std::uint64_t directory = directorySize(file, numberAt(end, at + kDirectoryStartAt));
		if (directory > 0 || numberAt(end, at + kDirectorySizeAt) == 0)
			++directories;
		if (isLarge || directory > kMostDirectoryBytes || directories > 1)
			return false;
	}
	return directories == 1;
}

/// What the directory tells of an entry: a stored one of no size when there is none.
zip_stat_t entryAt(zip* archive, std::uint64_t index) {
	zip_stat_t entry;
	zip_stat_init(&entry);
	if (archive)
		zip_stat_index(archive, index, 0, &entry);
	return entry;
}

} // namespace

ZipArchive::ZipArchive(const std::string& absolutePath)
	: archive_(hasOneSmallDirectory(absolutePath) ? zip_open(absolutePath.c_str(), ZIP_RDONLY, nullptr)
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
	return entryAt(archive_, index_).size;
}

bool ZipArchive::openEntry(const std::string& password) {
	closeEntry();
	const std::uint16_t packing = entryAt(archive_, index_).comp_method;
	if (!archive_ || (packing != ZIP_CM_STORE && packing != ZIP_CM_DEFLATE))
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
