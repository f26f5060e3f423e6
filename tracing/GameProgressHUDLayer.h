#pragma once

#include "engine/scene/Layer.h"
#include "engine/ui/MenuItem.h"
#include "tracing/GameProgressHUDDelegate.h"

/// One button of the progress HUD: a star with its number, and a pie at its middle that fills over and over.
class GameProgressHUDButtonHolder : public engine::Sprite {
public:
	void createCurrentButtonHolder(int buttonNumber);

	virtual int getButtonTag() const { return buttonTag; }
	virtual void setButtonTag(int tag) { buttonTag = tag; }

private:
	int buttonTag = 0;
};

/// Three numbered star buttons in a column; a tap tells the delegate the button's number. Create it, set the
/// delegate, give it its size, then lay it out. The delegate has to stay alive while the layer can be tapped.
/// No screen shows it.
class GameProgressHUDLayer : public engine::Layer {
public:
	void createHUDAndlayoutComponenetsForGameProgressHUD();
	void btnProgressLevelClicked(engine::MenuItem* sender);

	virtual GameProgressHUDDelegate* getProgressHudDelegate() const { return progressHudDelegate; }
	virtual void setProgressHudDelegate(GameProgressHUDDelegate* delegate) { progressHudDelegate = delegate; }

private:
	GameProgressHUDDelegate* progressHudDelegate = nullptr;
};
