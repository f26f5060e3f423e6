#pragma once

#include "app/records/LetterModal.h"
#include "engine/files/PropertyList.h"
#include "engine/render/Sprite.h"

#include <string>

/// Remembers the child's settings and progress beyond the end of the program, and the letter that the child
/// picked. The defaults are written at the first launch only: a setting that is new in a version is false, or
/// 0, for everyone who has played before.
class GameManager : public engine::RefCounted {
public:
	static GameManager* getInstance();
	bool init() { return true; }
	void loadDefaults();

	/// The letter that was picked last; null until then. It stays alive while it is the picked one.
	virtual LetterModal* getSelectedLetterModal() const { return selectedLetterModal.get(); }
	virtual void setSelectedLetterModal(LetterModal* letter) { selectedLetterModal = letter; }

	/// What the settings are at the first launch.
	void resetDefaultValues();
	/// Whether a letter is traced once more without its guides.
	bool isBlindModeEnabled();
	void toggleBlindMode();

	/// The current letter's place in its category.
	int getUserCurrentLevel();
	void saveUserCurrentLevel(int level);
	void updateUserLevelToNext();
	int getMaxUnlockedLevel();
	/// Unlocks the next level when the current one is the highest.
	void synchronizeMaxUnlockedLevel();
	/// What "res/game_level.plist" says of the current level.
	engine::PropertyValue::Dictionary getCurrentLevelValueMapDetails();

	void saveCurrentContentScaleFactor(int factor);
	int getCurrentContentScaleFactor();

	void saveCurrentlyLearningLangaugeCode(std::string code);
	std::string getCurrentlyLearningLangaugeCodeFromDefaults();
	/// Whether the edition has figures to draw in place of letters.
	bool isThisGameDesignedForDrawing();

	/// The game's background, large enough to cover the visible area; null when there is no such image.
	engine::Ref<engine::Sprite> getScaledBackgroundImageForLayer();

	/// The part after the last '/'.
	std::string getFileNameForPath(const std::string& path);
	/// The part before the last '.'; empty for a name without one.
	std::string getFileNameWithoutExtension(const std::string& name);
	/// Where downloaded language assets are kept.
	std::string getAssetDownloadableStoragePath();
	bool isCurrentLanguageAssetsAlreadyLoaded();

	/// By chance, both ends included.
	int getRandomNumberBetweenNumbers(int low, int high);

private:
	engine::Ref<LetterModal> selectedLetterModal;
};
