#pragma once

#include "engine/scene/Node.h"

#include <string>
#include <vector>

/// Something on the screen that nothing else may cover: a button, a list, a text or a page dot.
struct Thing {
	const engine::Node* node;
	std::string name;
	engine::Rect place; // in world space
};

/// All that can be seen at or below a node. Whatever moves there stops, as it would blur the places.
/// `lineGap` is the share of a text's height that counts as empty, above and below.
std::vector<Thing> thingsIn(engine::Node* node, float lineGap = 0.0f);

/// Fails the test for each thing that lies over another one, or reaches beyond the screen.
void expectNoOverlaps(const std::vector<Thing>& things);
