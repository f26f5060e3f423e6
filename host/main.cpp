#include "app/Application.h"
#include "app/Edition.h"
#include "app/LocalizationManager.h"
#include "app/records/LanguageModal.h"
#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Director.h"
#include "host/DesktopServices.h"
#include "host/Options.h"
#include "host/Play.h"
#include "host/Window.h"

#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

using engine::Director;
using engine::Files;
using engine::Size;

namespace {

/// The resources lie beside the program: in the build folder, or where an installed one has them. Empty, with
/// a log line, when they are in neither place.
std::string resourceFolder() {
	char* base = SDL_GetBasePath();
	const std::filesystem::path program = base ? base : "./";
	SDL_free(base);
	const std::string installed = (program / "../share/letter-tracing").lexically_normal();
	const std::string built = (program / "../resources").lexically_normal();
	std::error_code unknown;
	for (const std::string& folder : {installed, built})
		if (std::filesystem::is_directory(folder, unknown))
			return folder;
	engine::log("The game's pictures and sounds are missing: there is neither a folder \"%s\" nor \"%s\"",
	            installed.c_str(), built.c_str());
	return "";
}

/// Empty when the desktop has no place for it.
std::string usualDataFolder() {
	// SDL takes an empty name for the root of all folders.
	for (const char* variable : {"XDG_DATA_HOME", "HOME"})
		if (const char* folder = std::getenv(variable); folder && !*folder)
			::unsetenv(variable);
	char* path = SDL_GetPrefPath("", "letter-tracing");
	const std::string folder = path ? path : "";
	SDL_free(path);
	return folder;
}

/// A folder that the player has named has to be of use; without the usual one the game plays on all the same.
bool setUpDataFolder(const std::string& wanted) {
	Files& files = Files::get();
	files.setWritableFolder(wanted.empty() ? usualDataFolder() : wanted);
	const std::string folder = files.writableFolder();
	const bool exists = !folder.empty() && files.makeFolders(folder);
	if (exists && (wanted.empty() || ::access(folder.c_str(), W_OK) == 0))
		return true;
	if (!wanted.empty()) {
		engine::log("Nothing can be kept in the folder \"%s\"", folder.c_str());
		return false;
	}
	engine::log("There is no folder for the settings: the game plays on without saving them");
	files.setWritableFolder("");
	return true;
}

bool setUpFiles(const host::Options& options) {
	const std::string resources = resourceFolder();
	Files::get().setResourceFolder(resources);
	return !resources.empty() && setUpDataFolder(options.dataFolder);
}

/// Closing the terminal from which the game was started ends it as a request to end does, unless it was told
/// at its start to outlive the terminal.
void endWithTheTerminal() {
	if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN)
		std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
}

/// Whatever holds graphics goes before the graphics do.
void closeGame() {
	Director::get().shutDown();
	engine::Settings::get().flush();
	if (!engine::Audio::get().closeDevice())
		std::_Exit(0); // all is saved, and SDL can't be closed
	engine::SpriteFrameCache::get().clear();
	engine::TextureCache::get().clear();
}

/// Where the edition that is played can be rated.
std::string storePage() {
	const LanguageModal* language =
		LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	return language ? storePageOf(*language) : "";
}

int run(const host::Options& options) {
	if (!setUpFiles(options))
		return 1;
	engine::Platform::get().kind = options.platform;
	Application& application = initApplication();
	const auto window = host::Window::open("Letter Tracing", options.frame, host::Window::Place::Desktop,
	                                       application.graphicsFormat());
	if (!window)
		return 1;
	window->setIcon(Files::get().fullPath("letter-tracing.png"));
	Director::get().setFrameSize(window->frame());
	host::silenceAlsa();
	engine::Audio::get().openDevice();
	host::installDesktopServices(storePage);

	engine::Renderer renderer;
	application.launch();
	host::play(application, *window, renderer);
	closeGame();
	return 0;
}

} // namespace

int main(int argc, char* argv[]) {
	std::string error;
	const std::optional<host::Options> options = host::readOptions({argv + 1, argv + argc}, error);
	if (!options) {
		std::fprintf(stderr, "letter-tracing: \"%s\" is not understood\n\n%s", error.c_str(), host::kHelp);
		return 2;
	}
	if (options->help) {
		std::fputs(host::kHelp, stdout);
		return 0;
	}
	// The game goes on when the terminal that reads its log, or a server, hangs up.
	std::signal(SIGPIPE, SIG_IGN);
	endWithTheTerminal();
	const int status = run(*options);
	SDL_Quit();
	return status;
}
