/*
 * Runs the asset updater against a local HTTP server and a temporary folder, and checks its
 * events, the requests it makes and the files it installs. A test publishes a version on the
 * server, may then replace a document by a faulty one, and steps an updater until an event ends
 * the update. The manifest shipped with the game names the server; the published ones list each
 * asset's hash and size. Downloads and installation go on between the steps, while events reach
 * the listener during them. An update is expected to install as a whole or to leave the old files
 * as they were.
 */
#include "engine/files/Files.h"
#include "engine/updater/AssetUpdater.h"
#include "engine/updater/Sha256.h"
#include "tests/support/HttpServer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>
#include <zip.h>

#include <sys/statvfs.h>

#include <atomic>
#include <filesystem>

using engine::AssetLimits;
using engine::AssetUpdater;
using engine::Files;
using engine::Ref;
using engine::Sha256;
using Code = engine::AssetUpdater::EventCode;
using Codes = std::vector<Code>;
using Contents = std::map<std::string, std::string>; // by path
using Names = std::vector<std::string>;

namespace {

// Short, because the tests with a silent server have to wait this long.
constexpr int kPatience = 1; // seconds

// Takes hash and size as text and escapes nothing, so that a test can write entries that no proper
// manifest would have.
std::string entry(const std::string& path, const std::string& hash, const std::string& size,
                  bool isArchive = false) {
	return "<key>" + path + "</key><dict><key>sha256</key><string>" + hash +
	       "</string><key>size</key><integer>" + size + "</integer><key>archive</key>" +
	       (isArchive ? "<true/>" : "<false/>") + "</dict>";
}

// An entry that matches its content; a path ending in .zip is marked as an archive.
std::string entry(const std::string& path, const std::string& content) {
	return entry(path, Sha256::of(content), std::to_string(content.size()), path.ends_with(".zip"));
}

std::string manifest(int version, const std::string& entries, const std::string& url = {}) {
	return "<plist version=\"1.0\"><dict><key>version</key><integer>" + std::to_string(version) +
	       "</integer><key>url</key><string>" + url + "</string><key>assets</key><dict>" + entries +
	       "</dict></dict></plist>";
}

// The counter makes each stretch of the text different, so a piece that is lost, repeated or
// misplaced changes the hash. Words of equal length give texts of equal size.
std::string longText(const std::string& word) {
	std::string text;
	for (int i = 0; text.size() < 300'000; ++i)
		text += word + std::to_string(i);
	return text;
}

class Updater : public testing::Test {
protected:
	Updater() {
		// The updater is given just the manifest's name, so the folder that ship() writes to has
		// to be among the search folders.
		Files::get().setSearchFolders({stage.writableFolder()});
		ship(manifest(1, "", server.url()));
	}

	void ship(const std::string& text) {
		Files::get().write(stage.writableFolder() + manifestName + ".manifest", text);
	}

	// The version file is a manifest without entries, served apart from the full one. Tests
	// overwrite either of them to make the two disagree.
	void publishManifest(int version, const std::string& entries) {
		server.put(manifestName + ".version", {manifest(version, "")});
		server.put(manifestName + ".manifest", {manifest(version, entries)});
	}
	// Puts sound documents under each path, so a fault has to be put on the server after this
	// call. Assets of earlier versions stay on the server, though the manifest no longer lists
	// them.
	void publish(int version, const Contents& assets) {
		std::string entries;
		for (const auto& [path, content] : assets) {
			entries += entry(path, content);
			server.put(path, {content});
		}
		publishManifest(version, entries);
	}

	std::string archiveOf(const Contents& entries) {
		const std::string path = stage.writableFolder() + "pack.zip";
		zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
		// libzip doesn't copy the buffers and reads them in zip_close(), so the contents must live
		// until then; the caller's map sees to that.
		for (const auto& [name, content] : entries)
			zip_file_add(archive, name.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0),
			             0);
		EXPECT_EQ(zip_close(archive), 0);
		const std::string bytes = Files::get().read(path).value_or("");
		Files::get().remove(path);
		return bytes;
	}

	// Uses the manifest name and storage folder as they are now, so a test that changes them does
	// so first. Progress goes into a list of its own, since the number of those events isn't
	// fixed.
	Ref<AssetUpdater> newUpdater(AssetLimits limits = {.patience = kPatience}) {
		auto updater = AssetUpdater::create(manifestName + ".manifest", storage, limits);
		listener = updater->listener([this](const AssetUpdater::Event& event) {
			if (event.code == Code::Progress)
				percents.push_back(event.percent);
			else
				codes.push_back(event.code);
		});
		engine::EventDispatcher::get().addListener(listener, 1);
		return updater;
	}

	/// Steps until the update has ended; the events but for the progress.
	Codes finish(AssetUpdater& updater) {
		// Clearing comes first: the last code of an earlier run would otherwise count as the end
		// of this one.
		codes.clear();
		percents.clear();
		// The bound makes an update that hangs fail its test after some ten seconds or more
		// instead of blocking the whole run.
		for (int i = 0; i < 10'000 && !hasEnded(); ++i) {
			updater.step(1.0f / 60.0f);
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
		return codes;
	}
	bool hasEnded() const {
		// These four are stages on the way, and any other code counts as the end. A new code for a
		// stage has to be added here, or finish() returns too early.
		return !codes.empty() && codes.back() != Code::NewVersionFound &&
		       codes.back() != Code::AssetUpdated && codes.back() != Code::AssetFailed &&
		       codes.back() != Code::AssetNotUnpacked;
	}
	Codes update() {
		// A new updater each time, so what it knows of earlier updates comes from the disk.
		const Ref<AssetUpdater> updater = newUpdater();
		updater->start();
		return finish(*updater);
	}

	/// Everything in the storage folder but for the updater's own files.
	Contents stored() const {
		Contents files;
		std::error_code error;
		// With an error code, a storage folder that doesn't exist yet gives an empty result
		// instead of an exception.
		for (std::filesystem::recursive_directory_iterator entry(storage, error), end; entry != end;
		     ++entry) {
			const std::string path = entry->path().string().substr(storage.size());
			if (entry->is_regular_file() && !path.starts_with('.') && path != "project.manifest")
				files[path] = Files::get().read(storage + path).value_or("");
		}
		return files;
	}

	// The storage path below is built from the stage, so the stage has to be declared before it.
	Stage stage;
	HttpServer server;
	std::string manifestName = "game";
	std::string storage = stage.writableFolder() + "AssetsManager/";
	Ref<engine::NamedListener> listener;
	Codes codes;
	std::vector<float> percents;
};

std::uint64_t bytesOf(const std::string& folder) {
	std::uint64_t bytes = 0;
	std::error_code error;
	// The updater may add and remove files during the walk, so errors end it or count as 0 bytes
	// instead of throwing.
	for (std::filesystem::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
	     entry.increment(error)) {
		std::error_code isNoFile;
		const std::uintmax_t size = entry->file_size(isNoFile);
		bytes += isNoFile ? 0 : size;
	}
	return bytes;
}

// Atomic, as the updater works on while the test isn't stepping it and may ask for the free space
// from another thread.
std::atomic<bool> isDiskFull = false;

// One failed asset stops the update, and the good ones beside it aren't reported as updated.
const Codes kFailure = {Code::NewVersionFound, Code::AssetFailed, Code::UpdateFailed};

} // namespace

/// Stands in for the system's, and knows of a disk that fills up when a test says so.
extern "C" int statvfs(const char*, struct statvfs* disk) noexcept {
	*disk = {};
	disk->f_frsize = 4096;
	// One block of 4096 bytes when full, otherwise 2^20 of them, which is 4 GiB.
	disk->f_bavail = isDiskFull ? 1 : 1 << 20;
	return 0;
}

TEST(Sha256, HashesInPiecesOfAnyLength) {
	EXPECT_EQ(Sha256::of(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
	EXPECT_EQ(Sha256::of("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
	// These 56 bytes leave no room for the padding and the 8-byte length in a block of 64, so a
	// second block is needed.
	EXPECT_EQ(Sha256::of("abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq"),
	          "248d6a61d20638b8e5c026930c3e6039a33ce45964ff2167f6ecedd419db06c1");
	Sha256 hash;
	const std::string million(1'000'000, 'a');
	// The pieces have 1, 2, 3 and more bytes and begin at 0, 1, 3, 6, so they meet the 64-byte
	// blocks at many different offsets. substr() shortens the last one.
	for (std::size_t begin = 0, size = 1; begin < million.size(); begin += size++)
		hash.add(std::string_view(million).substr(begin, size));
	EXPECT_EQ(hash.finish(), "cdc76e5c9914fb9281a1c7e284d73e67f1809a48a497200e046d39ccc7112cd0");
}

TEST_F(Updater, FetchesOnlyWhatChanged) {
	const std::string letters = archiveOf({{"ka.png", "ka"}, {"more/kha.png", "kha"}});
	// The space and the # have to be escaped in the address but kept in the file's name.
	Contents assets = {{"sounds/a b#.mp3", "one"},
	                   {"sounds/b.mp3", longText("two")},
	                   {"empty", ""},
	                   {"letters/all.zip", letters}};
	publish(2, assets);
	EXPECT_EQ(update(), (Codes{Code::NewVersionFound, Code::AssetUpdated, Code::AssetUpdated,
	                           Code::AssetUpdated, Code::AssetUpdated, Code::UpdateFinished}));
	// The archive is replaced by what it holds, unpacked into the folder where it would lie.
	EXPECT_EQ(stored(), (Contents{{"sounds/a b#.mp3", "one"},
	                              {"sounds/b.mp3", longText("two")},
	                              {"empty", ""},
	                              {"letters/ka.png", "ka"},
	                              {"letters/more/kha.png", "kha"}}));
	EXPECT_EQ(percents.back(), 100.0f);
	// Empties the server's record, so that the next check sees the second update alone.
	server.takeRequests();

	EXPECT_EQ(update(), Codes{Code::AlreadyUpToDate});
	EXPECT_EQ(server.takeRequests(), Names{"game.version"});

	assets["empty"] = "full";
	assets.erase("sounds/a b#.mp3");
	publish(3, assets);
	Files::get().remove(storage + "project.manifest"); // what is in place is known all the same
	EXPECT_EQ(update(), (Codes{Code::NewVersionFound, Code::AssetUpdated, Code::UpdateFinished}));
	// The names are in alphabetical order, not in the order of the requests. The unchanged sound
	// and the archive aren't among them.
	EXPECT_EQ(server.takeRequests(), (Names{"empty", "game.manifest", "game.version"}));
	EXPECT_EQ(stored()["empty"], "full");
	EXPECT_FALSE(stored().contains("sounds/a b#.mp3"));
	EXPECT_EQ(stored()["letters/ka.png"], "ka");
}

TEST_F(Updater, KeepsTheVersionsOfLanguagesApart) {
	publish(7, {{"a", "7"}});
	ASSERT_EQ(update().back(), Code::UpdateFinished);
	manifestName = "other";
	ship(manifest(1, "", server.url()));
	// Version 3 is new for this manifest although the other one is at 7, and installing it leaves
	// the other's file in place.
	publish(3, {{"b", "3"}});
	EXPECT_EQ(update().back(), Code::UpdateFinished);
	EXPECT_EQ(stored(), (Contents{{"a", "7"}, {"b", "3"}}));
	EXPECT_EQ(update(), Codes{Code::AlreadyUpToDate});
}

TEST_F(Updater, LeavesOutWhatShipsWithTheGame) {
	publish(2, {{"here.png", "here"}, {"new.png", "new"}});
	// Same path and hash as the published entry, so the file in the game serves and isn't fetched.
	ship(manifest(1, entry("here.png", "here"), server.url()));
	EXPECT_EQ(update().back(), Code::UpdateFinished);
	EXPECT_EQ(stored(), (Contents{{"new.png", "new"}}));
}

TEST_F(Updater, GoesOnAfterABreak) {
	const std::string text = longText("half");
	publish(2, {{"a.bin", text}});
	// Replaces the sound document that publish() has just put there; the manifest still describes
	// the full text.
	server.put("a.bin", {.content = text, .cutAfter = 100'000});
	const Ref<AssetUpdater> updater = newUpdater();
	updater->start();
	EXPECT_EQ(finish(*updater), kFailure);
	EXPECT_TRUE(stored().empty());
	server.takeRequests();

	server.put("a.bin", {text});
	updater->downloadFailedAssets();
	EXPECT_EQ(finish(*updater), (Codes{Code::AssetUpdated, Code::UpdateFinished}));
	// The retry asks for the missing part alone and for no manifest, so the first 100,000 bytes
	// were kept, outside of what stored() shows.
	EXPECT_EQ(server.takeRequests(), Names{"a.bin from 100000"});
	EXPECT_EQ(stored()["a.bin"], text);
}

TEST_F(Updater, GoesOnWithAServerThatKnowsNoRanges) {
	const std::string text = longText("half");
	publish(2, {{"a.bin", text}});
	server.put("a.bin", {.content = text, .cutAfter = 100'000});
	update();
	// The server now answers with the whole file, which must replace the 100,000 bytes kept from
	// before and not be added to them.
	server.put("a.bin", {.content = text, .servesRanges = false});
	EXPECT_EQ(update().back(), Code::UpdateFinished);
	EXPECT_EQ(stored()["a.bin"], text);
}

TEST_F(Updater, KeepsTheAssetsInPlaceWhileOneFails) {
	const std::string next = longText("next");
	const std::string other = longText("othr");
	// Among these, "damaged" has the right size, so the hash alone gives it away. "sent on" leads
	// to a document with the right content and would succeed if the redirect were followed.
	const std::map<std::string, HttpServer::Document> faults = {
		{"missing", {"", 404}},
		{"damaged", {other}},
		{"too long", {next + "!"}},
		{"too short", {next.substr(1)}},
		{"cut off", {.content = next, .cutAfter = 5}},
		{"silent", {.content = next, .cutAfter = 5, .fallsSilent = true}},
		{"sent on", {.content = next, .status = 302, .header = "Location: " + server.url() + "good.png"}},
	};
	const Contents before = {{"a.png", "before"}, {"b.png", "before"}};
	publish(2, before);
	ASSERT_EQ(update().back(), Code::UpdateFinished);
	for (const auto& [name, fault] : faults) {
		SCOPED_TRACE(name);
		// Published anew in each round, which also repairs what the round before has broken.
		publish(3, {{"a.png", next}, {"b.png", "after"}, {"good.png", next}});
		server.put("a.png", fault);
		EXPECT_EQ(update(), kFailure);
		EXPECT_EQ(stored(), before);
	}
	// What went wrong leaves nothing behind that could stand in the way.
	server.put("a.png", {next});
	const Ref<AssetUpdater> updater = newUpdater();
	updater->start();
	// What the faults left may spoil the first attempt, so this retries until an update no longer
	// fails.
	while (finish(*updater).back() == Code::UpdateFailed)
		updater->downloadFailedAssets();
	EXPECT_EQ(stored(), (Contents{{"a.png", next}, {"b.png", "after"}, {"good.png", next}}));
}

TEST_F(Updater, TakesNoMixtureOfTwoVersions) {
	publish(2, {{"a.bin", longText("old")}});
	server.put("a.bin", {.content = longText("old"), .cutAfter = 100'000});
	const Ref<AssetUpdater> updater = newUpdater();
	updater->start();
	ASSERT_EQ(finish(*updater), kFailure);

	publish(3, {{"a.bin", longText("new")}});
	updater->downloadFailedAssets();
	// The retry still goes by the old manifest. Old and new text have the same size, so it takes
	// the hash to tell that the file isn't the one listed.
	EXPECT_EQ(finish(*updater), (Codes{Code::AssetFailed, Code::UpdateFailed}));
	EXPECT_TRUE(stored().empty());
	updater
		->downloadFailedAssets(); // begins with the manifest, as what has come isn't what the last one says
	EXPECT_EQ(finish(*updater).back(), Code::UpdateFinished);
	EXPECT_EQ(stored()["a.bin"], longText("new"));
}

TEST_F(Updater, TellsWhatIsWrongWithTheManifest) {
	// "a path for a hash" below puts "../" in place of the first three digits, which keeps the
	// length at 64, so checking the length wouldn't be enough.
	const std::string hash = Sha256::of("x");
	const std::map<std::string, std::string> entries = {
		{"above", entry("../x.png", "x")},
		{"above, later", entry("a/../../x.png", "x")},
		{"absolute", entry("/tmp/x.png", "x")},
		{"the updater's own files", entry(".assets", "x")},
		{"a manifest with another server", entry("game.manifest", "x")},
		{"a backslash", entry("..\\x.png", "x")},
		{"a line break", entry("a\n- b", "x")},
		{"no name", entry("a/", "x")},
		{"a file below a file", entry("good.png/x", "x")},
		{"no hash", entry("x.png", "", "1")},
		{"a path for a hash", entry("x.png", "../" + hash.substr(3), "1")},
		{"a size below 0", entry("x.png", hash, "-1")},
		{"an endless size", entry("x.png", hash, "1e300")},
	};
	for (const auto& [name, dangerous] : entries) {
		SCOPED_TRACE(name);
		// The good entry comes along to show that a single bad one makes the whole manifest
		// unusable.
		publishManifest(2, entry("good.png", "good") + dangerous);
		EXPECT_EQ(update(), (Codes{Code::NewVersionFound, Code::ManifestNotUnderstood}));
	}
	server.put("game.version", {"<html>Please log in</html>"});
	// No new version is announced here, as the version file itself can't be read.
	EXPECT_EQ(update(), Codes{Code::ManifestNotUnderstood});
	publishManifest(2, "");
	// The version file now promises 3 while the manifest still says 2.
	server.put("game.version", {manifest(3, "")});
	EXPECT_EQ(update(), (Codes{Code::NewVersionFound, Code::ManifestNotDownloaded}))
		<< "the manifest is of version 2";
	server.remove("game.manifest");
	EXPECT_EQ(update(), (Codes{Code::NewVersionFound, Code::ManifestNotDownloaded}));
	ship(manifest(1, "", "http://127.0.0.1:1/"));
	EXPECT_EQ(update(), Codes{Code::ManifestNotDownloaded}) << "nobody listens there";
	EXPECT_TRUE(stored().empty());
}

TEST_F(Updater, NeedsAManifestThatNamesAServer) {
	ship(manifest(1, ""));
	// A manifest without a server's address counts as none at all.
	EXPECT_FALSE(newUpdater()->hasLocalManifest());
	EXPECT_EQ(update(), Codes{Code::NoLocalManifest});
}

TEST_F(Updater, FetchesNothingWithoutAWritableFolder) {
	publish(2, {{"a", "1"}});
	storage = "AssetsManager/";
	// From here the relative storage path leads to a folder that exists and can be written to. The
	// refusal therefore has to come from the empty writable folder, before the server is asked for
	// anything.
	std::filesystem::current_path(stage.writableFolder());
	std::filesystem::create_directories(storage + ".incoming/game.manifest");
	Files::get().setResourceFolder(stage.writableFolder());
	Files::get().setWritableFolder("");
	EXPECT_EQ(update(), Codes{Code::ManifestNotDownloaded});
	EXPECT_EQ(server.takeRequests(), Names());
}

/// Whoever waits for the assets learns that they can't be had.
TEST_F(Updater, AsksOnlySafeServers) {
	// Two of these begin like the local address but have assets.invalid as their host: in one the
	// number is part of the host's name, in the other it is a user name before the @.
	for (const std::string url :
	     {"file:///etc/", "ftp://127.0.0.1/", "http://assets.invalid/", "http://127.0.0.1.assets.invalid/",
	      "http://127.0.0.1@assets.invalid/", "http://localhost/", "assets.invalid/"}) {
		SCOPED_TRACE(url);
		ship(manifest(1, "", url));
		EXPECT_EQ(update(), Codes{Code::ManifestNotDownloaded});
		// The event alone would also come from a failed connection; the log shows that the address
		// was refused.
		EXPECT_TRUE(stage.hasLogged(url + "game.version\" is no HTTPS address"));
	}
}

TEST_F(Updater, UnpacksNoDangerousArchive) {
	const std::string bomb = archiveOf({{"zeros", std::string(3'000'000, '\0')}});
	ASSERT_LT(bomb.size(), 10'000u);
	std::string damaged = archiveOf({{"a", longText("a")}});
	// One bit is flipped before the archive is published, so its hash and size match the manifest
	// and the fault shows up in unpacking. That is why AssetNotUnpacked is expected below, not
	// AssetFailed.
	damaged[damaged.size() / 2] ^= 1;
	const std::map<std::string, std::string> archives = {
		{"above", archiveOf({{"a", "a"}, {"../../x", "x"}})},
		{"absolute", archiveOf({{"/tmp/letter-tracing-x", "x"}})},
		{"a manifest", archiveOf({{"project.manifest", "x"}})},
		{"too large", bomb},
		{"damaged", damaged},
		{"no archive", "no archive"},
	};
	publish(2, {{"letters/a", "before"}});
	ASSERT_EQ(update().back(), Code::UpdateFinished);
	for (const auto& [name, archive] : archives) {
		SCOPED_TRACE(name);
		publish(3, {{"letters/all.zip", archive}, {"letters/a", "after"}});
		// The 3,000,000 zeros fit the limit as a download of under 10,000 bytes, but not unpacked.
		const Ref<AssetUpdater> updater = newUpdater({.storageBytes = 1'000'000, .patience = kPatience});
		updater->start();
		EXPECT_EQ(finish(*updater),
		          (Codes{Code::NewVersionFound, Code::AssetNotUnpacked, Code::UpdateFailed}));
		EXPECT_EQ(stored(), (Contents{{"letters/a", "before"}}));
	}
	EXPECT_FALSE(std::filesystem::exists("/tmp/letter-tracing-x"));
}

TEST_F(Updater, FetchesNothingThatHasNoRoom) {
	publish(2, {{"a.bin", longText("large")}});
	// The file has over 300,000 bytes, three times the first limit. The second asks for the
	// largest reserve there is, and adding a file's size to that would wrap round to a small
	// number.
	for (const AssetLimits& limits : {AssetLimits{.storageBytes = 100'000, .patience = kPatience},
	                                  AssetLimits{.reserveBytes = UINT64_MAX, .patience = kPatience}}) {
		const Ref<AssetUpdater> updater = newUpdater(limits);
		updater->start();
		EXPECT_EQ(finish(*updater), kFailure);
		// The asset itself isn't requested, so the room is checked before the download.
		EXPECT_EQ(server.takeRequests(), (Names{"game.manifest", "game.version"}));
	}
}

/// An unfinished download would stay there, and the settings couldn't be saved any more.
TEST_F(Updater, MakesRoomWhenTheDiskFillsUp) {
	publish(2, {{"a.bin", longText("large")}});
	server.put("a.bin", {.content = longText("large"), .cutAfter = 200'000, .fallsSilent = true});
	// With this much patience the failure can't be put down to the silent server.
	const Ref<AssetUpdater> updater = newUpdater({.patience = 100});
	updater->start();
	// Waits until part of the file is on the disk, so that there is something to clear away.
	while (bytesOf(storage) < 100'000)
		updater->step(1.0f / 60.0f);
	isDiskFull = true;
	EXPECT_EQ(finish(*updater).back(), Code::UpdateFailed);
	EXPECT_LT(bytesOf(storage), 1'000u);

	// The flag is shared by the whole test program and has to be reset for the tests that follow.
	isDiskFull = false;
	server.put("a.bin", {longText("large")});
	EXPECT_EQ(update().back(), Code::UpdateFinished);
}

TEST_F(Updater, RefusesAnArchiveThatClashes) {
	publish(2, {{"letters/a", "before"}});
	ASSERT_EQ(update().back(), Code::UpdateFinished);
	// Archives unpack beside themselves: "a" in letters/all.zip becomes letters/a, the path that
	// another asset claims. Both sides of a clash fail, hence two AssetFailed.
	const std::map<std::string, Contents> clashes = {
		{"the same file", {{"letters/all.zip", archiveOf({{"a", "x"}})}, {"letters/a", "after"}}},
		{"a file below a file", {{"letters/all.zip", archiveOf({{"a/b", "x"}})}, {"letters/a", "after"}}},
		{"two archives",
	     {{"letters/1.zip", archiveOf({{"a", "x"}})}, {"letters/2.zip", archiveOf({{"a", "y"}})}}},
	};
	for (const auto& [name, assets] : clashes) {
		SCOPED_TRACE(name);
		publish(3, assets);
		EXPECT_EQ(update(),
		          (Codes{Code::NewVersionFound, Code::AssetFailed, Code::AssetFailed, Code::UpdateFailed}));
		EXPECT_EQ(stored(), (Contents{{"letters/a", "before"}}));
	}
	// A file may turn into a folder from one version to the next, as the old file goes with its
	// version.
	publish(4, {{"letters/a/b", "folder"}});
	EXPECT_EQ(update().back(), Code::UpdateFinished);
	EXPECT_EQ(stored(), (Contents{{"letters/a/b", "folder"}}));
}

/// Archives that fit one by one may not fit together.
TEST_F(Updater, CountsWhatArchivesHold) {
	Contents assets;
	for (const std::string name : {"a", "b", "c"})
		assets[name + ".zip"] = archiveOf({{name, std::string(300'000, '\0')}});
	publish(2, assets);
	// Two archives unpack to 600,000 bytes and fit; the third would make it 900,000. What the
	// others unpacked has to be gone afterwards, too.
	const Ref<AssetUpdater> updater = newUpdater({.storageBytes = 800'000, .patience = kPatience});
	updater->start();
	EXPECT_EQ(finish(*updater), (Codes{Code::NewVersionFound, Code::AssetNotUnpacked, Code::UpdateFailed}));
	EXPECT_LT(bytesOf(storage), 10'000u);
}

/// Files that are there don't wait for the next picture.
TEST_F(Updater, FetchesManySmallFilesBetweenFewSteps) {
	Contents assets;
	for (int i = 0; i < 200; ++i)
		assets["sounds/" + std::to_string(i)] = std::to_string(i);
	publish(2, assets);
	const Ref<AssetUpdater> updater = newUpdater();
	updater->start();
	updater->step(1.0f / 60.0f);
	// The project manifest appears without a further step, so fetching and installing don't depend
	// on the game's loop. The events wait for finish().
	while (!std::filesystem::exists(storage + "project.manifest"))
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
	EXPECT_EQ(stored(), assets);
	EXPECT_EQ(finish(*updater).back(), Code::UpdateFinished);
}

TEST_F(Updater, MayBeGivenUpAtAnyMoment) {
	publish(2, {{"a.zip", archiveOf({{"a", longText("a")}})}, {"b.bin", longText("b")}});
	// Gives up after 0, 3, 6 and up to 57 steps, to meet the updater at different stages. Each
	// round's reference ends with the round.
	for (int steps = 0; steps < 60; steps += 3) {
		const Ref<AssetUpdater> updater = newUpdater();
		updater->start();
		for (int i = 0; i < steps; ++i) {
			updater->step(1.0f / 60.0f);
			std::this_thread::sleep_for(std::chrono::microseconds(200));
		}
	}
	Ref<AssetUpdater> updater = newUpdater();
	// Releases the updater from within its own step(), which has to finish without it. The
	// listener refers to a local variable and is therefore removed before the test ends.
	const auto last = updater->listener([&updater](const AssetUpdater::Event&) { updater = nullptr; });
	engine::EventDispatcher::get().addListener(last, 2);
	updater->start();
	while (updater)
		updater->step(1.0f / 60.0f);
	engine::EventDispatcher::get().removeListener(last.get());
	// With the storage gone, the last update has to fetch and install everything, whatever the
	// abandoned ones left behind.
	Files::get().remove(storage);
	EXPECT_EQ(update().back(), Code::UpdateFinished);
}
