#include "host/Folders.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <SDL.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

namespace host {

using engine::Files;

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

} // namespace

bool setUpFolders(const std::string& dataFolder) {
	const std::string resources = resourceFolder();
	Files::get().setResourceFolder(resources);
	return !resources.empty() && setUpDataFolder(dataFolder);
}

} // namespace host
