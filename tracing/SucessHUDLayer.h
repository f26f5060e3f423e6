#pragma once

#include "engine/scene/Layer.h"
#include "engine/text/Label.h"
#include "engine/ui/Menu.h"

#include <vector>

class TracingLetterSpriteHolder;

/// Where a menu of the tracing screen goes when it makes room.
enum DirectionToHide {
	HideVertically = 0, // below the screen
	HideToOrigin = 1,
	HideHorizontally = 2, // beyond the right edge
};

/// A menu of the tracing screen that slides out of the finger's way and back in. One class serves both: the
/// side menu (hear the letter, blind mode, once more) and the bottom menu (previous and next letter). The
/// tracing screen gives the layer its size and place before it lays out the buttons, which make room for the
/// letter. Every button that changes the letter opens a fresh tracing screen.
class SucessHUDLayer : public engine::Layer {
public:
	explicit SucessHUDLayer(const TracingLetterSpriteHolder& letter) : letterOnScreen(letter) {}
	static engine::Ref<SucessHUDLayer> create(const TracingLetterSpriteHolder& letter);

	/// While the menu is out, a hand that still rests on one of its buttons presses nothing.
	void toggleControlMenuItems(bool hide, DirectionToHide direction);
	bool areMenuItemsHidden() const { return menuItemsHidden; }

	void layoutButtonComponenetsForSideMenu();
	void layoutComponenetsForBottomLettersMenu();
	void layoutMenuForLeftToRight(engine::Sprite* background);
	void layoutMenuForRightToLeft(engine::Sprite* background);

	void btnPrononunceLetterCallBack(engine::MenuItem* sender);
	void btnToggleBlindModeCallBack(engine::MenuItem* sender);
	void btnReplayCurrentLetterCallBack(engine::MenuItem* sender);
	void btnLeftCallBack(engine::MenuItem* sender);
	void btnRightCallBack(engine::MenuItem* sender);

	void updateScore(int score);

private:
	void addNeighbour(engine::Sprite* background, bool isNext, bool onTheLeft);

	std::vector<engine::Menu*> menus; // the side menu's one, or a row for each neighbour
	bool menuItemsHidden = false;
	engine::Label* scoreLabel = nullptr;
	const TracingLetterSpriteHolder& letterOnScreen;
};
