/*
 * Plays the home screen as a user would: finds buttons, cards and lists by tag, place or text,
 * taps them, and checks logs, sounds, volumes, settings and the screen that follows. Each test
 * builds its own Home, a Game with lookups for this screen, so it can choose its device. Packs,
 * languages and settings live outside the screen; tests change them and call reopen() to have them
 * shown, or let time pass to see the screen notice by itself. Widgets looked up before a reopen
 * belong to the old screen.
 */
#include "app/Edition.h"
#include "app/GameSoundManager.h"
#include "engine/files/Settings.h"
#include "engine/platform/RatingPrompt.h"
#include "engine/platform/ShareSheet.h"
#include "engine/ui/ListView.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "menus/HomeControls.h"
#include "tests/support/Game.h"
#include "widgets/PopupLayer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

using namespace engine;

namespace {

class Home : public Game {
public:
	using Game::Game;

	/// Builds the screen anew, for what has changed behind it.
	void reopen() {
		Director::get().runScene(GameHomeAutomatedScene::createScene());
		stage.run(0.5f);
	}
	/// The lowest list on the screen.
	ListView* categories() const {
		return find<ListView>(screen(),
		                      [](ListView* list) { return list->isVisible() && list->position().y < 50.0f; });
	}
	// The two lists are told apart by their height on the screen. A hidden list is found too, so
	// that a test can ask whether it shows.
	ListView* languages() const {
		return find<ListView>(screen(), [](ListView* list) { return list->position().y > 50.0f; });
	}
	// Relies on the music being the first sound in the stage's list.
	float musicVolume() const { return Audio::get().volume(stage.sounds.front().id); }
	int clicks() const { return stage.countOfSound("button_click.mp3"); }
};

// Outside Home this name means the manager, while home.languages() is the list on the screen.
LocalizationManager* languages() {
	return LocalizationManager::getInstance();
}

using Lines = std::vector<std::string>;

} // namespace

// The controls at the edges.

TEST(HomeScreen, EachButtonSaysAndDoesItsOwn) {
	Home home;
	Lines calls;
	// The handlers sit in objects that outlive the test and capture its locals, so they are
	// emptied again at the end.
	RatingPrompt::get().onShow = [&](bool forced) { calls.push_back(forced ? "rate now" : "rate some day"); };
	ShareSheet::get().onShare = [&](const ShareRequest& request) {
		calls.push_back(request.text + "|" + request.title + "|" + request.image + "|" + request.link);
	};
	Platform::get().openUrl = [&](const std::string& url) {
		calls.push_back("open " + url);
		return true;
	};
	const LanguageModal* language = languages()->getCurrentSelectedLangaugeValueModal();
	const std::string shared = "Checkout this Great App|Download This APP NOW||" + storePageOf(*language);
	// The order counts: sound and music are each pressed twice, and the second press finds what
	// the first one left.
	const struct {
		int button;
		Lines log;
		Lines calls;
	} cases[] = {
		{menus::kButtonSound, {"kButtonSoundTag ", "all  sound on - make it off!"}, {}},
		{menus::kButtonSound, {"kButtonSoundTag ", "all  sound off - make it on!"}, {}},
		{menus::kButtonMusic, {"kButtonBgTag ", "currently bg music off!"}, {}},
		{menus::kButtonMusic, {"kButtonBgTag ", "currently bg music on!"}, {}},
		{menus::kButtonRate, {}, {"rate now"}},
		{menus::kButtonShare, {"kButtonShare ", "kButtonRateApp Android "}, {shared}},
		{menus::kButtonStore, {}, {std::string("open ") + makerPageUrl}},
	};
	for (const auto& [button, log, expectedCalls] : cases) {
		SCOPED_TRACE(button);
		home.stage.takeLog();
		calls.clear();
		home.stage.tap(home.button(button));
		EXPECT_EQ(home.stage.takeLog(), log);
		EXPECT_EQ(calls, expectedCalls);
	}
	RatingPrompt::get().onShow = {};
	ShareSheet::get().onShare = {};
	Platform::get().openUrl = {};
}

TEST(HomeScreen, TextsAnswerOnTheirWholePlates) {
	Home home;
	for (const int button : {menus::kButtonRate, menus::kButtonShare, menus::kButtonStore}) {
		const int clicks = home.clicks();
		// The first two places lie on the plate, far from its middle, and click; the third, 25
		// above the middle, is off it. Hence two clicks from three taps.
		for (const Vec2 place : {Vec2(-74.0f, 15.0f), Vec2(96.0f, -15.0f), Vec2(0.0f, 25.0f)}) {
			home.stage.tap(middleOf(home.button(button)) + place);
			home.stage.run(0.5f);
		}
		EXPECT_EQ(home.clicks(), clicks + 2) << button;
	}
}

TEST(HomeScreen, OffersOnlyOnAndroidWhatBelongsThere) {
	const Home home(kTablet);
	for (const int button : {menus::kButtonShare, menus::kButtonStore, menus::kButtonExit})
		EXPECT_FALSE(home.button(button));
	for (const int button :
	     {menus::kButtonSound, menus::kButtonMusic, menus::kButtonRate, menus::kButtonPlay})
		EXPECT_TRUE(home.button(button));
}

TEST(HomeScreen, MovesItsButtonsOnlyForListsThatReachThem) {
	Home home(kTablet);
	const auto height = [&](int button) { return middleOf(home.button(button)).y; };
	const float rate = height(menus::kButtonRate);
	EXPECT_FLOAT_EQ(rate, Sprite::withFrame("btn_share_press.png")->contentSize().height);
	EXPECT_FLOAT_EQ(height(menus::kButtonPlay), 300.0f);
	// The added languages make the list reach the buttons: rate now stands above its upper edge,
	// and play moves from 300 to 550.
	addLanguages({{"a", "A", "A"}, {"b", "B", "B"}, {"c", "C", "C"}, {"d", "D", "D"}});
	home.reopen();
	EXPECT_GT(height(menus::kButtonRate), home.languages()->boundingBox().maxY());
	EXPECT_FLOAT_EQ(height(menus::kButtonPlay), 550.0f);
}

TEST(HomeScreen, SwitchesShowAndKeepTheSettings) {
	Home home;
	const auto isOn = [&](int button) {
		return static_cast<ToggleMenuItem*>(home.button(button))->selectedIndex() == 0;
	};
	EXPECT_TRUE(isOn(menus::kButtonSound) && isOn(menus::kButtonMusic));
	EXPECT_FLOAT_EQ(home.musicVolume(), 1.0f);

	const int clicks = home.clicks();
	// Music that is off still plays faintly: 1.0 drops to 0.05 at the tap, is 0.1 when the screen
	// opens with it off, and returns to 1.0.
	home.stage.tap(home.button(menus::kButtonMusic));
	EXPECT_FLOAT_EQ(home.musicVolume(), 0.05f);
	home.stage.tap(home.button(menus::kButtonSound));
	EXPECT_EQ(home.clicks(), clicks + 2) << "the press that silences the game is still heard";
	Settings::get().reload(); // as after a power cut
	home.reopen();
	EXPECT_FALSE(isOn(menus::kButtonSound) || isOn(menus::kButtonMusic));
	EXPECT_FLOAT_EQ(home.musicVolume(), 0.1f);

	// The press that brings the sound back is itself silent, so the count stays; the next one is
	// heard.
	home.stage.tap(home.button(menus::kButtonSound));
	EXPECT_EQ(home.clicks(), clicks + 2);
	home.stage.tap(home.button(menus::kButtonMusic));
	EXPECT_EQ(home.clicks(), clicks + 3);
	EXPECT_FLOAT_EQ(home.musicVolume(), 1.0f);
	EXPECT_TRUE(isOn(menus::kButtonSound) && isOn(menus::kButtonMusic));
}

TEST(HomeScreen, AsksBeforeItClosesTheGame) {
	Home home;
	// Both places are looked up before the popup opens, to be tapped while it covers the screen.
	const Vec2 play = middleOf(home.button(menus::kButtonPlay));
	const Vec2 category = middleOf(home.categories()->items().front().get());
	// The first answer has to leave the game running, which the second round checks as it begins.
	for (const char* answer : {"No", "Yes, Close App"}) {
		EXPECT_FALSE(Director::get().hasEnded());
		home.stage.tap(home.button(menus::kButtonExit));
		home.stage.run(0.5f);
		ASSERT_TRUE(home.shown<PopupLayer>());
		home.stage.screenshot("menus/exit");
		home.stage.tap({20.0f, 20.0f});
		home.stage.tap(play + Vec2(0.0f, 40.0f));
		home.stage.tap(category);
		home.stage.run(0.5f);
		EXPECT_TRUE(home.shown<PopupLayer>()) << "nothing behind the popup can be pressed";
		home.stage.tap(labelWith(home.screen(), answer));
		EXPECT_FALSE(home.shown<PopupLayer>());
	}
	EXPECT_TRUE(Director::get().hasEnded());
}

// The way to the letters.

TEST(HomeScreen, TheFirstChoiceThatLeavesWins) {
	Home home;
	home.usePack({1, 2, 3});
	home.reopen();
	const auto& cards = home.categories()->items();
	// A chosen card waits a moment before the screen changes. Within that time another card, the
	// exit and the play button change nothing, and the second card wins; its key is category1, as
	// keys count from 0.
	home.stage.tap(cards[1].get());
	home.stage.run(0.05f);
	home.stage.tap(cards[2].get());
	home.stage.tap(home.button(menus::kButtonExit));
	EXPECT_FALSE(home.shown<PopupLayer>());
	home.stage.tap(home.button(menus::kButtonPlay));
	EXPECT_FALSE(Director::get().isInTransition()) << "the category's pause isn't over";
	home.stage.run(0.2f);
	EXPECT_TRUE(Director::get().isInTransition());
	home.stage.run(1.0f);
	ASSERT_TRUE(home.shown<GameLevelSelectScene>());
	EXPECT_EQ(languages()->getCurrentLanguageSelectedCategory(), "category1");

	// The category stays chosen, and the play button opens it at once.
	home.reopen();
	home.stage.tap(home.button(menus::kButtonPlay));
	EXPECT_TRUE(Director::get().isInTransition());
	EXPECT_TRUE(labelWith(home.screen(), "2"));
	EXPECT_TRUE(labelWith(home.screen(), "Tap The Letter To Begin"));
}

TEST(HomeScreen, ATouchBesideTheCardsChoosesNothing) {
	Home home;
	home.usePack({1, 2});
	home.reopen();
	const auto& cards = home.categories()->items();
	// The tap falls 5 units beside the first card, and the swipe starts on one card and ends on
	// another; neither is a choice.
	const Vec2 gap = (middleOf(cards[0].get()) + Vec2(cards[0]->contentSize().width * 0.5f + 5.0f, 0.0f));
	home.stage.takeLog();
	home.stage.tap(gap);
	home.stage.swipe({middleOf(cards[0].get()), middleOf(cards[1].get())});
	home.stage.run(1.5f);
	EXPECT_TRUE(home.shown<GameHomeAutomatedScene>());
	EXPECT_FALSE(home.stage.hasLogged("select child end index"));
}

TEST(HomeScreen, CategoriesAreRefilledOnlyWhenTheyChangedAndNoFingerIsOnThem) {
	Home home;
	home.reopen();
	// Holding the card keeps its memory in use, so a refilled list can't put a new card at the
	// same address and pass for unchanged.
	const Ref<Widget> card = home.categories()->items().front();
	home.stage.run(2.5f);
	EXPECT_EQ(home.categories()->items().front(), card);

	home.reopen();
	const Ref<Widget> held = home.categories()->items().front();
	home.stage.press(middleOf(held.get()));
	// The pack changes while the finger is down, and the old card has to stay. The finger then
	// leaves the list before it lifts, so that lifting chooses nothing.
	home.usePack({5});
	home.stage.run(2.5f);
	EXPECT_EQ(home.categories()->items().front(), held);
	home.stage.drag({400.0f, 300.0f});
	home.stage.lift({400.0f, 300.0f});

	home.reopen();
	home.usePack({5, 6});
	home.stage.run(2.5f);
	EXPECT_EQ(home.categories()->items().size(), 2u);

	// The pack hasn't changed since the last filling, so a check for changes alone would leave the
	// new list empty.
	home.categories()->removeFromParent();
	home.shown<GameHomeAutomatedScene>()->setupSelectedLanguageCategoryList();
	EXPECT_EQ(home.categories()->items().size(), 2u) << "a new list shows them too";
}

// Several languages, and none.

TEST(HomeScreen, AnotherLanguageBringsItsCategories) {
	Home home;
	EXPECT_FALSE(home.languages()->isVisible());
	addLanguages({{"en", "English", "English"},
	              {"id", "Indonesian", "Bahasa Indonesia"},
	              {"ms", "Malay", "Bahasa Melayu"}});
	home.reopen();
	ASSERT_TRUE(home.languages()->isVisible());
	const auto& clouds = home.languages()->items();

	// A finger on a category keeps its language.
	const Vec2 category = middleOf(home.categories()->items().front().get());
	home.stage.press(category, 1);
	home.stage.tap(clouds[1].get());
	EXPECT_EQ(languages()->getCurrentTracingLanguageKey(), editionLanguageCode);
	// Finger 1 moves away before it lifts, so that it doesn't choose the category it held.
	home.stage.drag({400.0f, 300.0f}, 1);
	home.stage.lift({400.0f, 300.0f}, 1);

	home.stage.tap(clouds[1].get());
	EXPECT_EQ(languages()->getCurrentTracingLanguageKey(), "en");
	EXPECT_EQ(languages()->getCurrentLanguageSelectedCategory(), "capital_letters");
	EXPECT_TRUE(labelWith(home.screen(), "English  [English]"));
	EXPECT_TRUE(labelWith(home.categories(), "abc"));
}

TEST(HomeScreen, CategoryNamesStandWithinTheirCardsInAllLanguages) {
	constexpr float kRimAbove = 2.5f;
	constexpr float kRimBelow = 5.5f;
	Home home;
	int names = 0;
	const std::filesystem::path catalogue = Files::get().fullPath("available_languages.json");
	for (const auto& pack : std::filesystem::directory_iterator(catalogue.parent_path())) {
		SCOPED_TRACE(pack);
		languages()->updateJsonDocuemtForSelectedLangauge(pack.path().stem());
		Director::get().runScene(GameHomeAutomatedScene::createScene());
		for (const Ref<Widget>& card : home.categories()->items()) {
			const auto* name = find<Label>(card.get());
			const Rect ink = name->inkRect();
			// foot is where the label's origin lies in the card, and ink is measured from that
			// origin, so their sum is the ink's place in the card.
			const float foot = card->toNodeSpace(name->toWorldSpace({})).y;
			EXPECT_GT(foot + ink.minY(), kRimBelow) << name->text();
			EXPECT_LT(foot + ink.maxY(), card->contentSize().height - kRimAbove) << name->text();
			++names;
		}
	}
	// Catches a folder or lists that came up empty, where the loop would have checked nothing.
	EXPECT_GT(names, 100);
}

TEST(HomeScreen, ScrollsToTheCurrentLanguage) {
	Home home;
	addLanguages({{"aa", "A", "A"}, {"bb", "B", "B"}, {"cc", "C", "C"}, {"dd", "D", "D"}, {"ee", "E", "E"}});
	// The current language came first in the list; reversed, it is the last, out of reach until
	// the list scrolls. Half a second after opening that hasn't begun.
	std::ranges::reverse(languages()->languages);
	home.reopen();
	EXPECT_EQ(home.languages()->scrollOffset(), 0.0f);
	home.stage.run(2.5f);
	EXPECT_TRUE(isWithinReach(home.languages()->items().back().get()));
	EXPECT_LT(home.languages()->scrollOffset(), -100.0f);
}

TEST(HomeScreen, ALanguageWithEqualCategoriesStartsWithItsFirstOneToo) {
	Home home;
	addLanguages({{"xx", "Other", "Other"}});
	home.usePack({1, 2});
	const std::string pack = home.stage.writableFolder() + editionLanguageCode + ".json";
	// Both languages get the same pack, so category1 exists in xx as well and could stay chosen by
	// mistake.
	Files::get().write(home.stage.writableFolder() + "xx.json", Files::get().read(pack).value());
	home.reopen();
	languages()->setCurrentLanguageSelectedCategory("category1");
	home.stage.tap(home.languages()->items()[1].get());
	EXPECT_EQ(languages()->getCurrentTracingLanguageKey(), "xx");
	EXPECT_EQ(languages()->getCurrentLanguageSelectedCategory(), "category0");
}

TEST(HomeScreen, WorksWithoutAnyLanguage) {
	Home home;
	home.usePack({});
	// With neither categories nor languages left, no code on the way may count on a first or
	// current one, and the letter grid must still open and lead back.
	languages()->languages.clear();
	home.reopen();
	home.stage.takeLog();
	home.stage.tap(home.button(menus::kButtonShare));
	EXPECT_EQ(home.stage.takeLog(),
	          (Lines{"kButtonShare ", "kButtonRateApp Android ", "There is no language to share"}));
	home.open(home.button(menus::kButtonPlay));
	EXPECT_TRUE(home.shown<GameLevelSelectScene>());
	home.open(home.button("btn_home.png"));
	EXPECT_TRUE(home.shown<GameHomeAutomatedScene>());
}
