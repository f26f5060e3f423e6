#pragma once

#include "engine/scene/Node.h"

namespace engine {

/// A whole screen, as large as the window. The director runs one at a time and replaces it with the next.
/// From the moment another scene takes over, a scene stands still: its actions, scheduled calls and touches
/// end, and the sounds that it owns stop.
class Scene : public Node {
public:
	Scene();
	static Ref<Scene> create() { return makeRef<Scene>(); }

	/// Builds what the scene shows. False when that fails; whoever creates the scene then drops it.
	virtual bool init() { return true; }

	/// The sound with this id stops when the scene is left.
	void ownSound(int audioId) { ownedSounds_.push_back(audioId); }

	/// The director calls this once, when another scene begins to take over or the game ends.
	void leave();
	bool hasLeft() const { return left_; }

private:
	std::vector<int> ownedSounds_;
	bool left_ = false;
};

} // namespace engine
