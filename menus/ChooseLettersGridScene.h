#pragma once

#include "engine/scene/Scene.h"
#include "engine/ui/MenuItem.h"
#include "engine/ui/Widget.h"

/// The plainest scene: a greeting and a button that closes the app. No screen opens it.
class ChooseLettersGridScene : public engine::Scene {
public:
	/// Null when the scene can't be built.
	static engine::Ref<ChooseLettersGridScene> createScene();
	bool init() override;

	void menuCloseCallback(engine::MenuItem* sender);
	void letterClickTouchEvent(engine::Widget* /*sender*/, int /*touchEventType*/) {}
	void letterClicked(engine::Widget* /*sender*/) {}
	void onUpdate(float /*seconds*/) {}
};
