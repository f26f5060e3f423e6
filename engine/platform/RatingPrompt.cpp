/*
 * Passes rating requests on to the functions that the host has set; a missing one is skipped, and
 * only `show` logs that.
 */
#include "engine/platform/RatingPrompt.h"

#include "engine/core/Log.h"

namespace engine {

RatingPrompt& RatingPrompt::get() {
	static RatingPrompt prompt;
	return prompt;
}

void RatingPrompt::setUp() {
	if (onSetUp)
		onSetUp();
}

void RatingPrompt::recordSignificantEvent() {
	if (onSignificantEvent)
		onSignificantEvent();
}

void RatingPrompt::show(bool forced) {
	if (onShow)
		onShow(forced);
	else
		log("Rating prompt: there is no such service here");
}

} // namespace engine
