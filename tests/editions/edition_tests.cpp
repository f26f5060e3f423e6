// What has to hold in the edition of any language. `check` builds and runs these for several.

#include "app/Application.h"
#include "app/Edition.h"
#include "app/GameManager.h"
#include "app/LocalizationManager.h"
#include "menus/GameLevelSelectScene.h"
#include "tests/support/Stage.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// A little longer than the fade of one second in open(), so that the transition is over when the
// next scene comes.
constexpr float kTransition = 1.1f; // seconds

// The assertion leaves this function alone: after a refused scene the test goes on with the next
// one.
void open(Stage& stage, const Ref<Scene>& scene) {
	ASSERT_TRUE(Director::get().replaceScene(scene, Transition::Fade, 1.0f));
	stage.run(kTransition);
}

/// Lines that speak of something missing or damaged.
std::vector<std::string> complaints(const Stage& stage) {
	// A line is listed once, even if it holds several of the words. They are compared letter by
	// letter, case included, so they have to be spelled as in the log.
	std::vector<std::string> found;
	for (const std::string& line : stage.log)
		for (const char* word : {"missing", "damaged", "can't", "no strokes", "No Memeber"})
			if (line.find(word) != std::string::npos) {
				found.push_back(line);
				break;
			}
	return found;
}

} // namespace

TEST(Edition, OpensEveryLetterWithNothingMissing) {
	Stage stage;
	Application application;
	ASSERT_TRUE(application.launch());
	stage.run(3.0f);
	const std::string edition = editionLanguageCode;
	EXPECT_GT(stage.screenshot("editions/" + edition + "_home"), 100);

	LocalizationManager* languages = LocalizationManager::getInstance();
	const auto categories = languages->getAllCategoriesForCurrentLangauge();
	ASSERT_FALSE(categories.empty());
	for (const auto& category : categories) {
		// createScene takes no arguments, so the category has to be chosen before its scene is
		// made, and likewise the letter below.
		languages->setCurrentLanguageSelectedCategory(category->key);
		open(stage, GameLevelSelectScene::createScene());
		stage.screenshot("editions/" + edition + "_" + category->key);

		const auto letters = languages->getLettersModalForCurrentlySelectedCategory();
		EXPECT_FALSE(letters.empty()) << category->key;
		for (const auto& letter : letters) {
			GameManager::getInstance()->setSelectedLetterModal(letter.get());
			open(stage, LetterTracingScene::createScene());
		}
		// The other letters are left as soon as their fade is over; the last one gets two seconds
		// more before its picture is taken.
		stage.run(2.0f);
		stage.screenshot("editions/" + edition + "_" + category->key + "_last_letter");
	}
	// Compared with an empty list rather than asked whether it is empty, so that a failure prints
	// the lines.
	EXPECT_EQ(complaints(stage), std::vector<std::string>{});
}
