#pragma once

#include "engine/scene/Node.h"

#include <string>
#include <vector>

/// Something on the screen that nothing else may cover: a button, a list, a text or a page dot.
struct Thing {
	const engine::Node* node;
	std::string name;   // its text, or the button's picture
	engine::Rect place; // in world space
};

/// All that can be seen at or below a node. Whatever moves there stops, as it would blur the places.
std::vector<Thing> thingsIn(engine::Node* node);

/// Fails the test for each thing that lies over another one, or reaches beyond the screen.
void expectNoOverlaps(const std::vector<Thing>& things);
