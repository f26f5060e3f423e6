/*
 * Passes set-up and share requests on to the host's functions; without `onShare` only the link is
 * logged.
 */
#include "engine/platform/ShareSheet.h"

#include "engine/core/Log.h"

namespace engine {

ShareSheet& ShareSheet::get() {
	static ShareSheet sheet;
	return sheet;
}

void ShareSheet::setUp() {
	if (onSetUp)
		onSetUp();
}

void ShareSheet::share(const ShareRequest& request) {
	if (onShare)
		onShare(request);
	else
		log("Share sheet: there is no such service here for \"%s\"", request.link.c_str());
}

} // namespace engine
