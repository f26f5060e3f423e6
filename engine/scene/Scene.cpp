/*
 * Sizes a scene to the window, turning about its centre but placed by its corner, and shuts it
 * down once in `leave`.
 */
#include "engine/scene/Scene.h"

#include "engine/audio/Audio.h"
#include "engine/scene/Director.h"

namespace engine {

Scene::Scene() {
	setAnchor(0.5f, 0.5f);
	setAnchorCounts(false);
	setContentSize(Director::get().windowSize());
}

void Scene::leave() {
	if (left_)
		return;
	// Set first, so that a second `leave` from within `onExit` returns at once.
	left_ = true;
	if (isRunning())
		onExit();
	cleanUp();
	for (const int sound : ownedSounds_)
		Audio::get().stop(sound);
	ownedSounds_.clear();
}

} // namespace engine
