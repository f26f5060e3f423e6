/*
 * Puts four screens on the stage by hand and plays with each: a HUD that reports taps to a
 * delegate, a scene where dots are rubbed away in order, a grid that picks a language, and a bare
 * scene whose menu item ends the game. The tests bring a scene up through show(), which lets a
 * tenth of a second pass, then tap it or call its methods and look at the state that results.
 */
#include "menus/ChooseLettersGridScene.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/LanguageGridSelectionScene.h"
#include "tests/support/Game.h"
#include "tracing/GameProgressHUDLayer.h"
#include "tracing/HelloWorldScene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

/// The screens that nothing in the game opens.
class HiddenScreen : public testing::Test, protected Game {
protected:
	template <typename T>
	Ref<T> show(const Ref<T>& scene) {
		Director::get().runScene(scene);
		stage.run(0.1f);
		return scene;
	}
};

class Listener : public GameProgressHUDDelegate {
public:
	void btnProgressLevelMenuSelectedByUser(int buttonNumber) override { numbers.push_back(buttonNumber); }
	std::vector<int> numbers;
};

} // namespace

// The progress HUD.

TEST_F(HiddenScreen, ProgressHudTellsWhichStarWasTapped) {
	const Ref<Scene> scene = show(Scene::create());
	const auto layer = makeRef<GameProgressHUDLayer>();
	ASSERT_TRUE(layer->init());
	// init leaves the layer empty; its buttons come with the separate call below.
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
	// The listener was declared after the layer and is destroyed before it, so it is taken off
	// first. A tap without a delegate must do no harm.
	layer->setProgressHudDelegate(nullptr);
	stage.tap(labelWith(layer.get(), "1"));
}

// The experimental scene.

TEST_F(HiddenScreen, ExperimentalSceneLetsAFingerRubAndClearDots) {
	const Ref<HelloWorld> scene = HelloWorld::create();
	ASSERT_TRUE(scene);
	EXPECT_EQ(scene->children().size(), 1u);
	show(scene);
	// An empty list of touches must do no harm either.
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
	// This is the right dot, but the picture isn't under the finger, so the dot stays.
	move(dots[0]->position());
	EXPECT_EQ(scene->getNextDotIndex(), 0);
	auto* picture = find<ClippingNode>(scene.get());
	move(picture->position() + Vec2(60.0f, 40.0f));
	EXPECT_GT(stage.screenshot("hello_world"), kFewColours);
	picture->setPosition(dots[0]->position());
	// With the picture over the first dot, the second is still out of turn, and 5.01 units from
	// the first is just too far. At 5.0 each dot goes in its turn.
	move(dots[1]->position());
	move(dots[0]->position() + Vec2(-5.01f, 0.0f));
	EXPECT_EQ(scene->getNextDotIndex(), 0) << "only the next dot may go, and only from near by";
	for (const Ref<Sprite>& dot : dots)
		move(dot->position() + Vec2(-5.0f, 0.0f));
	EXPECT_EQ(scene->getNextDotIndex(), 8);
	EXPECT_EQ(dots[7]->opacity(), 0);
	// The index now stands at 8, one past the last dot, and a further touch must not look one up
	// there.
	move(dots[0]->position());
}

// The language grid.

TEST_F(HiddenScreen, LanguageGridSelectsALanguage) {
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
	// This is a key that Tamil doesn't have, so the first category expected below has to come from
	// the selection.
	languages->setCurrentLanguageSelectedCategory("of another language");
	const Ref<Scene> scene = show(LanguageGridSelectionScene::createScene());
	EXPECT_GT(stage.screenshot("language_grid"), kFewColours);

	stage.tap(labelWith(scene.get(), "தமிழ்"));
	stage.run(1.5f);
	EXPECT_TRUE(shown<GameHomeAutomatedScene>());
	EXPECT_EQ(languages->getCurrentTracingLanguageKey(), "ta");
	EXPECT_EQ(languages->getCurrentLanguageSelectedCategory(),
	          languages->getAllCategoriesForCurrentLangauge().front()->key);
	EXPECT_EQ(GameManager::getInstance()->getCurrentlyLearningLangaugeCodeFromDefaults(), "ta");
}

// The template scene.

TEST_F(HiddenScreen, TemplateSceneClosesTheGame) {
	const Ref<ChooseLettersGridScene> scene = show(ChooseLettersGridScene::createScene());
	EXPECT_TRUE(labelWith(scene.get(), "Hello World"));
	EXPECT_GT(stage.screenshot("template_scene"), 5);
	stage.tap(find<MenuItem>(scene.get()));
	EXPECT_TRUE(Director::get().hasEnded());
}
