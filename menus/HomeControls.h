#pragma once

#include "engine/ui/Menu.h"

/// What parents need on the home screen, at its edges: buttons, and what they do.
namespace menus {

/// The home screen's buttons, by their tags.
enum HomeButton {
	kButtonSound = 1,
	kButtonMusic = 2,
	kButtonShare = 5,
	kButtonPlay = 7,
	kButtonRate = 13,
	kButtonStore = 15,
	kButtonExit = 17,
};

/// Switches for sound and music, and on Android the way out. All buttons call `pressed` with themselves.
engine::Ref<engine::Menu> settingsMenu(const engine::MenuItem::Callback& pressed);
/// Rating, and on Android sharing and the maker's other apps.
engine::Ref<engine::Menu> storeMenu(const engine::MenuItem::Callback& pressed);
/// What the buttons of one of the two menus cover, in world space.
engine::Rect placeOfColumn(const engine::Menu& column);

/// As loud as the music setting says; it never stops.
void playMusicAsSet();
void toggleSound();
void toggleMusic();
void shareGame();
void openMakerPage();

} // namespace menus
