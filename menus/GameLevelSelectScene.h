#pragma once

#include "menus/PagedGridScreen.h"

#include <string>

/// One cell of the letter grid: a moon with a letter on it, or in the drawing edition with a picture. The
/// current letter's moon is blue.
class GameLevelSelectButtonHolder : public engine::Sprite {
public:
	/// Gives the cell its moon; true for the current letter.
	bool createCurrentLetter(std::string text, int index);
	void configureChildItems();

private:
	int levelIndex = 0;
	std::string letterText;
};

/// The letter grid: all letters of the chosen category in pages, a tap on one opens the tracing screen. For
/// languages written from right to left the whole screen is mirrored, but for its texts.
class GameLevelSelectScene : public PagedGridScreen {
public:
	/// A scene with the letter grid in it; empty when the grid can't be built.
	static engine::Ref<engine::Scene> createScene();
	bool init() override;

	void createLevelButtons();

	void btnLoadLevelClicked(engine::MenuItem* sender);

private:
	void addTexts();
};
