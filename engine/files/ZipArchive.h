#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

namespace engine {

/// Reads a zip archive entry by entry.
class ZipArchive {
public:
	/// Opens the file at an absolute path; `isOpen` tells whether it is an archive.
	explicit ZipArchive(const std::string& absolutePath);
	~ZipArchive();
	ZipArchive(const ZipArchive&) = delete;
	ZipArchive& operator=(const ZipArchive&) = delete;

	bool isOpen() const;

	/// Moves to the first entry or the next one; false when there is none.
	bool firstEntry();
	bool nextEntry();
	std::string entryName() const;
	std::uint64_t entrySize() const;
	/// Opens the current entry for reading, with a password if it isn't empty.
	bool openEntry(const std::string& password = {});
	/// Reads up to `size` bytes: how many there were, 0 at the end, below 0 when the entry is damaged.
	int read(void* buffer, std::size_t size);
	void closeEntry();

private:
	enum class Entry { Closed, Reading, Finished };
	int finishEntry();

	void* archive_ = nullptr;
	Entry entry_ = Entry::Closed;
	std::uint64_t bytesLeft_ = 0; // of the current entry, by what the archive says
};

} // namespace engine
