#pragma once

#include <functional>

namespace engine {

/// Asks the player to rate the game, by whatever service the host has for it. A host without one leaves the
/// functions empty; the game then only logs the request.
class RatingPrompt {
public:
	static RatingPrompt& get();

	// From the host.
	std::function<void()> onSetUp;
	std::function<void()> onSignificantEvent;
	std::function<void(bool forced)> onShow;

	void setUp();
	/// Something worth counting happened; the service decides by this when to ask.
	void recordSignificantEvent();
	/// Forced: now. Otherwise only if the service thinks that it is time.
	void show(bool forced);
};

} // namespace engine
