/*
 * Takes the game from a bare object to the running home screen, and passes background and
 * foreground changes on to the director. `launch` works from the screen to the files to the
 * services: the design resolution follows from the frame's size, then the search folders are set,
 * then the managers are fetched, and the home scene runs last. The folders are set in two rounds,
 * because the catalogue that names the languages' folders is itself looked up through the fixed
 * ones. A separate helper tries out reading an archive.
 */
#include "app/Application.h"

#include "app/GameManager.h"
#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/ZipArchive.h"
#include "engine/platform/Platform.h"
#include "engine/platform/RatingPrompt.h"
#include "engine/platform/ShareSheet.h"
#include "engine/scene/Director.h"
#include "engine/updater/AssetRecord.h"
#include "letters/LetterShapes.h"
#include "menus/GameHomeAutomatedScene.h"
#include "tracing/LettersManagerSingleton.h"

#include <algorithm>
#include <memory>
#include <vector>

using engine::Director;
using engine::Files;
using engine::log;
using engine::PlatformKind;

namespace {

constexpr float kPhoneHeight = 450.0f;  // design units
constexpr float kTabletHeight = 600.0f; // design units
constexpr float kDesktopScale = 2.0f;   // pixels a design unit, fewer where the screens wouldn't fit
constexpr engine::Size kSmallestScreen{640.0f, 360.0f}; // design units that the screens need
constexpr float kContentScaleFactor = 2.0f;
constexpr engine::Colour kNightSky{16, 23, 65}; // the upper edge of the background picture

// Sole owner of the game's object: a reference from `initApplication` is good only until the next
// call, which destroys the object behind it.
std::unique_ptr<Application> theApplication;

/// Pixels of the frame that make one design unit.
float designScale(engine::Size frame) {
	// Phones and tablets have a fixed design height, and the width follows from the frame: a
	// phone's 1920 x 900 pixels give 900 / 450 = 2, so 960 x 450 units.
	switch (engine::Platform::get().kind) {
	case PlatformKind::Android:
	case PlatformKind::IPhone:
		return frame.height / kPhoneHeight;
	case PlatformKind::IPad:
		return frame.height / kTabletHeight;
	case PlatformKind::Desktop:
		break;
	}
	// The smallest of the three wins, so that neither side falls below what the screens need. 1920
	// x 1080 gives min(2, 3, 3) = 2, thus 960 x 540 units; 800 x 600 gives min(2, 1.25, 1.67) =
	// 1.25, thus 640 x 480.
	return std::min(
		{kDesktopScale, frame.width / kSmallestScreen.width, frame.height / kSmallestScreen.height});
}

std::vector<std::string> fixedSearchFolders() {
	return {Files::get().writableFolder(),
	        "fonts",
	        "sounds",
	        "music",
	        "res",
	        "Localizations",
	        "tp_iphone5_retina",
	        "dravel_resources",
	        "LanguageAssets/Common_Assets/letters",
	        "LanguageAssets/Common_Assets/sounds",
	        "Localizations/AssetsManager"};
}

/// Reads the open entry to its end; false when it is damaged.
bool readToEnd(engine::ZipArchive& archive) {
	char chunk[1024];
	int size;
	while ((size = archive.read(chunk, sizeof chunk)) > 0) {
	}
	// The loop ends on 0 at the end of the entry and on a negative size when reading fails; the
	// bytes themselves are thrown away.
	return size == 0;
}

} // namespace

Application& initApplication() {
	log("main: the application starts");
	theApplication = std::make_unique<Application>();
	return *theApplication;
}

bool Application::launch() {
	Director& director = Director::get();
	const engine::Size frame = director.frameSize();
	director.setDesignResolution(frame / designScale(frame));
	director.setContentScaleFactor(kContentScaleFactor);
	director.setBackdrop(kNightSky);

	// Has to come before `initializeSingleton`, since the managers load files by bare name while
	// they are being made.
	setupFilesPath();
	setupRatingAndSharing();
	initializeSingleton();
	director.runScene(GameHomeAutomatedScene::createScene());
	return true;
}

void Application::enterBackground() {
	Director::get().pause(); // sounds stop with it, and the settings are written
}

void Application::enterForeground() {
	Director::get().resume();
}

void Application::setupFilesPath() {
	Files& files = Files::get();
	log("Writeable path %s is", files.writableFolder().c_str());
	// Gets the download folder before any search folder is set and before a language file is read;
	// keep it ahead of both.
	engine::AssetRecord::finishMoves(GameManager::getInstance()->getAssetDownloadableStoragePath());
	std::vector<std::string> folders = fixedSearchFolders();
	files.setSearchFolders(folders);

	// Reads the catalogue, which names the languages' own folders.
	LocalizationManager* languages = LocalizationManager::getInstance();
	const std::string remote =
		GameManager::getInstance()->getAssetDownloadableStoragePath() + "DravelRemoteAssets/";
	// Four folders a language, added whether they exist or not. An `enName` of "French" gives
	// "LanguageAssets/French/letters" and its "sounds", then the same two below `remote`. An empty
	// catalogue adds nothing.
	for (const auto& language : languages->getAllAvailableLangauge()) {
		folders.push_back("LanguageAssets/" + language->enName + "/letters");
		folders.push_back("LanguageAssets/" + language->enName + "/sounds");
		folders.push_back(remote + language->enName + "/letters");
		folders.push_back(remote + language->enName + "/sounds/");
	}
	// The list still begins with the fixed folders, so this second call hands over the complete
	// set and not just the additions.
	files.setSearchFolders(folders);
	for (const std::string& folder : folders)
		log("Element with path %s is located ", folder.c_str());
	log("fullName ***** %s --- ", files.fullPath("a_bg.png").c_str());
	// Once more, for the letter images of the folders that are there only now.
	languages->loadCurrentLocalizedLanguage();
}

void Application::setupRatingAndSharing() {
	engine::RatingPrompt::get().setUp();
	engine::ShareSheet::get().setUp();
}

void Application::initializeSingleton() {
	// Fetching an instance makes it if there is none. After `setupFilesPath` the game and
	// localization managers exist already; the sound manager preloads its sounds and starts the
	// music when it is made.
	GameManager::getInstance();
	GameSoundManager::getInstance();
	LocalizationManager::getInstance();
	LettersManagerSingleton::getInstance()->setLetterShapes(letters::linesInLanguage);
}

void Application::unzipTest(const std::string& destinationName, const std::string& sourceFile,
                            const std::string& password) {
	Files& files = Files::get();
	const std::string copy = files.writableFolder() + destinationName;
	// A source that can't be read becomes an empty copy here; only a failed write ends the attempt
	// at this point.
	if (!files.write(copy, files.read(sourceFile).value_or(""))) { // no folder gives way to a file
		log("Failed to copy zip file to writable path");
		return;
	}
	engine::ZipArchive archive(copy);
	if (!archive.isOpen())
		return;
	if (!archive.firstEntry())
		log("Failed to local first file");
	if (!archive.openEntry(password)) {
		log("failed to open zip file");
		return;
	}
	if (!readToEnd(archive))
		log("unzip error! read error!");
	else
		log(files.exists("bg_tran.png") ? "unzip ok!" : "unzip error!");
	archive.closeEntry();
}
