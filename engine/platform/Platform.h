#pragma once

#include <functional>
#include <string>

namespace engine {

enum class PlatformKind { Desktop, Android, IPhone, IPad };

/// What the host stands for and does for the game. The host sets it up before the game starts.
class Platform {
public:
	static Platform& get();

	PlatformKind kind = PlatformKind::Desktop;
	/// Opens an address in the system's browser; false when that can't be done.
	std::function<bool(const std::string& url)> openUrl;
};

} // namespace engine
