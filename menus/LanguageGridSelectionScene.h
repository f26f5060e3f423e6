#pragma once

#include "app/records/LanguageModal.h"
#include "menus/PagedGridScreen.h"

/// One language of the grid: a moon with the language's own name.
class LanguageGridButtonHolder : public engine::Sprite {
public:
	/// The record stays with the language service, which keeps it alive.
	void createCurrentButtonHolder(LanguageModal* language);
	void configureChildItems();
	LanguageModal* getLanguageModal() const { return languageModal; }

private:
	LanguageModal* languageModal = nullptr;
};

/// Shows all languages of the catalogue in pages; a tap selects one and goes home. No screen
/// opens it, since an edition has one language.
class LanguageGridSelectionScene : public PagedGridScreen {
public:
	/// A scene with the language grid in it; empty when the grid can't be built.
	static engine::Ref<engine::Scene> createScene();
	bool init() override;
	void update(float /*seconds*/) override {}

	void createLevelButtons();

	void btnLoadLevelClicked(engine::MenuItem* sender);
};
