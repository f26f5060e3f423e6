/*
 * Tests how the language service reads its catalogue and packs, hands out categories and letters,
 * and fills the sprite frame cache. The fixture writes small files into the stage's writable
 * folder; start() then points the search there and fetches the service. Catalogue and pack have to
 * be written before start(), as the tests expect them to be read by the time it returns. Log lines
 * are counted to see how often something was loaded or reported.
 */
#include "app/Edition.h"
#include "app/GameManager.h"
#include "app/LocalizationManager.h"
#include "app/records/LanguageCode.h"
#include "engine/files/Files.h"
#include "engine/render/SpriteFrame.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace {

/// A language service that reads its files from the test's folder.
class Languages : public testing::Test {
protected:
	// A failed ASSERT leaves only this helper; the calling test goes on without the file.
	void write(const std::string& name, const std::string& content) {
		ASSERT_TRUE(Files::get().write(stage.writableFolder() + name, content));
	}
	/// A sheet with one frame.
	void writeSheet(const std::string& base, const std::string& frame) {
		// Picture and plist share their base name, which is what makes them a sheet; the frame is
		// 4 by 4.
		write(base + ".png", image);
		write(base + ".plist", "<plist><dict><key>frames</key><dict><key>" + frame +
		                           "</key><dict><key>width</key><integer>4</integer>"
		                           "<key>height</key><integer>4</integer></dict></dict></dict></plist>");
	}
	// The folder is set first, because the service looks for its files as soon as it is fetched.
	LocalizationManager* start() {
		Files::get().setSearchFolders({stage.writableFolder()});
		return LocalizationManager::getInstance();
	}
	// Counts lines that equal the whole text; a part of a line doesn't match.
	long countOfLog(const std::string& line) const { return std::ranges::count(stage.log, line); }

	// Declared first, so that the stage stands before the picture below is read and outlives the
	// other members.
	Stage stage;
	const std::string code = editionLanguageCode;
	// Read while the fixture is built, before start() narrows the search to the writable folder.
	const std::string image = Files::get().read("res/star_filled.png").value_or("");
};

} // namespace

// Of the two languages only the one with the edition's code may remain. The missing native name
// comes out as empty text, and "LTR" in capitals doesn't count as "ltr".
TEST_F(Languages, TheCatalogueGivesTheEditionsLanguageAlone) {
	write("available_languages.json", R"({"xx": {"en_name": "Other"}, ")" + code +
	                                      R"(": {"en_name": "Mine", "writing_direction": "LTR"}})");
	LocalizationManager* languages = start();
	ASSERT_EQ(languages->languages.size(), 1u);
	const LanguageModal* mine = languages->getCurrentSelectedLangaugeValueModal();
	EXPECT_EQ(mine->code, code);
	EXPECT_EQ(mine->enName, "Mine");
	EXPECT_EQ(mine->nativeName, "");
	EXPECT_FALSE(mine->isLeftToRight) << "only exactly \"ltr\" means left to right";
}

// The pack mixes good entries with a category name and a letter that are numbers, and a list entry
// that is plain text. Each still takes its place in the result, with empty text for what can't be
// read.
TEST_F(Languages, LettersComeInTheirOrderAndReplaceEachOther) {
	write(code + ".json", R"({"language_categories": {"v": "Vowels", "n": 3}, "hello": "Hi", "v": [
		{"letter": "a", "alias": "k_a", "sprite": "a.png", "sound": "a.mp3", "pronounciation": "ah"},
		{"letter": 7}, "no object"]})");
	LocalizationManager* languages = start();
	const auto categories = languages->getAllCategoriesForCurrentLangauge();
	ASSERT_EQ(categories.size(), 2u);
	EXPECT_EQ(categories[0]->key + categories[0]->name, "vVowels");
	EXPECT_EQ(categories[1]->name, "");
	EXPECT_EQ(LocalizationManager::getString("hello"), "Hi");
	// "v" exists in the pack but holds a list, so it gives no text.
	EXPECT_EQ(LocalizationManager::getString("v"), "");

	languages->setCurrentLanguageSelectedCategory("v");
	languages->loadLettersModalForCurrentlySelectedCategory();
	// The second load has to replace the first: 3 letters remain, not 6, while the log has 3 lines
	// from each load, 6 in all.
	languages->loadLettersModalForCurrentlySelectedCategory();
	const auto letters = languages->getLettersModalForCurrentlySelectedCategory();
	ASSERT_EQ(letters.size(), 3u);
	EXPECT_EQ(letters[0]->alias + letters[0]->sprite + letters[0]->sound + letters[0]->pronounciation,
	          "k_aa.pnga.mp3ah");
	EXPECT_EQ(letters[1]->letter + letters[2]->letter, "");
	EXPECT_EQ(countOfLog("----- Pringing Objects ---"), 6);
	EXPECT_EQ(letters[0]->referenceCount(), 2) << "one for the service, one for this list";
}

// No pack exists for "nowhere". The code is saved as the current one all the same, and the
// categories read before stay available. Letters loaded after that come out empty, although the
// old pack lists one under "v".
TEST_F(Languages, AMissingPackKeepsTheOneBefore) {
	write(code + ".json", R"({"language_categories": {"v": "Vowels"}, "v": [{"letter": "a"}]})");
	LocalizationManager* languages = start();
	languages->updateJsonDocuemtForSelectedLangauge("nowhere");
	EXPECT_EQ(GameManager::getInstance()->getCurrentlyLearningLangaugeCodeFromDefaults(), "nowhere");
	EXPECT_EQ(languages->getAllCategoriesForCurrentLangauge().size(), 1u);
	languages->setCurrentLanguageSelectedCategory("v");
	languages->loadLettersModalForCurrentlySelectedCategory();
	EXPECT_TRUE(languages->getLettersModalForCurrentlySelectedCategory().empty());
}

TEST_F(Languages, FilesThatNestWithoutEndAreOnlyUnusable) {
	// Two million levels would exhaust the stack of a parser that calls itself once per level. The
	// catalogue leaves its brackets open, while the pack closes every one, so that only its depth
	// is at fault.
	const std::string open(2'000'000, '[');
	write("available_languages.json", open);
	write(code + ".json", open + std::string(open.size(), ']'));
	EXPECT_TRUE(start()->getAllCategoriesForCurrentLangauge().empty());
	EXPECT_EQ(countOfLog("No Memeber found"), 1);
}

// The catalogue is cut off and the pack was never written. Further loads come upon them again, yet
// each file may be reported only once.
TEST_F(Languages, EachUnusableFileIsToldOnce) {
	write("available_languages.json", "{");
	LocalizationManager* languages = start();
	languages->loadCurrentLocalizedLanguage();
	languages->loadLettersModalForCurrentlySelectedCategory();
	EXPECT_EQ(countOfLog("The language file \"available_languages.json\" is missing or damaged"), 1);
	EXPECT_EQ(countOfLog("The language file \"" + code + ".json\" is missing or damaged"), 1);
}

TEST_F(Languages, ThePickedLetterOutlivesItsList) {
	write(code + ".json", R"({"language_categories": {"v": "Vowels"}, "v": [{"letter": "a"}]})");
	LocalizationManager* languages = start();
	languages->setCurrentLanguageSelectedCategory("v");
	languages->loadLettersModalForCurrentlySelectedCategory();
	// The list returned here is a temporary, and the load below replaces the service's own
	// letters. The game manager therefore has to hold a reference of its own, or the last check
	// would read a freed letter.
	GameManager::getInstance()->setSelectedLetterModal(
		languages->getLettersModalForCurrentlySelectedCategory().front().get());
	languages->loadLettersModalForCurrentlySelectedCategory();
	EXPECT_EQ(GameManager::getInstance()->getSelectedLetterModal()->letter, "a");
}

TEST_F(Languages, OnlyTheSelectedLanguagesSheetsAreLoaded) {
	writeSheet("LanguageAssets/One/letters/one_letters", "one");
	writeSheet("LanguageAssets/Two/letters/two_letters", "two");
	writeSheet("AssetsManager/DravelRemoteAssets/One/letters/more", "downloaded");
	// These pictures have no plist beside them. The empty log at the end shows that they are
	// passed over without complaint.
	for (const char* folder : {"LanguageAssets/Two", "AssetsManager/DravelRemoteAssets/One"})
		write(std::string(folder) + "/letters/lone.png", image);
	// The relative folders used below are looked up under the resource folder, so it moves to
	// where the sheets were written.
	Files::get().setResourceFolder(stage.writableFolder());
	LocalizationManager* languages = start();
	// Both languages' folders can be searched, so only the name that is passed in keeps the other
	// one's frames out.
	Files::get().setSearchFolders({"LanguageAssets/One/letters", "LanguageAssets/Two/letters"});
	for (const char* name : {"One", "Two"}) {
		// No catalogue was written, so the test adds the languages itself.
		languages->languages.push_back(makeRef<LanguageModal>());
		languages->languages.back()->enName = name;
	}
	// Names those of the four frames that the cache holds, in a fixed order with a space after
	// each. One comparison thus shows what was loaded and also what was dropped.
	const auto loaded = [] {
		std::string names;
		for (const char* name : {"one", "two", "downloaded", "newer"})
			if (SpriteFrameCache::get().has(name))
				names += std::string(name) + " ";
		return names;
	};

	// Drops what start() logged about the absent files, so that the last check covers the sheets
	// alone.
	stage.log.clear();
	languages->reloadSpriteFrameCacheForCurrentLanguage("One");
	EXPECT_EQ(loaded(), "one ");
	// Picking the same language twice must neither lose its frames nor log anything.
	for (int i = 0; i < 2; ++i)
		languages->reloadSpriteFrameCacheForCurrentLanguage("Two");
	EXPECT_EQ(loaded(), "two ");
	languages->loadRemoteSpriteFramesToCacheForCurrrentLanguage();
	EXPECT_EQ(loaded(), "two downloaded ");
	// The same file gets a new frame. "downloaded" has to disappear, so the reload may not add to
	// what the file held before.
	writeSheet("AssetsManager/DravelRemoteAssets/One/letters/more", "newer");
	languages->loadRemoteSpriteFramesToCacheForCurrrentLanguage();
	EXPECT_EQ(loaded(), "two newer ");
	EXPECT_TRUE(stage.log.empty()) << stage.log.front();
}

// The shipped and the downloaded sheet both have a frame "ka", so comparing frames tells which
// sheet is in use. The download wins as soon as it is loaded and keeps its place when the language
// is picked again.
TEST_F(Languages, DownloadedFilesAreUsedAtOnce) {
	const std::string folder = "AssetsManager/DravelRemoteAssets/One/";
	const auto loadDownloads = [] {
		LocalizationManager::getInstance()->loadRemoteSpriteFramesToCacheForCurrrentLanguage();
	};
	writeSheet("LanguageAssets/One/letters/shipped", "ka");
	Files::get().setResourceFolder(stage.writableFolder());
	LocalizationManager* languages = start();
	Files::get().setSearchFolders({"LanguageAssets/One/letters"});
	languages->languages.push_back(makeRef<LanguageModal>());
	languages->languages.back()->enName = "One";
	languages->reloadSpriteFrameCacheForCurrentLanguage("One");
	const auto shipped = SpriteFrameCache::get().frame("ka");

	writeSheet(folder + "letters/new", "ka");
	loadDownloads();
	const auto downloaded = SpriteFrameCache::get().frame("ka");
	EXPECT_NE(downloaded, shipped);
	languages->reloadSpriteFrameCacheForCurrentLanguage("One");
	EXPECT_EQ(SpriteFrameCache::get().frame("ka"), downloaded) << "the language was picked again";

	// Nothing changed on disk, yet a second load has to make a new texture, because the name alone
	// doesn't tell whether the content is the same.
	loadDownloads();
	EXPECT_NE(SpriteFrameCache::get().frame("ka")->texture, downloaded->texture) << "it may be a newer file";

	// Only the plist goes. The picture left behind is no sheet by itself, so "ka" falls back to
	// the very frame that was shipped.
	Files::get().remove(stage.writableFolder() + folder + "letters/new.plist");
	loadDownloads();
	EXPECT_EQ(SpriteFrameCache::get().frame("ka"), shipped);
}

TEST(LanguageCodes, NameEveryLanguage) {
	EXPECT_EQ(enum_to_string(LanguageBurmese), "my");
	EXPECT_EQ(enum_to_string(LanguageDrawing), "drawing");
	EXPECT_EQ(enum_to_string(LanguagePunjabi), "pa");
	// 39 and -1 are cast from plain numbers; both are expected to fall back to "en".
	EXPECT_EQ(enum_to_string(static_cast<LanguageCode>(39)), "en");
	EXPECT_EQ(enum_to_string(static_cast<LanguageCode>(-1)), "en");
}
