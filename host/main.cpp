#include "app/Application.h"
#include "app/Edition.h"
#include "app/LocalizationManager.h"
#include "app/records/LanguageModal.h"
#include "engine/audio/Audio.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Director.h"
#include "host/DesktopServices.h"
#include "host/Folders.h"
#include "host/Options.h"
#include "host/Play.h"
#include "host/Window.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>

using engine::Director;
using engine::Files;

namespace {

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
	if (!host::setUpFolders(options.dataFolder))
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
