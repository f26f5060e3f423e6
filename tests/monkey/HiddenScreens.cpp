/*
 * Builds the screens that no button opens and lists them for the monkey, which picks one at
 * random, runs its function and names the scene after the entry. By that name Monkey::goHome finds
 * the entry again, and its flag decides between tapping a button and replacing the scene. The
 * download screens need their manifest written before the scene is created.
 */
#include "tests/monkey/HiddenScreens.h"

#include "app/Edition.h"
#include "engine/files/Files.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "menus/AssetsDownloaderScene.h"
#include "menus/ChooseLettersGridScene.h"
#include "menus/LanguageGridSelectionScene.h"
#include "tracing/GameProgressHUDLayer.h"
#include "tracing/HelloWorldScene.h"
#include "tracing/TracingLetterSpriteHolder.h"
#include "widgets/GridView.h"

using namespace engine;

namespace {

/// The manifest that ships with the game, in a place that is searched first.
void writeManifest(const std::string& content) {
	const std::string name = std::string("project_") + editionLanguageCode + ".manifest";
	// Both download screens write this same file, so each replaces what the other left behind.
	Files::get().write(Files::get().writableFolder() + name, content);
}

Ref<Scene> downloadWithoutManifest() {
	writeManifest("");
	return AssetsDownloaderScene::createScene();
}

/// Nobody listens at the address that its manifest names.
Ref<Scene> downloadWithoutServer() {
	writeManifest("<plist version=\"1.0\"><dict><key>version</key><integer>1</integer>"
	              "<key>url</key><string>http://127.0.0.1:1/</string></dict></plist>");
	return AssetsDownloaderScene::createScene();
}

/// The experimental scene with all its features, which hear of the fingers.
Ref<Scene> helloWorld() {
	const Ref<HelloWorld> scene = HelloWorld::create();
	scene->eraseFeature();
	scene->addLetter();
	const auto listener = makeRef<TouchesListener>();
	// The capture is a plain pointer, because a Ref held here would keep the scene alive as long
	// as the listener.
	listener->moved = [scene = scene.get()](const std::vector<Touch>& touches, const TouchEvent& event) {
		scene->touchesMoved(touches, event);
	};
	EventDispatcher::get().addListener(listener, scene.get());
	return scene;
}

/// A letter that draws itself stroke by stroke at the press of its numbered buttons, beside the progress HUD.
class StepButtonsScene : public Scene, GameProgressHUDDelegate, LetterTracingLevelCompletionDelegate {
public:
	bool init() override {
		const Size size = Director::get().visibleRect().size;
		const auto letter = makeRef<TracingLetterSpriteHolder>();
		letter->setLetterTracingLevelCompletionDelegate(this);
		letter->createCurrentTracingSpriteForLevel(TracingLevelStepButtons, "A.png");
		letter->setPosition(size.centre());
		addChild(letter);

		const auto hud = makeRef<GameProgressHUDLayer>();
		hud->init();
		hud->setProgressHudDelegate(this);
		hud->setContentSize({100.0f, size.height});
		hud->createHUDAndlayoutComponenetsForGameProgressHUD();
		addChild(hud);

		grid_ = gridview::GridView::create(3, 2, 5.0f);
		grid_->setContentSize({100.0f, size.height});
		grid_->setPosition(size.width - 100.0f, 0.0f);
		addChild(grid_);
		return true;
	}

private:
	void btnProgressLevelMenuSelectedByUser(int buttonNumber) override {
		// Buttons count from 0, so button 0 gives a single slot and button 2 a grid of 3 by 3.
		const auto slots = static_cast<unsigned>(buttonNumber + 1);
		grid_->set_dimension(slots, slots);
		for (const gridview::Position slot : grid_->positions())
			grid_->set_component(slot, Button::create("grid_bg.png").get());
	}
	void tracingCompletedForLevel(int /*level*/) override { grid_->RemoveAllComponents(); }

	// Null until the end of init; both callbacks use it without a check.
	Ref<gridview::GridView> grid_;
};

Ref<Scene> stepButtons() {
	const auto scene = makeRef<StepButtonsScene>();
	// makeRef only constructs the scene, so its children have to be made here.
	scene->init();
	return scene;
}

} // namespace

// Names must differ from each other and from "home", "letter grid" and "tracing", or the monkey
// mistakes the screen. The monkey's tests also expect to meet "language grid" by that name.
const std::vector<HiddenScreen> hiddenScreens = {
	{"language grid", LanguageGridSelectionScene::createScene, true},
	{"download without a manifest", downloadWithoutManifest, true},
	{"download without a server", downloadWithoutServer, true},
	{"template", [] { return Ref<Scene>(ChooseLettersGridScene::createScene()); }, false},
	{"hello world", helloWorld, false},
	{"step buttons", stepButtons, false},
};
