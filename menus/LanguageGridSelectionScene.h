#pragma once

#include "app/records/LanguageModal.h"
#include "engine/scene/Scene.h"
#include "widgets/PageControl.h"
#include "widgets/SlidingMenuGrid.h"

#include <string>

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

/// Shows all languages of the catalogue in pages; a tap selects one and goes home.
class LanguageGridSelectionScene : public engine::Layer, public GameSlidingMenuDelegate {
public:
	/// A scene with the language grid in it; empty when the grid can't be built.
	static engine::Ref<engine::Scene> createScene();
	bool init() override;
	void update(float /*seconds*/) override {}

	void createLevelButtons();

	void btnLoadLevelClicked(engine::MenuItem* sender);
	void btnHomeCallback(engine::MenuItem* sender);
	void btnLeftCallBack(engine::MenuItem* sender);
	void btnRightCallBack(engine::MenuItem* sender);
	void menuItemCallback(engine::MenuItem* sender);

	void touchMovedWithTouchAndEvent(const engine::Touch* /*touch*/,
	                                 const engine::TouchEvent* /*event*/) override {}
	void TouchEndedWithPoint(const engine::Touch* /*touch*/, const engine::TouchEvent* /*event*/,
	                         engine::Vec2 /*point*/) override {}
	void scrollDidFinishedWithCurrentPage(int page) override;

	/// Lets a message glide in and out again.
	void showAndHideAlertLabelWithText(const std::string& text);

private:
	engine::Label* alertLabel = nullptr;
	SlidingMenuGrid* slidingGrid = nullptr;
	PageControl* pageControl = nullptr;
};
