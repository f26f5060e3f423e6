/*
 * Runs the screen on which a child traces one letter, from a preview through guided tracing to, in
 * blind mode, tracing without guidance, and then a success show. Each level has its own holder,
 * stacked in the same place; currentLetterHolder says which one is in play, and its level decides
 * whether touches count. Touches go through traceWith() to the holder's current stroke. When a
 * level is done, the holder calls tracingCompletedForLevel(), which starts the next one. The scene
 * owns the holders and menus as children and keeps plain pointers to them.
 */
#include "tracing/LetterTracingScene.h"

#include "app/GameManager.h"
#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "app/Scenery.h"
#include "engine/core/Log.h"
#include "engine/input/EventDispatcher.h"
#include "engine/platform/RatingPrompt.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "menus/GameLevelSelectScene.h"
#include "tracing/RandomColour.h"
#include "tracing/ScreenPlaces.h"

using namespace engine;

namespace {

constexpr float kMusicVolume = 0.23f;

// Seconds from the screen's start.
constexpr float kFlyInStart = 0.25f;
// Matches the big letter's flight: 0.25 until it starts, then 0.25 of waiting, 0.5 of moving and
// 1.25 of resting make 2.25. The preview appears just as the big letter begins to fade.
constexpr float kPreviewStart = 2.25f;
// Seconds from the fly-in's start.
constexpr float kFlyInSound = 0.75f;
constexpr float kStartingLetterSound = 1.3f;

constexpr float kGuidedFadeIn = 1.5f;  // seconds
constexpr float kGuidedFadeOut = 2.0f; // seconds

// The big letter lies above the holders, so its fading uncovers the preview. The corner buttons
// lie above all of these, and the snow lies below them.
enum ZOrder {
	kSuccessGlowZ = 110,
	kBlindHolderZ = 122,
	kGuidedHolderZ = 123,
	kPreviewHolderZ = 125,
	kBigLetterZ = 129,
	kFireworksZ = 134,
	kButtonZ = 524,
	kMagicZ = 1000,
	kSnowZ = 30,
};
constexpr int kMenuLayerTag = 999;
// Names the waiting letter sound, so that tracingCompletedForLevel() can call it off.
constexpr const char* kLetterSoundKey = "letter sound";

Size visibleSize() {
	return Director::get().visibleRect().size;
}

GameSoundManager* sounds() {
	return GameSoundManager::getInstance();
}

Ref<SucessHUDLayer> menuLayer(const TracingLetterSpriteHolder& letter, Size size, Vec2 anchor,
                              Vec2 position) {
	Ref<SucessHUDLayer> layer = SucessHUDLayer::create(letter);
	layer->setAnchorCounts(true);
	layer->setContentSize(size);
	layer->setAnchor(anchor);
	layer->setPosition(position);
	layer->setTag(kMenuLayerTag);
	return layer;
}

} // namespace

Ref<LetterTracingScene> LetterTracingScene::createScene() {
	auto scene = makeRef<LetterTracingScene>();
	return scene->init() ? scene : nullptr;
}

bool LetterTracingScene::init() {
	if (!Scene::init())
		return false;
	letter = GameManager::getInstance()->getSelectedLetterModal();
	// Without a selected letter an empty one stands in, and the fallbacks to "A" for picture and
	// sound take over.
	if (!letter)
		letter = makeRef<LetterModal>();

	scenery::addBackground(this);
	listenToTouches();
	// Has to come before addMenuLayers(), which hands the guided holder to both menus.
	startConstructingLetterComponents();
	scenery::addParticles(this, "home_particle-christmas.plist", visibleSize().centre(), kSnowZ);
	createAllButtons();
	sounds()->playBackgroundMusicWithVolume(kMusicVolume);
	addMenuLayers();

	RatingPrompt::get().recordSignificantEvent();
	RatingPrompt::get().show(false);
	sounds()->stopAllGameSucessSound();
	sounds()->playSoundWithFileName("page_turn.mp3");
	return true;
}

void LetterTracingScene::startConstructingLetterComponents() {
	const Size visible = visibleSize();
	const Ref<Sprite> bigLetter = Sprite::withFrame(letter->sprite.empty() ? "A.png" : letter->sprite);
	bigLetter->setScale(letterScale(bigLetter->contentSize().width));
	// Starts far off to the right: on a screen 1024 wide, its position is at x = 2048. The height
	// is already that of the centre, so it flies in level.
	bigLetter->setPosition(2.0f * visible.width, visible.height * 0.5f);
	addChild(bigLetter, kBigLetterZ);

	previewLetterHolder = addHolder(TracingLevelPreview, kPreviewHolderZ).get();
	guidedLetterHolder = addHolder(TracingLevelGuided, kGuidedHolderZ).get();
	// Without blind mode this stays null, and completing the guided level leads straight to the
	// success show.
	if (GameManager::getInstance()->isBlindModeEnabled())
		blindLetterHolder = addHolder(TracingLevelBlind, kBlindHolderZ).get();
	currentLetterHolder = previewLetterHolder;

	// The plain pointer to the big letter holds, because the scene owns both the sprite and the
	// action.
	runAction(sequence({delay(kFlyInStart),
	                    call([this, sprite = bigLetter.get()] { showPreviewLetterAnimation(sprite); })}));
	// A letter without strokes never starts its preview, so no level follows. The big letter then
	// stays on screen, as showPreviewLetterAnimation() leaves out its fade.
	if (previewLetterHolder->hasStrokes())
		runAction(sequence({delay(kPreviewStart), call([this] { startPreview(); })}));
	else
		log("The letter \"%s\" has no strokes to trace", letter->alias.c_str());
}

Ref<TracingLetterSpriteHolder> LetterTracingScene::addHolder(TracingLetterLevel level, int zOrder) {
	auto holder = makeRef<TracingLetterSpriteHolder>();
	holder->setLetterTracingLevelCompletionDelegate(this);
	holder->setHideAutoTraceHandAnimation(level == TracingLevelPreview);
	holder->createCurrentTracingSpriteForLevel(level, letter->sprite.empty() ? "A.png" : letter->sprite);
	holder->setPosition(visibleSize().centre());
	// The scale comes from the width, which is known once the letter's sprite has been created.
	// The same formula sizes the big letter, so the holders take its place without a jump.
	holder->setScale(letterScale(holder->contentSize().width));
	// The start method of each level shows its holder when its turn comes.
	holder->setVisible(false);
	addChild(holder, zOrder);
	return holder;
}

void LetterTracingScene::showPreviewLetterAnimation(Sprite* bigLetter) {
	// The last two steps, a rest and a fade, are added just for letters with strokes, where the
	// preview takes over.
	ActionList flight = {delay(0.25f), easeElasticInOut(moveTo(0.5f, visibleSize().centre()), 0.3f)};
	if (previewLetterHolder->hasStrokes()) {
		flight.push_back(delay(1.25f));
		flight.push_back(fadeOut(0.1f));
	}
	bigLetter->runAction(sequence(flight));
	scheduleOnce("starting letter sound", kStartingLetterSound,
	             [this] { playStartingLetterSoundAfterDelay(kStartingLetterSound); });
	runAction(sequence(
		{delay(kFlyInSound), call([] { sounds()->playSoundWithFileName("letter_preview_moving_in.mp3"); })}));
}

void LetterTracingScene::playStartingLetterSoundAfterDelay(float /*elapsedSeconds*/) {
	sounds()->playLetterSound(letter->sound.empty() ? "A" : letter->sound);
}

void LetterTracingScene::playLetterSoundAfter(float seconds) {
	scheduleOnce(kLetterSoundKey, seconds, [this, seconds] { playStartingLetterSoundAfterDelay(seconds); });
}

// From one level to the next.

void LetterTracingScene::tracingCompletedForLevel(int /*level*/) {
	// The level comes from the holder in play; the number passed in is ignored.
	switch (currentLetterHolder->getTracingLevel()) {
	case TracingLevelPreview:
		// Sounds a second after guided tracing has begun, since that starts after 0.5 seconds and
		// this after 1.5.
		playLetterSoundAfter(1.5f);
		sounds()->playSoundWithFileName("start_tracing_magical_effect.mp3");
		runAction(sequence({delay(0.5f), call([this] { startGuidedTracing(); })}));
		return;
	case TracingLevelGuided:
		if (!blindLetterHolder) {
			// The success show says the letter; a quick child is there before the preview's last word.
			unschedule(kLetterSoundKey);
			runAction(sequence({delay(1.0f), call([this] { runSuccessAnimation(); })}));
			return;
		}
		playLetterSoundAfter(1.0f);
		guidedLetterHolder->setCascadesOpacity(true); // the paint goes along
		guidedLetterHolder->runAction(fadeOut(kGuidedFadeOut));
		// Waits exactly as long as the fade above, so the blind letter appears when the guided one
		// is gone. Until then the guided holder stays the current one.
		runAction(sequence({delay(kGuidedFadeOut), call([this] { startBlindTracing(); })}));
		return;
	case TracingLevelBlind:
		runSuccessAnimation();
		return;
	// This scene makes no holder for this level; the case completes the switch.
	case TracingLevelStepButtons:
		return;
	}
}

void LetterTracingScene::startPreview() {
	previewLetterHolder->setVisible(true);
	currentLetterHolder = previewLetterHolder;
	previewLetterHolder->previewLetterTracingPathForLevelPreview();
}

void LetterTracingScene::startGuidedTracing() {
	// From here on touches count, even while the letter is still fading in, because the level of
	// the current holder decides that.
	currentLetterHolder = guidedLetterHolder;
	previewLetterHolder->setVisible(false);
	guidedLetterHolder->setVisible(true);
	// Starts from nothing, or the letter would show at full strength before the fade-in.
	guidedLetterHolder->setOpacity(0);
	guidedLetterHolder->runAction(fadeIn(kGuidedFadeIn));
	scenery::addParticles(this, "start_tracing_magical_effect.plist", {visibleSize().width * 0.5f, 0.0f},
	                      kMagicZ);
}

void LetterTracingScene::startBlindTracing() {
	guidedLetterHolder->setVisible(false);
	currentLetterHolder = blindLetterHolder;
	blindLetterHolder->setVisible(true);
}

void LetterTracingScene::runSuccessAnimation() {
	// From now on touches leave the menus alone, and the menu button keeps the bottom menu open.
	successAnimationShown = true;
	scenery::addParticles(this, "galaxy_bg_effect.plist", visibleSize().centre(), kSuccessGlowZ);
	const Vec2 place = currentLetterHolder->position();
	// The jump ends where it starts, so the letter hops on the spot, 20 units high, until the
	// screen closes.
	currentLetterHolder->runAction(repeatForever(easeInOut(jumpTo(2.0f, place, 20.0f, 1), 5.0f)));
	bottomLettersMenu->toggleControlMenuItems(false, HideVertically);
	sounds()->playLetterSound(letter->sound);
	// The voices wait a second, which gives the letter's own sound a head start.
	scheduleOnce("success voices", 1.0f, [this] { runSuccessAnimationForClapsVoices(1.0f); });
}

void LetterTracingScene::runSuccessAnimationForClapsVoices(float /*elapsedSeconds*/) {
	sounds()->playGameSucessSound();
	scenery::addParticles(this, "particle_fireworks.plist", visibleSize().centre(), kFireworksZ);
}

// Touches.

void LetterTracingScene::listenToTouches() {
	auto listener = makeRef<TouchesListener>();
	listener->began = [this](const Touches& touches, const TouchEvent&) { touchesBegan(touches); };
	listener->moved = [this](const Touches& touches, const TouchEvent&) { touchesMoved(touches); };
	listener->ended = [this](const Touches& touches, const TouchEvent&) { touchesEnded(touches); };
	// A cancelled touch has to leave fingersDown too, or the set would never empty and the side
	// menu would stay away.
	listener->cancelled = listener->ended;
	EventDispatcher::get().addListener(listener, this);
}

bool LetterTracingScene::disableTouchesForCurrentLevel() const {
	const TracingLetterLevel level = currentLetterHolder->getTracingLevel();
	// The preview traces itself, so a finger must not move its stroke.
	return level == TracingLevelPreview || level == TracingLevelStepButtons;
}

void LetterTracingScene::touchesBegan(const Touches& touches) {
	// Noted before the level check, so that a finger put down during the preview is still known
	// when guided tracing begins.
	for (const Touch& touch : touches)
		fingersDown.insert(touch.id);
	if (disableTouchesForCurrentLevel())
		return;
	if (!successAnimationShown) {
		bottomLettersMenu->toggleControlMenuItems(true, HideVertically);
		sideMenu->toggleControlMenuItems(true, HideHorizontally);
	}
	// The hint rests while fingers are at work; touchesEnded() starts it again after the last one
	// lifts.
	currentLetterHolder->stopListeningForTracingAutoAnimation();
	// A dot takes a plain tap, while a line has to wait for a movement. The stroke is asked for
	// anew for each touch, as traceWith() may have changed it.
	for (const Touch& touch : touches)
		if (currentLetterHolder->getCurrentTracingLineObj()->singleDotLine)
			traceWith(touch);
}

void LetterTracingScene::touchesMoved(const Touches& touches) {
	if (disableTouchesForCurrentLevel())
		return;
	currentLetterHolder->stopListeningForTracingAutoAnimation();
	for (const Touch& touch : touches)
		traceWith(touch);
}

/// The side menu would slide in under a hand that still rests there, so it waits for the last finger.
void LetterTracingScene::touchesEnded(const Touches& touches) {
	for (const Touch& touch : touches)
		fingersDown.erase(touch.id);
	// The finger is forgotten even on a level that ignores touches; just the menu and the hint
	// depend on the rest.
	if (!fingersDown.empty() || disableTouchesForCurrentLevel())
		return;
	sideMenu->toggleControlMenuItems(false, HideHorizontally);
	currentLetterHolder->startListeningForCurrentTracingAutoAnimation();
}

void LetterTracingScene::traceWith(const Touch& touch) {
	TracingLetterSpriteHolder* holder = currentLetterHolder;
	if (holder->isLetterTracingFinished())
		return;
	// A little ahead of the finger, so that the hand keeps up with a quick one.
	const Vec2 point = holder->toNodeSpace(touch.location + touch.delta());
	const Vec2 hand = holder->getPathGuidenceHandPosition();
	CurrentTracingLine* line = holder->getCurrentTracingLineObj();
	const Vec2 reached = line->getNearestPointFromCurrentTouch(point, hand);
	// A tapped dot returns the hand's point unchanged, so completion is checked as well.
	if (reached != hand || line->lineCompleted)
		for (Menu* menu : cornerMenus)
			menu->letGo(); // a hand that rests on "back" doesn't end a letter that another draws
	holder->movePathGuidenceHandIndicatorToPoint(reached);
	// Comes last, because the checks above are about the stroke that this touch belonged to.
	holder->refreshActiveLineCurrentIndex();
}

// Buttons and menus.

void LetterTracingScene::createAllButtons() {
	const LanguageModal* language =
		LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	// With no language selected, left to right is assumed. For a right-to-left language the two
	// buttons swap corners and the back arrow is mirrored.
	const bool leftToRight = !language || language->isLeftToRight;

	addCornerButton(Sprite::withFrame("btn_menu.png"), Sprite::withFrame("btn_menu_press.png"), !leftToRight,
	                [this](MenuItem* sender) { btnHomeCallback(sender); });

	const Ref<Sprite> back = Sprite::withFrame("btn_back_home.png");
	const Ref<Sprite> backPressed = Sprite::withFrame("btn_back_home_press.png");
	back->setFlippedX(!leftToRight);
	backPressed->setFlippedX(!leftToRight);
	addCornerButton(back, backPressed, leftToRight, [this](MenuItem* sender) { btnBackCallback(sender); });
}

void LetterTracingScene::addCornerButton(const Ref<Sprite>& picture, const Ref<Sprite>& pressed,
                                         bool onTheLeft, MenuItem::Callback callback) {
	const Ref<MenuItem> item = SpriteMenuItem::create(picture, pressed, std::move(callback));
	item->setPosition(cornerButton(onTheLeft).centre());
	const Ref<Menu> menu = Menu::create({item});
	// With the menu at the origin, the item's position is that of the corner on the screen.
	menu->setPosition(0.0f, 0.0f);
	addChild(menu, kButtonZ);
	// Kept so that traceWith() can release a button pressed while another hand is drawing.
	cornerMenus.push_back(menu.get());
}

void LetterTracingScene::addMenuLayers() {
	const Size visible = visibleSize();
	// Centred on the lower edge: on a screen of 1024 by 768 this is 924 by 100. The side menu is
	// then 100 by 568, in the middle of the right edge.
	const auto bottom = menuLayer(*guidedLetterHolder, {visible.width - 100.0f, 100.0f}, {0.5f, 0.0f},
	                              {visible.width * 0.5f, 0.0f});
	addChild(bottom);
	bottomLettersMenu = bottom.get();
	bottom->layoutComponenetsForBottomLettersMenu();
	// True hides the items, so the bottom menu starts hidden and the side menu starts in view.
	bottom->toggleControlMenuItems(true, HideVertically);

	const auto side = menuLayer(*guidedLetterHolder, {100.0f, visible.height - 200.0f}, {1.0f, 0.5f},
	                            {visible.width, visible.height * 0.5f});
	addChild(side);
	sideMenu = side.get();
	side->toggleControlMenuItems(false, HideHorizontally);
	side->layoutButtonComponenetsForSideMenu();
	side->setVisible(true);
}

void LetterTracingScene::btnHomeCallback(MenuItem* /*sender*/) {
	// After the success show this button can just open the menu, not close it, so the way on to
	// other letters stays in view.
	if (successAnimationShown) {
		bottomLettersMenu->toggleControlMenuItems(false, HideVertically);
		return;
	}
	sounds()->playButtonClickSoundEffect();
	bottomLettersMenu->toggleControlMenuItems(!bottomLettersMenu->areMenuItemsHidden(), HideVertically);
}

void LetterTracingScene::btnBackCallback(MenuItem* /*sender*/) {
	Director::get().replaceScene(GameLevelSelectScene::createScene(), Transition::Fade, 1.0f);
	sounds()->playButtonClickSoundEffect();
}

void LetterTracingScene::menuCloseCallback(MenuItem* /*sender*/) {
	Director::get().end();
}

ColourF LetterTracingScene::getRandomColorForCorrectLetter() const {
	return randomFaintLetterColour();
}
