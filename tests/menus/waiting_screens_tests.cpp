/*
 * Puts screens straight on the director and checks what they show and how they answer taps: the
 * progress HUD, the experimental scene, the language grid, the template scene and the download
 * screen. The download tests add an HTTP server and a local manifest to the shared fixture, so
 * that the screen finds a newer version with one picture to fetch. The server answers in real time
 * while the game's clock is stepped by hand, so these tests move both on in small steps until a
 * condition holds.
 */
#include "engine/ui/Menu.h"
#include "engine/updater/Sha256.h"
#include "menus/AssetsDownloaderScene.h"
#include "menus/ChooseLettersGridScene.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "menus/LanguageGridSelectionScene.h"
#include "tests/menus/Screens.h"
#include "tests/support/HttpServer.h"
#include "tracing/GameProgressHUDLayer.h"
#include "tracing/HelloWorldScene.h"

#include <gtest/gtest.h>

#include <thread>

using namespace engine;

namespace {

constexpr const char* kConfiguring = "Configuring Assets..";
constexpr const char* kError = "Sorry, Configuration Error.\n Please Check Internet Connection & Try Again.";
constexpr int kFewColours = 50; // fewer than a screen with pictures shows

/// The screens that nothing in the game opens yet.
class WaitingScreen : public testing::Test {
protected:
	// The stage is a member and so is built before this body runs, which lets the application
	// launch on it.
	WaitingScreen() { initApplication().launch(); }

	template <typename T>
	Ref<T> open(const Ref<T>& scene) {
		Director::get().runScene(scene);
		stage.run(0.1f);
		return scene;
	}
	bool isShowing(const char* text) { return labelWith(Director::get().runningScene(), text) != nullptr; }
	template <typename T>
	bool runs() {
		// The predicate accepts everything, so the type alone decides.
		return find<T>(Director::get().runningScene(), [](T*) { return true; }) != nullptr;
	}

	Stage stage;
};

class Listener : public GameProgressHUDDelegate {
public:
	void btnProgressLevelMenuSelectedByUser(int buttonNumber) override { numbers.push_back(buttonNumber); }
	std::vector<int> numbers;
};

} // namespace

// The progress HUD.

TEST_F(WaitingScreen, ProgressHudTellsWhichStarWasTapped) {
	const Ref<Scene> scene = open(Scene::create());
	const auto layer = makeRef<GameProgressHUDLayer>();
	ASSERT_TRUE(layer->init());
	// init() adds no children. The stars come from the separate call below, made once the delegate
	// is set.
	EXPECT_TRUE(layer->children().empty());
	Listener listener;
	layer->setProgressHudDelegate(&listener);
	layer->createHUDAndlayoutComponenetsForGameProgressHUD();
	scene->addChild(layer);
	stage.run(1.0f);
	EXPECT_GT(stage.screenshot("progress_hud"), kFewColours);

	for (const char* number : {"0", "1", "2"})
		stage.tap(labelWith(layer.get(), number));
	EXPECT_EQ(listener.numbers, (std::vector<int>{0, 1, 2}));
	EXPECT_TRUE(stage.hasLogged("Clicked Buton level tag 1 "));
	// The delegate is a plain pointer to a local variable, so it is taken back before the listener
	// goes. The tap after it has no expectation: it only has to get by without a delegate.
	layer->setProgressHudDelegate(nullptr);
	stage.tap(labelWith(layer.get(), "1"));
}

// The experimental scene.

TEST_F(WaitingScreen, ExperimentalSceneLetsAFingerRubAndClearDots) {
	const Ref<HelloWorld> scene = HelloWorld::create();
	ASSERT_TRUE(scene);
	EXPECT_EQ(scene->children().size(), 1u);
	open(scene);
	// Nothing is checked about these three calls themselves. The scene just has to go on working
	// after them, even with an empty list of touches.
	scene->touchesMoved({}, {});
	scene->eraseFeature();
	scene->addLetter();
	stage.run(2.0f);

	// Touches count only on the picture, which lies beside the dots.
	const auto move = [&](Vec2 point) {
		Touch touch;
		touch.location = point;
		scene->touchesMoved({touch}, {});
	};
	const auto& dots = scene->getSmokeDots();
	ASSERT_EQ(dots.size(), 8u);
	move(dots[0]->position());
	EXPECT_EQ(scene->getNextDotIndex(), 0);
	auto* picture = find<ClippingNode>(scene.get(), [](ClippingNode*) { return true; });
	move(picture->position() + Vec2(60.0f, 40.0f));
	EXPECT_GT(stage.screenshot("hello_world"), kFewColours);
	// With the picture over the dots touches count, so the next two fail for other reasons: dot 1
	// isn't next in order, and 5.01 is too far from dot 0.
	picture->setPosition(dots[0]->position());
	move(dots[1]->position());
	move(dots[0]->position() + Vec2(-5.01f, 0.0f));
	EXPECT_EQ(scene->getNextDotIndex(), 0) << "only the next dot may go, and only from near by";
	// A distance of 5 is still near enough. Touched in order, the eight dots take the index from 0
	// to 8.
	for (const Ref<Sprite>& dot : dots)
		move(dot->position() + Vec2(-5.0f, 0.0f));
	EXPECT_EQ(scene->getNextDotIndex(), 8);
	EXPECT_EQ(dots[7]->opacity(), 0);
	// All dots are gone and the index is 8, one past the last dot. A further touch must cope with
	// there being no next one.
	move(dots[0]->position());
}

// The language grid.

TEST_F(WaitingScreen, LanguageGridSelectsALanguage) {
	LocalizationManager* languages = LocalizationManager::getInstance();
	addLanguages({{"en", "English", "English"},
	              {"ta", "Tamil", "தமிழ்"},
	              {"hi", "Hindi", "हिन्दी"},
	              {"ar", "Arabic", "العربية"},
	              {"ja", "Japanese", "日本語"},
	              {"th", "Thai", "ไทย"},
	              {"pt", "Portuguese", "Português"},
	              {"id", "Indonesian", "Bahasa Indonesia"},
	              {"ru", "Russian", "Русский"},
	              {"ko", "Korean", "한국어"},
	              {"am", "Amharic", "አማርኛ"}});
	// No such category is in the language chosen below, so the choice has to replace it with that
	// language's first category, as checked at the end.
	languages->setCurrentLanguageSelectedCategory("of another language");
	const Ref<Scene> scene = open(LanguageGridSelectionScene::createScene());
	EXPECT_GT(stage.screenshot("language_grid"), kFewColours);

	// The grid is searched for the language's own name, the third entry above, and not for the
	// English one.
	stage.tap(labelWith(scene.get(), "தமிழ்"));
	stage.run(1.5f);
	EXPECT_TRUE(runs<GameHomeAutomatedScene>());
	EXPECT_EQ(languages->getCurrentTracingLanguageKey(), "ta");
	EXPECT_EQ(languages->getCurrentLanguageSelectedCategory(),
	          languages->getAllCategoriesForCurrentLangauge().front()->key);
	EXPECT_EQ(GameManager::getInstance()->getCurrentlyLearningLangaugeCodeFromDefaults(), "ta");
}

// The template scene.

TEST_F(WaitingScreen, TemplateSceneClosesTheGame) {
	const Ref<ChooseLettersGridScene> scene = open(ChooseLettersGridScene::createScene());
	EXPECT_TRUE(isShowing("Hello World"));
	// A lower bar than kFewColours, as this screen is only expected to show more than 5 colours.
	EXPECT_GT(stage.screenshot("template_scene"), 5);
	stage.tap(find<MenuItem>(scene.get(), [](MenuItem*) { return true; }));
	EXPECT_TRUE(Director::get().hasEnded());
}

// The download screen.

namespace {

class DownloadScreen : public WaitingScreen {
protected:
	/// Offers one picture, and lets the game know of the server.
	DownloadScreen() {
		// The three documents share these pieces. The local manifest has version 1 and no assets,
		// while the server offers version 2 and only its manifest lists a.png. The size and hash
		// given there fit the content "abc", so the download can be verified.
		const std::string head = "<plist version=\"1.0\"><dict><key>version</key><integer>";
		const std::string rest =
			"</integer><key>url</key><string>" + server.url() + "</string><key>assets</key><dict>";
		const std::string asset =
			"<key>a.png</key><dict><key>size</key><integer>3</integer><key>sha256</key><string>" +
			Sha256::of("abc") + "</string></dict>";
		const std::string end = "</dict></dict></plist>";
		Files::get().write(stage.writableFolder() + manifestName, head + "1" + rest + end);
		server.put("project_my.version", {head + "2" + rest + end});
		server.put(manifestName, {head + "2" + rest + asset + end});
		server.put("a.png", {"abc"});
	}

	// This open() hides the template of the base class, so that one must be called by its full
	// name.
	void open() { WaitingScreen::open(AssetsDownloaderScene::createScene()); }
	/// Runs the game until `isReached`, for ten seconds at most.
	template <typename Predicate>
	bool runUntil(const Predicate& isReached) {
		// Each step is 1/60 s for the game and 5 ms of real time for the server to answer, so 2000
		// steps are about 33 s on the game's clock. The predicate runs once more for the return
		// value, so one with side effects must allow for that.
		for (int i = 0; i < 2'000 && !isReached(); ++i) {
			stage.run(1.0f / 60.0f);
			std::this_thread::sleep_for(std::chrono::milliseconds(5));
		}
		return isReached();
	}
	bool isRetryOffered() {
		// The label can be in the scene while it is hidden, so finding it isn't enough.
		const Label* retry = labelWith(Director::get().runningScene(), "Tap Here To Retry");
		return retry && retry->isVisibleInTree();
	}
	void tapRetry() { stage.tap(labelWith(Director::get().runningScene(), "Tap Here To Retry")); }
	void tapHome() {
		// Takes the first sprite item found, which has to be the way home.
		stage.tap(find<SpriteMenuItem>(Director::get().runningScene(), [](SpriteMenuItem*) { return true; }));
	}
	int countOfRequests(const std::string& path) {
		// Taking the requests empties the server's list, so a call counts only what came since the
		// last one. Requests for other paths are dropped with them.
		const std::vector<std::string> requests = server.takeRequests();
		return static_cast<int>(std::count(requests.begin(), requests.end(), path));
	}

	// Both members are ready before the constructor's body, which needs the name and the server's
	// address.
	std::string manifestName = "project_my.manifest";
	HttpServer server;
};

} // namespace

TEST_F(DownloadScreen, OpensTheLetterGridWhenAllIsThere) {
	const std::string downloaded = GameManager::getInstance()->getAssetDownloadableStoragePath() + "a.png";
	open();
	EXPECT_TRUE(isShowing(kConfiguring));
	EXPECT_TRUE(runUntil([&] { return isShowing("100.00%"); }));
	stage.screenshot("download");
	EXPECT_TRUE(runUntil([&] { return runs<GameLevelSelectScene>(); }));
	EXPECT_EQ(Files::get().read(downloaded), "abc");
}

TEST_F(DownloadScreen, OpensTheLetterGridWithoutAManifest) {
	Files::get().remove(stage.writableFolder() + manifestName);
	// The screen fades in for longer than it stays.
	Director::get().replaceScene(AssetsDownloaderScene::createScene(), Transition::Fade, 1.0f);
	// After 0.9 s the fade of 1 s is still under way, so the first message and 0% must be there.
	// At 1.6 s in all, the grid has to be running.
	stage.run(0.9f);
	EXPECT_TRUE(isShowing(kConfiguring));
	EXPECT_TRUE(isShowing("0%"));
	stage.run(0.7f);
	EXPECT_TRUE(runs<GameLevelSelectScene>());
}

TEST_F(DownloadScreen, TriesFourTimesMoreBeforeItShowsAnError) {
	// Only the picture is missing. The version and the manifest are still served, so the screen
	// gets as far as the download.
	server.put("a.png", {"", 404});
	open();
	int requests = 0;
	EXPECT_TRUE(runUntil([&] {
		// The count is added up because each look takes the requests away. The extra look at the
		// end of runUntil() therefore counts nothing twice.
		requests += countOfRequests("a.png");
		return isRetryOffered();
	}));
	// The first try and four more.
	EXPECT_EQ(requests, 5);
	EXPECT_TRUE(isShowing(kError));
	EXPECT_TRUE(isShowing("")) << "the progress";
	EXPECT_GT(stage.screenshot("download_error"), kFewColours);

	server.put("a.png", {"abc"});
	tapRetry();
	// No time has passed since the tap, so the retry must change the screen at once.
	EXPECT_TRUE(isShowing(kConfiguring));
	EXPECT_FALSE(isRetryOffered());
	EXPECT_TRUE(runUntil([&] { return runs<GameLevelSelectScene>(); }));
	// The picture is there now, so the new round needs a single request.
	EXPECT_EQ(countOfRequests("a.png"), 1);
}

TEST_F(DownloadScreen, OffersARetryWheneverTheServerIsGone) {
	server.remove("project_my.version");
	open();
	for (int i = 0; i < 3; ++i) {
		EXPECT_TRUE(runUntil([&] { return isRetryOffered(); }));
		EXPECT_TRUE(isShowing(kError));
		// A missing version file is asked for once per round, without the repeats a picture gets.
		// Three rounds show that the retry works more than once.
		EXPECT_EQ(countOfRequests("project_my.version"), 1);
		tapRetry();
	}
}

TEST_F(DownloadScreen, HomeWinsOverTheLetterGrid) {
	open();
	ASSERT_TRUE(runUntil([&] { return isShowing("100.00%"); }));
	// A short wait after the download is complete, while the screen is still up but about to open
	// the grid. The assertion below makes sure that the grid hasn't come first.
	stage.run(0.3f);
	ASSERT_TRUE(runs<AssetsDownloaderScene>());
	tapHome();
	stage.run(2.0f);
	EXPECT_TRUE(runs<GameHomeAutomatedScene>());
}

TEST_F(DownloadScreen, MayBeLeftAtAnyMoment) {
	// The answer is cut after the first of its three bytes, so the picture can't be completed
	// before the screen is left.
	server.put("a.png", {.content = "abc", .cutAfter = 1, .fallsSilent = true});
	// Leaves after 0 to 19 extra frames, up to about 0.32 s, so that the tap falls into different
	// stages of the download. Each pass opens a new download screen in the same game, so what an
	// abandoned one leaves behind must not disturb the next.
	for (int steps = 0; steps < 20; ++steps) {
		open();
		for (int i = 0; i < steps; ++i) {
			stage.run(1.0f / 60.0f);
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
		tapHome();
		stage.run(1.2f);
		EXPECT_TRUE(runs<GameHomeAutomatedScene>());
	}
}
