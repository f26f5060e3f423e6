#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

struct zip;
struct zip_file;

namespace engine {

/// Reads a zip archive entry by entry.
class ZipArchive {
public:
	/// Opens the file at an absolute path; `isOpen` tells whether it is an archive. One whose directory takes
	/// more than 4 MiB isn't opened, nor one with two directories, nor one in the format for more than 65,535
	/// entries or 4 GiB.
	explicit ZipArchive(const std::string& absolutePath);
	~ZipArchive();
	ZipArchive(const ZipArchive&) = delete;
	ZipArchive& operator=(const ZipArchive&) = delete;

	bool isOpen() const { return archive_ != nullptr; }

	/// Moves to the first entry or the next one; false when there is none.
	bool firstEntry();
	bool nextEntry();
	std::string entryName() const;
	std::uint64_t entrySize() const;
	/// Opens the current entry for reading, with a password if it isn't empty. Only stored and deflated
	/// entries can be read: other ways of packing let the packer say how much memory unpacking takes.
	bool openEntry(const std::string& password = {});
	/// Reads up to `size` bytes: how many there were, 0 at the end, below 0 when the entry is damaged.
	int read(void* buffer, std::size_t size);
	void closeEntry();

private:
	bool moveTo(std::uint64_t index);

	zip* archive_ = nullptr;
	zip_file* entry_ = nullptr;
	std::uint64_t index_ = 0;
};

} // namespace engine
