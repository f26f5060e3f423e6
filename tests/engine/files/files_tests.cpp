/*
 * Checks how Files turns names into paths and what it agrees to list, write and remove. The tests
 * build small trees in the stage's writable folder, set search folders on the one shared Files
 * object and then ask it for names. A refusal shows as an empty path, an empty list, nullopt or
 * false, so the tests compare with these instead of waiting for an exception.
 */
#include "engine/files/Files.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using engine::Files;

TEST(Files, SearchFoldersAreAskedInTheirOrder) {
	Stage stage;
	Files& files = Files::get();
	const std::string root = stage.writableFolder();
	files.write(root + "first/a.txt", "first a");
	files.write(root + "second/a.txt", "second a");
	files.write(root + "second/b.txt", "second b");
	files.setSearchFolders({root + "missing", root + "first"});
	files.addSearchFolder(root + "second/");
	// Naming "first" again must not move it behind "second", or a.txt would be read as "second a".
	files.addSearchFolder(root + "first");

	EXPECT_EQ(files.read("a.txt"), "first a");
	EXPECT_EQ(files.read("b.txt"), "second b");
	EXPECT_EQ(files.read(root + "second/a.txt"), "second a");
	EXPECT_EQ(files.read("c.txt"), std::nullopt);
	EXPECT_FALSE(files.exists("")) << "a folder is no file";
	EXPECT_EQ(files.list(root + "second"),
	          (std::vector<std::string>{root + "second/a.txt", root + "second/b.txt"}));
	EXPECT_TRUE(files.list(root + "missing").empty());
}

TEST(Files, ADownloadComesBeforeTheGamesOwnFileAndGoes) {
	Stage stage;
	Files& files = Files::get();
	const std::string download = stage.writableFolder() + "hand.png";
	files.setSearchFolders({stage.writableFolder(), "fonts", "res"});
	const std::string own = files.fullPath("hand.png");
	ASSERT_TRUE(own.ends_with("/res/hand.png")) << own;
	// The second round catches a remembered answer: by then the name has been found in both
	// places, and each write or remove has to change the result again.
	for (int round = 0; round < 2; ++round) {
		files.write(download, "downloaded");
		EXPECT_EQ(files.fullPath("hand.png"), download);
		files.remove(download);
		EXPECT_EQ(files.fullPath("hand.png"), own);
	}
	files.setSearchFolders({"fonts"});
	EXPECT_EQ(files.fullPath("hand.png"), "");
}

TEST(Files, NoNameLeadsOutOfItsFolder) {
	Stage stage;
	Files& files = Files::get();
	const std::string root = stage.writableFolder();
	files.write(root + "secret.txt", "secret");
	files.write(root + "pack/letters/own.txt", "own");
	// The second folder leads back to root, where secret.txt lies, so even the plain name
	// "secret.txt" would be found if it were searched.
	files.setSearchFolders({root + "pack", root + "pack/../"});

	ASSERT_TRUE(files.exists("letters/own.txt"));
	// The name with a zero inside needs its length of 20: 15 for "letters/own.txt", the zero, and
	// 4 for ".png". Cut at the zero, it would name a file that exists.
	const std::string names[] = {"../secret.txt",
	                             "letters/../../secret.txt",
	                             "./../secret.txt",
	                             "secret.txt",
	                             root + "pack/../secret.txt",
	                             std::string("letters/own.txt\0.png", 20),
	                             "/etc/passwd",
	                             "//etc/passwd"};
	for (const std::string& name : names)
		EXPECT_EQ(files.fullPath(name), "") << name;
	EXPECT_TRUE(files.list("/etc").empty());
	EXPECT_TRUE(files.list(root + "pack/../../").empty());
}

TEST(Files, WritesAndRemovesOnlyBelowTheWritableFolder) {
	Stage stage;
	Files& files = Files::get();
	const std::string root = stage.writableFolder();
	// Root ends in a slash. Without it, this path begins with the same letters as the writable
	// folder, yet lies beside it.
	const std::string neighbour = root.substr(0, root.size() - 1) + "-neighbour";
	for (const std::string& path :
	     {neighbour, root + "../letter-tracing-outside", std::string("relative.txt"), root}) {
		EXPECT_FALSE(files.write(path, "x")) << path;
		EXPECT_FALSE(files.remove(path)) << path;
	}
	EXPECT_FALSE(files.remove(root + "."));
	EXPECT_FALSE(files.remove(root + "/"));
	EXPECT_TRUE(files.isFolder(root));

	ASSERT_TRUE(files.write(root + "a/b/c.txt", "x"));
	EXPECT_TRUE(files.remove(root + "a"));
	EXPECT_FALSE(files.isFolder(root + "a"));
	EXPECT_TRUE(files.makeFolders(root + "d/e"));
	EXPECT_TRUE(files.isFolder(root + "d/e/"));
}
