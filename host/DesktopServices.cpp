/*
 * Fills hooks of the engine's platform, share and rating singletons with functions that go through
 * SDL to the browser and the clipboard. Each of these paths first checks that it has a web
 * address, and a refusal or an SDL error ends in the log. Apart from the hooks, ALSA's error
 * output can be turned off, which has to come before the sound device is opened.
 */
#include "host/DesktopServices.h"

#include "engine/core/Log.h"
#include "engine/platform/Platform.h"
#include "engine/platform/RatingPrompt.h"
#include "engine/platform/ShareSheet.h"

#include <SDL.h>

namespace host {

namespace {

bool isWebAddress(const std::string& address) {
	return address.starts_with("https://") || address.starts_with("http://");
}

bool openInBrowser(const std::string& address) {
	if (!isWebAddress(address)) {
		engine::log("\"%s\" is no web address: nothing is opened", address.c_str());
		return false;
	}
	if (SDL_OpenURL(address.c_str()) == 0)
		return true;
	engine::log("%s can't be opened: %s", address.c_str(), SDL_GetError());
	return false;
}

void copyToClipboard(const engine::ShareRequest& request) {
	if (!isWebAddress(request.link))
		engine::log("Sharing: this build has no store page to share");
	else if (SDL_SetClipboardText((request.text + "\n" + request.link).c_str()) == 0)
		engine::log("Sharing: %s lies in the clipboard, to be pasted into a message", request.link.c_str());
	else
		engine::log("Sharing: %s can't be copied: %s", request.link.c_str(), SDL_GetError());
}

void ignoreAlsaError(const char* /*file*/, int /*line*/, const char* /*function*/, int /*error*/,
                     const char* /*format*/, ...) {}

} // namespace

void silenceAlsa() {
	using Handler = void (*)(const char*, int, const char*, int, const char*, ...);
	// The library is loaded at run time, so a system without it just skips this. It stays loaded,
	// because the handler is kept inside it.
	void* alsa = SDL_LoadObject("libasound.so.2");
	if (!alsa)
		return;
	const auto setHandler =
		reinterpret_cast<int (*)(Handler)>(SDL_LoadFunction(alsa, "snd_lib_error_set_handler"));
	if (setHandler)
		setHandler(ignoreAlsaError);
}

void installDesktopServices(std::function<std::string()> storePage) {
	engine::Platform::get().openUrl = openInBrowser;
	engine::ShareSheet::get().onShare = copyToClipboard;
	engine::RatingPrompt::get().onShow = [storePage = std::move(storePage)](bool forced) {
		if (!forced)
			return; // a browser must not open while a child plays
		// Asked anew at each forced prompt, so that a page that changes during the game is the one
		// opened.
		const std::string page = storePage();
		if (isWebAddress(page))
			openInBrowser(page);
		else
			engine::log("Rating: this build has no store page to rate the game on");
	};
}

} // namespace host
