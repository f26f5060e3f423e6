/*
 * Runs an asset update on a screen of its own and goes on to the letter grid. init builds the
 * labels and the hidden retry button, creates the updater, schedules its steps and starts it. The
 * updater's events come back through a listener to handleAssetsManagerEvent, which shows progress,
 * retries failed files or ends the update in onLoadEnd or onLoadEndWithError. After an error the
 * updater and the listener stay, so that the retry button can start them again; after success both
 * are let go.
 */
#include "menus/AssetsDownloaderScene.h"

#include "app/GameManager.h"
#include "app/LocalizationManager.h"
#include "engine/files/Files.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "menus/ScreenParts.h"

#include <cstdio>

using namespace engine;

namespace {

constexpr const char* kConfiguring = "Configuring Assets..";
constexpr const char* kError = "Sorry, Configuration Error.\n Please Check Internet Connection & Try Again.";
constexpr float kStatusDepth = 90.0f; // units below the upper edge
constexpr float kStatusSize = 32.0f;
constexpr float kStatusMargin = 40.0f; // units on either side
constexpr int kSilentRetries = 4;
constexpr int kListenerPriority = 1;
constexpr int kRetryMenuZ = 251;
constexpr float kPauseBeforeGrid = 0.5f; // seconds
constexpr float kGridFadeSeconds = 0.5f;
constexpr float kHomeFadeSeconds = 1.0f;

// The language's code names the manifest: code "th" gives "project_th.manifest". With no language
// selected the name is "project_.manifest".
std::string manifestName() {
	const LanguageModal* language =
		LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	return "project_" + (language ? language->code : std::string()) + ".manifest";
}

} // namespace

int AssetsDownloaderScene::failedUpdateCount = 0;

Ref<AssetsDownloaderScene> AssetsDownloaderScene::createScene() {
	auto scene = makeRef<AssetsDownloaderScene>();
	return scene->init() ? scene : nullptr;
}

// The listener's callback holds a bare pointer to this scene, so it has to leave the dispatcher
// before the scene is gone.
AssetsDownloaderScene::~AssetsDownloaderScene() {
	removeListener();
}

bool AssetsDownloaderScene::init() {
	if (!Scene::init())
		return false;
	addLabels();
	addRetryButton();
	menus::addHomeButton(this, [this](MenuItem* sender) { btnHomeCallback(sender); });

	const std::string storageFolder = GameManager::getInstance()->getAssetDownloadableStoragePath();
	// Each visit starts from the manifest that ships with the game.
	Files::get().remove(storageFolder + "project.manifest");
	assetUpdater = AssetUpdater::create(manifestName(), storageFolder);
	// This task outlives the update: onLoadEnd lets the updater go while the task stays scheduled,
	// hence the check for null.
	scheduleEvery("assets", 0.0f, [this](float seconds) {
		if (assetUpdater)
			assetUpdater->step(seconds);
	});
	startDownloadBtnCallback(nullptr);
	return true;
}

void AssetsDownloaderScene::addLabels() {
	const Size visible = Director::get().visibleRect().size;
	const Ref<Label> progress = Label::create("0%", "fonts/Marker Felt.ttf", 30.0f);
	progress->setAlignment(HorizontalAlignment::Centre);
	progress->setPosition(visible.width * 0.5f, visible.height * 0.5f + 50.0f);
	addChild(progress);
	progressLabel = progress.get();

	const Ref<Label> status = Label::create(kConfiguring, "Arial", kStatusSize);
	status->setAlignment(HorizontalAlignment::Centre);
	status->setBox(visible.width, 0.0f);
	status->setPosition(visible.width * 0.5f, visible.height - kStatusDepth);
	addChild(status);
	statusLabel = status.get();
}

void AssetsDownloaderScene::addRetryButton() {
	const Size visible = Director::get().visibleRect().size;
	const Ref<Label> text = Label::create("Tap Here To Retry", "fonts/arial.ttf", 28.0f);
	text->setTextColour(kWhite);
	const Ref<Menu> menu = Menu::create(
		{LabelMenuItem::create(text, [this](MenuItem* sender) { retryButtonCallback(sender); })});
	menu->setPosition(visible.width * 0.5f, visible.height * 0.5f);
	menu->setAnchor(0.5f, 0.5f);
	menu->alignVertically(5.0f);
	menu->setVisible(false);
	addChild(menu, kRetryMenuZ);
	retryMenu = menu.get();
}

// The update.

void AssetsDownloaderScene::startDownloadBtnCallback(MenuItem* /*sender*/) {
	if (!assetUpdater)
		return;
	// As long as the manifest is still being read, the call puts itself off with no delay and asks
	// again.
	if (assetUpdater->isReadingLocalManifest()) {
		scheduleOnce("manifest", 0.0f, [this] { startDownloadBtnCallback(nullptr); });
		return;
	}
	// Without a local manifest the updater isn't started at all, and the scene goes straight on to
	// the letter grid.
	if (!assetUpdater->hasLocalManifest()) {
		onLoadEnd();
		return;
	}
	// A retry comes through here again; the check keeps the same listener from being registered
	// twice.
	if (!updateListener) {
		updateListener = assetUpdater->listener(
			[this](const AssetUpdater::Event& event) { handleAssetsManagerEvent(event); });
		EventDispatcher::get().addListener(updateListener, kListenerPriority);
	}
	assetUpdater->start();
}

void AssetsDownloaderScene::handleAssetsManagerEvent(const AssetUpdater::Event& event) {
	using Code = AssetUpdater::EventCode;
	switch (event.code) {
	case Code::NoLocalManifest:
	case Code::ManifestNotDownloaded:
	case Code::ManifestNotUnderstood:
		onLoadEndWithError();
		return;
	case Code::AlreadyUpToDate:
	case Code::UpdateFinished:
		onLoadEnd();
		return;
	case Code::Progress:
		showProgress(event);
		return;
	case Code::UpdateFailed:
		retryOrGiveUp();
		return;
	case Code::NewVersionFound:
	case Code::AssetUpdated:
	case Code::AssetFailed:      // the update goes on; how it ends decides
	case Code::AssetNotUnpacked: // likewise
		return;
	}
}

void AssetsDownloaderScene::showProgress(const AssetUpdater::Event& event) {
	// A version file at 42.5 percent reads "Version file: 42.50%"; an ordinary asset shows the
	// number alone.
	const char* prefix = event.assetId == AssetUpdater::Event::kVersionFileId ? "Version file: "
	                     : event.assetId == AssetUpdater::Event::kManifestId  ? "Manifest file: "
	                                                                          : "";
	char text[64];
	std::snprintf(text, sizeof text, "%s%.2f%%", prefix, static_cast<double>(event.percent));
	progressLabel->setText(text);
}

void AssetsDownloaderScene::retryOrGiveUp() {
	// The count is compared before it grows: starting from 0, failures one to four find 0 to 3 and
	// retry, and the fifth finds 4 and shows the error. The count is static, so failures carry
	// over to the next visit of this screen.
	if (failedUpdateCount++ < kSilentRetries) {
		assetUpdater->downloadFailedAssets();
		return;
	}
	failedUpdateCount = 0;
	onLoadEndWithError();
}

// The pause leaves time before the scene changes. Once the updater is null,
// startDownloadBtnCallback and the scheduled step do nothing more.
void AssetsDownloaderScene::onLoadEnd() {
	LocalizationManager::getInstance()->loadRemoteSpriteFramesToCacheForCurrrentLanguage();
	runAction(sequence({delay(kPauseBeforeGrid), call([this] { openLetterGridAfterAssets(); })}));
	removeListener();
	assetUpdater = nullptr;
}

void AssetsDownloaderScene::openLetterGridAfterAssets() {
	// This screen may itself still be fading in.
	if (Director::get().isInTransition())
		scheduleOnce("letter grid", 0.0f, [this] { openLetterGridAfterAssets(); });
	else
		Director::get().replaceScene(GameLevelSelectScene::createScene(), Transition::Fade, kGridFadeSeconds);
}

// May run twice, from onLoadEnd and again from the destructor; the second call finds no listener
// and leaves the dispatcher alone.
void AssetsDownloaderScene::removeListener() {
	if (updateListener)
		EventDispatcher::get().removeListener(updateListener.get());
	updateListener = nullptr;
}

/// No line wraps: on a low screen a further one would run through the retry button.
void AssetsDownloaderScene::showStatus(const char* text, float anchorY) {
	statusLabel->setText(text);
	statusLabel->setAnchor(0.5f, anchorY);
	// The margin counts on both sides: a screen 800 units wide leaves 720 for the line.
	menus::fitOnOneLine(statusLabel, kStatusSize,
	                    Director::get().visibleRect().size.width - 2.0f * kStatusMargin);
}

void AssetsDownloaderScene::onLoadEndWithError() {
	progressLabel->setText("");
	showStatus(kError, 1.0f); // its lines go on from there, below the home button
	retryMenu->setVisible(true);
}

// Buttons.

void AssetsDownloaderScene::retryButtonCallback(MenuItem* /*sender*/) {
	// The middle anchor takes back the upper one that the error text was given.
	showStatus(kConfiguring, 0.5f);
	startDownloadBtnCallback(nullptr);
	retryMenu->setVisible(false);
}

void AssetsDownloaderScene::btnHomeCallback(MenuItem* /*sender*/) {
	Director::get().replaceScene(GameHomeAutomatedScene::createScene(), Transition::Fade, kHomeFadeSeconds);
}
