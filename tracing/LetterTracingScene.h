#pragma once

#include "app/records/LetterModal.h"
#include "engine/input/Touch.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Menu.h"
#include "tracing/GameProgressHUDDelegate.h"
#include "tracing/SucessHUDLayer.h"
#include "tracing/TracingLetterSpriteHolder.h"

#include <set>
#include <vector>

/// The screen on which a child traces the selected letter. The letter flies in and draws itself, then the
/// finger traces it with the letter's image as a guide, then, in blind mode, once more without; a show ends
/// it. A letter without strokes only shows its image.
class LetterTracingScene : public engine::Scene,
						   public GameProgressHUDDelegate,
						   public LetterTracingLevelCompletionDelegate {
public:
	/// Null when the scene can't be built.
	static engine::Ref<LetterTracingScene> createScene();
	bool init() override;

	void btnProgressLevelMenuSelectedByUser(int /*buttonNumber*/) override {}
	/// Goes on from the level that the letter is at; the argument isn't needed.
	void tracingCompletedForLevel(int level) override;

	void btnHomeCallback(engine::MenuItem* sender);
	void btnBackCallback(engine::MenuItem* sender);
	void menuCloseCallback(engine::MenuItem* sender);

	bool disableTouchesForCurrentLevel() const;
	engine::ColourF getRandomColorForCorrectLetter() const;

private:
	using Touches = std::vector<engine::Touch>;

	void listenToTouches();
	void touchesBegan(const Touches& touches);
	void touchesMoved(const Touches& touches);
	void touchesEnded(const Touches& touches);
	void traceWith(const engine::Touch& touch);

	void startConstructingLetterComponents();
	engine::Ref<TracingLetterSpriteHolder> addHolder(TracingLetterLevel level, int zOrder);
	void showPreviewLetterAnimation(engine::Sprite* bigLetter);
	void playStartingLetterSoundAfterDelay(float elapsedSeconds);
	void playLetterSoundAfter(float seconds);

	void createAllButtons();
	void addCornerButton(const engine::Ref<engine::Sprite>& picture,
	                     const engine::Ref<engine::Sprite>& pressed, bool onTheLeft,
	                     engine::MenuItem::Callback callback);
	void addMenuLayers();

	void startPreview();
	void startGuidedTracing();
	void startBlindTracing();
	void runSuccessAnimation();
	void runSuccessAnimationForClapsVoices(float elapsedSeconds);

	/// The letter that the screen was opened for.
	engine::Ref<LetterModal> letter;

	SucessHUDLayer* bottomLettersMenu = nullptr;
	SucessHUDLayer* sideMenu = nullptr;
	std::vector<engine::Menu*> cornerMenus;
	TracingLetterSpriteHolder* previewLetterHolder = nullptr;
	TracingLetterSpriteHolder* guidedLetterHolder = nullptr;
	TracingLetterSpriteHolder* blindLetterHolder = nullptr; // only in blind mode
	TracingLetterSpriteHolder* currentLetterHolder = nullptr;
	bool successAnimationShown = false;
	std::set<int> fingersDown; // their numbers; a hand rests on the glass while one of its fingers draws
};
