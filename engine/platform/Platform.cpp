/*
 * Holds the one `Platform`, made when `get` is first called.
 */
#include "engine/platform/Platform.h"

namespace engine {

Platform& Platform::get() {
	static Platform platform;
	return platform;
}

} // namespace engine
