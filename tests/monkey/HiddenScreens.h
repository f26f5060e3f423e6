#pragma once

#include "engine/scene/Scene.h"

#include <vector>

/// The screens that no button of the game opens. Most have no way out either.
struct HiddenScreen {
	const char* name;
	engine::Ref<engine::Scene> (*create)();
	bool hasHomeButton;
};
extern const std::vector<HiddenScreen> hiddenScreens;
