#pragma once

#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "engine/ui/Menu.h"
#include "engine/updater/AssetUpdater.h"

/// Brings the current language's downloadable assets up to date, showing how far it is, and then opens the
/// letter grid. When that fails, even after some silent retries, it says so and offers another try.
/// No screen of this edition opens it: all assets ship with the game.
class AssetsDownloaderScene : public engine::Scene {
public:
	/// Null when the scene can't be built.
	static engine::Ref<AssetsDownloaderScene> createScene();
	~AssetsDownloaderScene() override;
	bool init() override;

	void startDownloadBtnCallback(engine::MenuItem* sender);
	void retryButtonCallback(engine::MenuItem* sender);
	void btnHomeCallback(engine::MenuItem* sender);

	void onLoadEnd();
	void onLoadEndWithError();

private:
	void addLabels();
	void addRetryButton();
	void handleAssetsManagerEvent(const engine::AssetUpdater::Event& event);
	void showProgress(const engine::AssetUpdater::Event& event);
	void retryOrGiveUp();
	void showStatus(const char* text, float anchorY);
	void openLetterGridAfterAssets();
	void removeListener();

	engine::Ref<engine::AssetUpdater> assetUpdater; // null once the update has ended well
	engine::Label* progressLabel = nullptr;
	engine::Label* statusLabel = nullptr;
	engine::Ref<engine::NamedListener> updateListener; // registered as long as it is there
	engine::Menu* retryMenu = nullptr;

	static int failedUpdateCount; // since the program's start or the last error shown
};
