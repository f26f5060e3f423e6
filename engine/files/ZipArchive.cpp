#include "engine/files/ZipArchive.h"

#include <zip.h>

#include <algorithm>
#include <limits>

namespace engine {

ZipArchive::ZipArchive(const std::string& absolutePath)
	: archive_(zip_open(absolutePath.c_str(), ZIP_RDONLY, nullptr)) {}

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
