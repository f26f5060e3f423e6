#include "engine/files/Files.h"
#include "engine/files/ZipArchive.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>
#include <zip.h>

#include <cstring>
#include <map>

using engine::Files;
using engine::ZipArchive;

namespace {

using Entries = std::map<std::string, std::string>;

constexpr std::size_t kEntrySize = 46; // of the directory, without the name
constexpr std::size_t kEndSize = 22;

std::string archiveOf(const std::string& path, const Entries& entries, const char* password = nullptr) {
	zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
	for (const auto& [name, content] : entries) {
		zip_source_t* source = zip_source_buffer(archive, content.data(), content.size(), 0);
		const auto index = static_cast<zip_uint64_t>(zip_file_add(archive, name.c_str(), source, 0));
		if (password)
			zip_file_set_encryption(archive, index, ZIP_EM_TRAD_PKWARE, password);
	}
	EXPECT_EQ(zip_close(archive), 0);
	return Files::get().read(path).value_or("");
}

/// The entry's content; nothing when the archive reports damage.
std::optional<std::string> readEntry(ZipArchive& archive, const std::string& password = {}) {
	if (!archive.openEntry(password))
		return std::nullopt;
	std::string content;
	char buffer[100];
	int count = 0;
	while ((count = archive.read(buffer, sizeof buffer)) > 0)
		content.append(buffer, static_cast<std::size_t>(count));
	if (count < 0)
		return std::nullopt;
	EXPECT_EQ(archive.read(buffer, sizeof buffer), 0) << "the end stays the end";
	return content;
}

std::string filling() {
	std::string text;
	for (int i = 0; i < 200; ++i)
		text += std::to_string(i * i) + " ";
	return text;
}

} // namespace

TEST(ZipArchive, ReadsEntryByEntry) {
	Stage stage;
	const std::string path = stage.writableFolder() + "pack.zip";
	const Entries entries = {{"a.txt", "short"}, {"empty", ""}, {"letters/b.txt", filling()}};
	archiveOf(path, entries);

	ZipArchive archive(path);
	ASSERT_TRUE(archive.isOpen());
	Entries found;
	for (bool more = archive.firstEntry(); more; more = archive.nextEntry()) {
		const std::string content = readEntry(archive).value_or("damaged");
		EXPECT_EQ(archive.entrySize(), content.size());
		found[archive.entryName()] = content;
	}
	EXPECT_EQ(found, entries);
}

TEST(ZipArchive, OpensWithTheRightPasswordOnly) {
	Stage stage;
	const std::string path = stage.writableFolder() + "pack.zip";
	archiveOf(path, {{"a.txt", filling()}}, "snow");
	ZipArchive archive(path);
	ASSERT_TRUE(archive.firstEntry());
	EXPECT_EQ(readEntry(archive, "snow"), filling());
	EXPECT_EQ(readEntry(archive, "rain"), std::nullopt);
	EXPECT_EQ(readEntry(archive), std::nullopt);
}

/// Cut off anywhere, or with any byte wrong, an archive gives an entry whole or says that it is damaged.
TEST(ZipArchive, ABrokenArchiveNeverLies) {
	Stage stage;
	const std::string path = stage.writableFolder() + "pack.zip";
	const std::string whole = archiveOf(path, {{"a.txt", filling()}});
	ASSERT_GT(whole.size(), 100u);

	const auto check = [&path](const std::string& bytes, std::size_t at) {
		const std::string broken = path + ".broken";
		FILE* file = std::fopen(broken.c_str(), "wb");
		std::fwrite(bytes.data(), 1, bytes.size(), file);
		std::fclose(file);
		ZipArchive archive(broken);
		if (!archive.firstEntry())
			return;
		archive.entryName();
		const std::optional<std::string> content = readEntry(archive);
		EXPECT_TRUE(!content || *content == filling()) << "byte " << at;
		archive.nextEntry();
	};
	for (std::size_t at = 0; at < whole.size(); ++at) {
		check(whole.substr(0, at), at);
		for (const char flip : {'\x01', '\x80', '\xff'}) {
			std::string bytes = whole;
			bytes[at] = static_cast<char>(bytes[at] ^ flip);
			check(bytes, at);
		}
	}
	EXPECT_FALSE(ZipArchive(stage.writableFolder()).isOpen());
	EXPECT_FALSE(ZipArchive(path + ".none").firstEntry());
}

/// Whoever opens an archive has to read its directory, so one of any size would eat the memory.
TEST(ZipArchive, RefusesAHugeDirectory) {
	Stage stage;
	const std::string path = stage.writableFolder() + "pack.zip";
	const std::string longName(60'000, 'n');
	Entries entries;
	for (int i = 0; i < 80; ++i)
		entries[longName + std::to_string(i)];
	std::string bytes = archiveOf(path, entries);
	EXPECT_FALSE(ZipArchive(path).isOpen());

	// Nor does it help to announce only the first entry.
	const std::uint16_t count[] = {1, 1};
	const auto size = static_cast<std::uint32_t>(kEntrySize + entries.begin()->first.size());
	char* end = bytes.data() + bytes.size() - kEndSize;
	std::memcpy(end + 8, count, sizeof count);
	std::memcpy(end + 12, &size, sizeof size);
	Files::get().write(path, bytes);
	EXPECT_FALSE(ZipArchive(path).isOpen());
}

/// The library would compare them with everything else in the archive, and take any amount of memory for it.
TEST(ZipArchive, RefusesASecondDirectory) {
	Stage stage;
	const std::string path = stage.writableFolder() + "pack.zip";
	const std::string bytes = archiveOf(path, {{"a.txt", "short"}});
	const std::string end = bytes.substr(bytes.size() - kEndSize);
	Files::get().write(path, bytes + std::string(kEndSize, ' '));
	EXPECT_TRUE(ZipArchive(path).isOpen());
	Files::get().write(path, bytes + end);
	EXPECT_FALSE(ZipArchive(path).isOpen());

	// One in the format for large archives, as far from the end as the library looks for it.
	const std::string largeArchive = "PK\6\7" + std::string(16, '\0');
	std::string nowhere = end;
	nowhere[12] = nowhere[16] = 1; // its size and its start
	Files::get().write(path, bytes + largeArchive + nowhere + std::string(65536 - kEndSize, ' ') + end);
	EXPECT_FALSE(ZipArchive(path).isOpen());
}

/// Some ways of packing let the packer say how much memory unpacking takes.
TEST(ZipArchive, UnpacksWhatIsStoredOrDeflatedOnly) {
	Stage stage;
	const std::string path = stage.writableFolder() + "pack.zip";
	archiveOf(path, {{"a.txt", filling()}});
	zip_t* packer = zip_open(path.c_str(), 0, nullptr);
	ASSERT_EQ(zip_set_file_compression(packer, 0, ZIP_CM_BZIP2, 0), 0);
	ASSERT_EQ(zip_close(packer), 0);
	ZipArchive archive(path);
	ASSERT_TRUE(archive.firstEntry());
	EXPECT_EQ(readEntry(archive), std::nullopt);
}
