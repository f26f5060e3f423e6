/*
 * Runs the download screen against a small HTTP server inside the test. The constructor writes an
 * old manifest with the server's address to the writable folder and puts a newer one with a single
 * picture on the server, so opening the screen starts a download. Tests then spoil a file or the
 * address, step the game with runUntil, and look at the labels and at the requests the server saw.
 * The game's time is simulated but the server's is real, so the waiting steps also sleep.
 */
#include "engine/updater/Sha256.h"
#include "menus/AssetsDownloaderScene.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "tests/support/Game.h"
#include "tests/support/HttpServer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

using namespace engine;

namespace {

constexpr const char* kConfiguring = "Configuring Assets..";
constexpr const char* kError = "Sorry, Configuration Error.\n Please Check Internet Connection & Try Again.";
constexpr const char* kManifest = "project_my.manifest";
constexpr const char* kVersionFile = "project_my.version";

class DownloadScreen : public testing::Test, protected Game {
protected:
	/// Offers one picture, and lets the game know of the server.
	explicit DownloadScreen(const Device& device = kPhone) : Game(device) {
		const std::string asset =
			"<key>a.png</key><dict><key>size</key><integer>3</integer><key>sha256</key><string>" +
			Sha256::of("abc") + "</string></dict>";
		// The server is a member and so is built before this body runs. Version 1 here and 2 over
		// there make an update due.
		ship(server.url());
		server.put(kVersionFile, {manifest(2, "")});
		server.put(kManifest, {manifest(2, asset)});
		server.put("a.png", {"abc"});
	}

	void ship(const std::string& url) {
		Files::get().write(stage.writableFolder() + kManifest, manifest(1, "", url));
	}
	static std::string manifest(int version, const std::string& assets, const std::string& url = {}) {
		return "<plist version=\"1.0\"><dict><key>version</key><integer>" + std::to_string(version) +
		       "</integer><key>url</key><string>" + url + "</string><key>assets</key><dict>" + assets +
		       "</dict></dict></plist>";
	}
	void openScreen() {
		Director::get().runScene(AssetsDownloaderScene::createScene());
		stage.run(0.1f);
	}
	/// Runs the game until `isReached`, for ten seconds at most.
	template <typename Predicate>
	bool runUntil(const Predicate& isReached) {
		// 2,000 pauses of 5 ms make the ten seconds, in which the game lives through 33 of its
		// own. The condition is asked once more for the result, so it must bear a second call
		// right after it came true.
		for (int i = 0; i < 2'000 && !isReached(); ++i)
			runOneStep(std::chrono::milliseconds(5));
		return isReached();
	}
	/// The server answers in real time.
	void runOneStep(std::chrono::milliseconds pause) {
		stage.run(1.0f / 60.0f);
		std::this_thread::sleep_for(pause);
	}
	bool isShowing(const char* text) const { return labelWith(screen(), text) != nullptr; }
	const Label* retryButton() const { return labelWith(screen(), "Tap Here To Retry"); }
	// The label can be in the tree and hidden, so finding it isn't enough.
	bool isRetryOffered() const { return retryButton() && retryButton()->isVisibleInTree(); }
	// Taking the requests empties the server's list, so a count covers the time since the last
	// call, whatever path that one asked for.
	int countOfRequests(const std::string& path) {
		const std::vector<std::string> requests = server.takeRequests();
		return static_cast<int>(std::ranges::count(requests, path));
	}

	HttpServer server;
};

class SmallDownloadScreen : public DownloadScreen {
protected:
	SmallDownloadScreen() : DownloadScreen(kSmallWindow) {}
};

} // namespace

TEST_F(DownloadScreen, OpensTheLetterGridWhenAllIsThere) {
	const std::string downloaded = GameManager::getInstance()->getAssetDownloadableStoragePath() + "a.png";
	openScreen();
	EXPECT_TRUE(isShowing(kConfiguring));
	EXPECT_TRUE(runUntil([&] { return isShowing("100.00%"); }));
	stage.screenshot("download");
	EXPECT_TRUE(runUntil([&] { return shown<GameLevelSelectScene>(); }));
	EXPECT_EQ(Files::get().read(downloaded), "abc");
}

TEST_F(DownloadScreen, OpensTheLetterGridWithoutAManifest) {
	Files::get().remove(stage.writableFolder() + kManifest);
	// The screen fades in for longer than it stays.
	Director::get().replaceScene(AssetsDownloaderScene::createScene(), Transition::Fade, 1.0f);
	// At 0.9 s the fade of 1 s is still running, and the screen must not have left; 0.7 s later
	// the letter grid has to be there.
	stage.run(0.9f);
	EXPECT_TRUE(isShowing(kConfiguring));
	EXPECT_TRUE(isShowing("0%"));
	stage.run(0.7f);
	EXPECT_TRUE(shown<GameLevelSelectScene>());
}

TEST_F(DownloadScreen, TriesFourTimesMoreBeforeItShowsAnError) {
	server.put("a.png", {"", 404});
	openScreen();
	int requests = 0;
	EXPECT_TRUE(runUntil([&] {
		// Counts are added up because each call takes the requests away. The last call also clears
		// the list for the count after the retry.
		requests += countOfRequests("a.png");
		return isRetryOffered();
	}));
	EXPECT_EQ(requests, 5);
	EXPECT_TRUE(isShowing(kError));
	EXPECT_TRUE(isShowing("")) << "the progress";
	EXPECT_GT(stage.screenshot("download_error"), kFewColours);

	server.put("a.png", {"abc"});
	stage.tap(retryButton());
	EXPECT_TRUE(isShowing(kConfiguring));
	EXPECT_FALSE(isRetryOffered());
	EXPECT_TRUE(runUntil([&] { return shown<GameLevelSelectScene>(); }));
	EXPECT_EQ(countOfRequests("a.png"), 1);
}

TEST_F(DownloadScreen, OffersARetryWheneverTheServerIsGone) {
	server.remove(kVersionFile);
	openScreen();
	for (int i = 0; i < 3; ++i) {
		EXPECT_TRUE(runUntil([&] { return isRetryOffered(); }));
		EXPECT_TRUE(isShowing(kError));
		// One request a round: a missing version file, unlike a missing picture, isn't tried again
		// by itself.
		EXPECT_EQ(countOfRequests(kVersionFile), 1);
		stage.tap(retryButton());
	}
}

TEST_F(DownloadScreen, OffersARetryWhenTheServersAddressIsRefused) {
	ship("http://assets.invalid/");
	openScreen();
	EXPECT_TRUE(runUntil([&] { return isRetryOffered(); }));
}

TEST_F(DownloadScreen, HomeWinsOverTheLetterGrid) {
	openScreen();
	ASSERT_TRUE(runUntil([&] { return isShowing("100.00%"); }));
	// The finished screen waits a moment before it moves on, and a tap on home in that time has to
	// win.
	stage.run(0.3f);
	ASSERT_TRUE(shown<AssetsDownloaderScene>());
	stage.tap(button("btn_home.png"));
	stage.run(2.0f);
	EXPECT_TRUE(shown<GameHomeAutomatedScene>());
}

TEST_F(DownloadScreen, MayBeLeftAtAnyMoment) {
	server.put("a.png", {.content = "abc", .cutAfter = 1, .fallsSilent = true});
	// Leaves after 0 to 19 steps, so that home is pressed at different points of an unfinished
	// download.
	for (int steps = 0; steps < 20; ++steps) {
		openScreen();
		for (int i = 0; i < steps; ++i)
			runOneStep(std::chrono::milliseconds(1));
		stage.tap(button("btn_home.png"));
		stage.run(1.2f);
		EXPECT_TRUE(shown<GameHomeAutomatedScene>());
	}
}

TEST_F(SmallDownloadScreen, LeavesItsErrorRoomAboveTheRetryButton) {
	server.remove(kVersionFile);
	openScreen();
	ASSERT_TRUE(runUntil([&] { return isRetryOffered(); }));
	stage.screenshot("download_error_small");
	const Label* error = labelWith(screen(), kError);
	// A node's own origin is its lower left corner, so y 0 is the error's lower edge, and the
	// button's height gives its upper edge.
	const float lowerEdge = error->toWorldSpace({0.0f, 0.0f}).y;
	const float buttonEdge = retryButton()->toWorldSpace({0.0f, retryButton()->contentSize().height}).y;
	EXPECT_GT(lowerEdge, buttonEdge);
	EXPECT_LE(error->contentSize().width, Director::get().visibleRect().size.width);
}
