#pragma once

#include <functional>
#include <string>

namespace engine {

struct ShareRequest {
	std::string text;
	std::string title;
	std::string image;
	std::string link;
};

/// Hands something to share to the system. A host without such a service leaves the
/// functions empty; the game then only logs the request.
class ShareSheet {
public:
	static ShareSheet& get();

	// From the host.
	std::function<void()> onSetUp;
	std::function<void(const ShareRequest&)> onShare;

	void setUp();
	void share(const ShareRequest& request);
};

} // namespace engine
