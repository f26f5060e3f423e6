#include "engine/files/ZipArchive.h"

#include <minizip/unzip.h>

#include <algorithm>
#include <limits>

namespace engine {

namespace {

constexpr int kDamaged = -1;

unz_file_info64 infoOf(void* archive) {
	unz_file_info64 info = {};
	if (archive)
		unzGetCurrentFileInfo64(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0);
	return info;
}

} // namespace

ZipArchive::ZipArchive(const std::string& absolutePath) : archive_(unzOpen64(absolutePath.c_str())) {}

ZipArchive::~ZipArchive() {
	closeEntry();
	if (archive_)
		unzClose(archive_);
}

bool ZipArchive::isOpen() const {
	return archive_ != nullptr;
}

bool ZipArchive::firstEntry() {
	closeEntry();
	return archive_ && unzGoToFirstFile(archive_) == UNZ_OK;
}

bool ZipArchive::nextEntry() {
	closeEntry();
	return archive_ && unzGoToNextFile(archive_) == UNZ_OK;
}

std::string ZipArchive::entryName() const {
	std::string name(infoOf(archive_).size_filename, '\0');
	if (!name.empty())
		unzGetCurrentFileInfo64(archive_, nullptr, name.data(), name.size(), nullptr, 0, nullptr, 0);
	return name;
}

std::uint64_t ZipArchive::entrySize() const {
	return infoOf(archive_).uncompressed_size;
}

bool ZipArchive::openEntry(const std::string& password) {
	closeEntry();
	if (!archive_ ||
	    unzOpenCurrentFilePassword(archive_, password.empty() ? nullptr : password.c_str()) != UNZ_OK)
		return false;
	entry_ = Entry::Reading;
	bytesLeft_ = entrySize();
	return true;
}

int ZipArchive::read(void* buffer, std::size_t size) {
	if (entry_ != Entry::Reading)
		return entry_ == Entry::Finished ? 0 : kDamaged;
	if (bytesLeft_ == 0)
		return finishEntry();
	const auto most = static_cast<unsigned>(std::min<std::size_t>(size, std::numeric_limits<int>::max()));
	const int count = unzReadCurrentFile(archive_, buffer, most);
	if (count < 0 || (count == 0 && most > 0))
		return kDamaged;
	bytesLeft_ -= static_cast<std::uint64_t>(count);
	return count;
}

/// The sum over an entry's bytes is compared when it is closed after its last one.
int ZipArchive::finishEntry() {
	const bool isWhole = unzCloseCurrentFile(archive_) == UNZ_OK;
	entry_ = isWhole ? Entry::Finished : Entry::Closed;
	return isWhole ? 0 : kDamaged;
}

void ZipArchive::closeEntry() {
	if (entry_ == Entry::Reading)
		unzCloseCurrentFile(archive_);
	entry_ = Entry::Closed;
}

} // namespace engine
