// The tracing screen on all devices: nothing lies over anything else. Leaves a picture of each stage to look
// at.

#include "letters/WritingSystem.h"
#include "tests/support/Game.h"
#include "tracing/LetterTracingScene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kPen = 12.0f;    // units from a stroke's middle to its edge
constexpr float kLineGap = 0.2f; // share of a text's height that is empty, above and below

using Case = std::tuple<Device, bool, int>; // whether it reads from left to right, and the vowel's place

std::string nameOfCase(const Case& layout) {
	const auto& [device, leftToRight, letter] = layout;
	return std::string(device.name) + (leftToRight ? "_" : "_rtl_") + std::to_string(letter);
}

class TracingLooks : public testing::TestWithParam<Case> {
protected:
	TracingLooks() : game(std::get<Device>(GetParam())) {}

	void shoot(const char* stage) {
		EXPECT_GT(game.stage.screenshot("tracing/" + nameOfCase(GetParam()) + "_" + stage), kFewColours);
	}

	Game game;
};

bool isBelow(const Node* node, const Node* ancestor) {
	while (node && node != ancestor)
		node = node->parent();
	return node;
}

Rect placeOf(const Node* node) {
	Rect place({}, node->contentSize());
	if (dynamic_cast<const Label*>(node))
		place = {0.0f, place.size.height * kLineGap, place.size.width,
		         place.size.height * (1.0f - 2.0f * kLineGap)};
	const Vec2 corner = node->toWorldSpace(place.origin);
	const Vec2 across = node->toWorldSpace({place.maxX(), place.maxY()}) - corner;
	return {corner, {across.x, across.y}};
}

/// The buttons and texts that can be seen.
void collect(const Node* node, std::vector<const Node*>& things) {
	if (!node->isVisible())
		return;
	if (dynamic_cast<const SpriteMenuItem*>(node) || dynamic_cast<const Label*>(node))
		if (placeOf(node).intersects(Director::get().visibleRect()))
			things.push_back(node);
	for (const Ref<Node>& child : node->children())
		collect(child.get(), things);
}

std::string nameOf(const Node* node) {
	if (const auto* label = dynamic_cast<const Label*>(node))
		return "\"" + label->text() + "\"";
	const Vec2 place = placeOf(node).centre();
	return "the button at " + std::to_string(place.x) + "," + std::to_string(place.y);
}

/// Whether the pen passes through.
bool crosses(const TracingLetterSpriteHolder* letter, const std::string& key, const Rect& place) {
	const float reach = kPen * letter->scaleX();
	const Rect around(place.minX() - reach, place.minY() - reach, place.size.width + 2.0f * reach,
	                  place.size.height + 2.0f * reach);
	for (const auto& stroke : letters::pointsOf(*letters::burmese.find(key)).tracePoints)
		for (const Vec2 point : stroke)
			if (around.contains(letter->toWorldSpace(point)))
				return true;
	return false;
}

} // namespace

TEST_P(TracingLooks, NothingLiesOverAnythingElse) {
	const auto& [device, leftToRight, index] = GetParam();
	LocalizationManager* languages = LocalizationManager::getInstance();
	languages->languages.front()->isLeftToRight = leftToRight;
	languages->setCurrentLanguageSelectedCategory("vowels");
	languages->loadLettersModalForCurrentlySelectedCategory();
	const auto letters = languages->getLettersModalForCurrentlySelectedCategory();
	GameManager::getInstance()->setSelectedLetterModal(letters[static_cast<std::size_t>(index)].get());
	Director::get().runScene(LetterTracingScene::createScene());
	game.stage.run(0.8f);
	shoot("1_flies_in");
	game.stage.run(3.0f);
	shoot("2_draws_itself");
	while (game.stage.countOfSound("start_tracing_magical_effect.mp3") == 0)
		game.stage.run(0.1f);
	game.stage.run(3.0f);
	shoot("3_guided");
	game.stage.tap(game.button("btn_menu.png"));
	game.stage.run(0.2f);
	shoot("4_neighbours");

	std::vector<const Node*> things;
	collect(game.screen(), things);
	EXPECT_GT(things.size(), 8u);
	const auto* letter = find<TracingLetterSpriteHolder>(
		game.screen(), [](TracingLetterSpriteHolder* holder) { return holder->isVisible(); });
	const std::string key = letters[static_cast<std::size_t>(index)]->alias;
	for (std::size_t i = 0; i < things.size(); ++i) {
		// A high letter leaves a low screen no room for the marks above its neighbours' names.
		const bool isName = dynamic_cast<const LabelMenuItem*>(things[i]->parent());
		EXPECT_TRUE((isName && device.name == kSmallWindow.name) || !crosses(letter, key, placeOf(things[i])))
			<< "the letter lies over " << nameOf(things[i]);
		for (std::size_t j = 0; j < i; ++j)
			EXPECT_TRUE(isBelow(things[i], things[j]) || !placeOf(things[i]).intersects(placeOf(things[j])))
				<< nameOf(things[i]) << " lies over " << nameOf(things[j]);
	}
}

/// Images that no screen shows give their memory back, and have to be there again when they are needed.
TEST(LetterImages, AreThereAgainWhenTheyAreNeeded) {
	Game game;
	LocalizationManager* languages = LocalizationManager::getInstance();
	for (const char* category : {"vowels", "consonants", "digits", "vowels"}) {
		SCOPED_TRACE(category);
		languages->setCurrentLanguageSelectedCategory(category);
		languages->loadLettersModalForCurrentlySelectedCategory();
		const Ref<LetterModal> letter = languages->getLettersModalForCurrentlySelectedCategory()[2];
		GameManager::getInstance()->setSelectedLetterModal(letter.get());
		Director::get().runScene(LetterTracingScene::createScene());
		game.stage.run(1.5f); // it has flown in
		const std::vector<std::uint8_t> pixels = game.stage.draw();

		const Size image = SpriteFrameCache::get().frame(letter->sprite)->size;
		const Vec2 onLetter = letters::pointsOf(*letters::burmese.find(letter->alias)).tracePoints[0][20];
		const Vec2 place =
			Director::get().worldToFrame(Director::get().visibleRect().centre() + onLetter - image.centre());
		const std::size_t pixel =
			(static_cast<std::size_t>(place.y) * 1600 + static_cast<std::size_t>(place.x)) * 4;
		EXPECT_GT(pixels[pixel], 240) << "the letter is cream, all around it is blue";
	}
}

INSTANTIATE_TEST_SUITE_P(Devices, TracingLooks,
                         testing::Combine(testing::Values(kPhone, kTablet, kSmallWindow), testing::Bool(),
                                          testing::Values(2, 8)), // a high letter and the widest one
                         [](const auto& info) { return nameOfCase(info.param); });
