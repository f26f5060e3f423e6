#include "engine/files/Files.h"
#include "engine/updater/AssetStorage.h"
#include "engine/updater/Sha256.h"
#include "tests/support/Stage.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <functional>

using engine::AssetRecord;
using engine::Files;
using Contents = std::map<std::string, std::string>; // by path

namespace {

constexpr const char* kBurmese = "project_my.manifest";
constexpr const char* kThai = "project_th.manifest";

int stepsLeft = -1; // changes to the disk until this process ends; below 0 it doesn't

void countStep() {
	if (stepsLeft >= 0 && stepsLeft-- == 0)
		_exit(1);
}

/// Runs something in a process that ends in the middle, before so many changes to the disk. False when it got
/// through.
bool isCutOff(int steps, const std::function<void()>& action) {
	const pid_t child = fork();
	if (child == 0) {
		stepsLeft = steps;
		action();
		_exit(0);
	}
	int status = 0;
	waitpid(child, &status, 0);
	return status != 0;
}

class Storage : public testing::Test {
protected:
	/// Updates one manifest's assets to a version that consists of these files.
	bool install(const std::string& manifestName, const Contents& files) {
		engine::AssetStorage storage(folder, manifestName, {});
		engine::AssetManifest manifest;
		engine::PreparedAssets prepared;
		for (const auto& [path, content] : files) {
			const engine::Asset asset{path, engine::Sha256::of(content), content.size(), false};
			manifest.assets.push_back(asset);
			if (storage.hashInPlace(path) == asset.sha256)
				continue;
			std::ofstream(storage.incomingFile(asset), std::ios::binary) << content;
			prepared[path] = storage.prepare(asset, false);
		}
		return storage.install(manifest, "", prepared);
	}

	/// The files that a player's game would find, and the folders without any.
	Contents stored() const {
		Contents found;
		std::error_code error;
		for (std::filesystem::recursive_directory_iterator entry(folder, error), end; entry != end; ++entry) {
			const std::string path = entry->path().string().substr(folder.size());
			if (path.starts_with('.') || path == "project.manifest")
				continue;
			if (entry->is_regular_file())
				found[path] = Files::get().read(folder + path).value_or("");
			else if (std::filesystem::is_empty(entry->path()))
				found[path] = "an empty folder";
		}
		return found;
	}

	Stage stage;
	std::string folder = stage.writableFolder() + "AssetsManager/";
};

} // namespace

// The changes that an update makes to the disk.

extern "C" int rename(const char* from, const char* to) noexcept {
	countStep();
	return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

extern "C" int unlink(const char* path) noexcept {
	countStep();
	return unlinkat(AT_FDCWD, path, 0);
}

extern "C" int rmdir(const char* path) noexcept {
	countStep();
	return unlinkat(AT_FDCWD, path, AT_REMOVEDIR);
}

extern "C" int mkdir(const char* path, mode_t mode) noexcept {
	countStep();
	return mkdirat(AT_FDCWD, path, mode);
}

TEST_F(Storage, HasOneVersionWheneverTheGameEnds) {
	const Contents before = {{"a", "1"}, {"folder/a", "1"}, {"folder/b", "1"}, {"old/x", "1"}, {"same", "1"}};
	const Contents after = {{"a/b", "2"}, {"folder", "2"}, {"new/deep/x", "2"}, {"same", "1"}};
	const Contents next = {{"a", "3"}, {"folder/a", "3"}};
	int steps = 0;
	int countOfOld = 0;
	for (bool isCut = true; isCut; ++steps) {
		SCOPED_TRACE(steps);
		Files::get().remove(folder);
		ASSERT_TRUE(install(kBurmese, before));
		isCut = isCutOff(steps, [&] { install(kBurmese, after); });
		isCutOff(steps % 5, [&] { AssetRecord::finishMoves(folder); }); // the next launch may end early, too

		EXPECT_TRUE(AssetRecord::finishMoves(folder));
		countOfOld += stored() == before;
		EXPECT_TRUE(stored() == before || stored() == after);
		for (const std::string& path : Files::get().list(folder))
			EXPECT_FALSE(path.starts_with(folder + ".assets.")) << path << " is left over";
		EXPECT_TRUE(install(kBurmese, next));
		EXPECT_TRUE(AssetRecord::finishMoves(folder)); // the launch after it has nothing to do
		EXPECT_EQ(stored(), next);
	}
	EXPECT_GT(countOfOld, 0);
	EXPECT_GT(steps, countOfOld + 10) << "moves and removals that could be cut off";
}

TEST_F(Storage, KeepsEachLanguagesFiles) {
	ASSERT_TRUE(install(kBurmese, {{"my/a", "1"}, {"my/b", "1"}, {"both", "1"}, {"sign", "Burmese"}}));
	ASSERT_TRUE(install(kThai, {{"th/a", "1"}, {"both", "1"}, {"sign", "Thai"}}));
	EXPECT_EQ(stored(),
	          (Contents{{"my/a", "1"}, {"my/b", "1"}, {"both", "1"}, {"th/a", "1"}, {"sign", "Thai"}}));
	const engine::AssetStorage storage(folder, kBurmese, {});
	EXPECT_NE(storage.hashInPlace("sign"), engine::Sha256::of("Burmese"));

	// A file goes with the last manifest that lists it.
	ASSERT_TRUE(install(kBurmese, {{"my/a", "1"}}));
	EXPECT_EQ(stored(), (Contents{{"my/a", "1"}, {"both", "1"}, {"th/a", "1"}, {"sign", "Thai"}}));
	ASSERT_TRUE(install(kThai, {}));
	EXPECT_EQ(stored(), (Contents{{"my/a", "1"}}));
}

TEST_F(Storage, LetsNoLanguageBuryAnothersFiles) {
	ASSERT_TRUE(install(kBurmese, {{"a", "1"}, {"b/c", "1"}}));
	EXPECT_FALSE(install(kThai, {{"a/x", "2"}}));
	EXPECT_FALSE(install(kThai, {{"b", "2"}}));
	EXPECT_EQ(stored(), (Contents{{"a", "1"}, {"b/c", "1"}}));
	EXPECT_TRUE(install(kThai, {{"b/x", "2"}}));
}

/// Whatever a damaged record asks for, the next update takes its place.
TEST_F(Storage, GoesOnAfterADamagedRecord) {
	ASSERT_TRUE(install(kBurmese, {{"a", "1"}}));
	Files::get().makeFolders(folder + ".incoming/folder/deep");
	for (const char* record : {"move .incoming/folder\ta\n", "move .incoming/gone\ta/b/c\n"}) {
		SCOPED_TRACE(record);
		Files::get().write(folder + ".assets", record);
		EXPECT_TRUE(AssetRecord::finishMoves(folder));
	}
	EXPECT_TRUE(install(kBurmese, {{"a", "2"}}));
	EXPECT_EQ(stored(), (Contents{{"a", "2"}}));
}
