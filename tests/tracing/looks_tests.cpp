// The tracing screen on all devices: nothing lies over anything else. Leaves a picture of each stage to look
// at.

#include "engine/render/ParticleSystem.h"
#include "letters/LetterClass.h"
#include "tests/support/Game.h"
#include "tests/support/Overlaps.h"
#include "tracing/LetterTracingScene.h"
#include "tracing/ScreenPlaces.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float kPen = 12.0f; // units from a stroke's middle to its edge

using Case = std::tuple<Device, bool, int>; // whether it reads from left to right, and the vowel's place

std::string nameOfCase(const Case& layout) {
	// Serves as the test's name and as part of the picture's, so it has to differ for each case
	// and use only letters, digits and underscores. A device called "x", read from right to left,
	// with letter 8 gives "x_rtl_8".
	const auto& [device, leftToRight, letter] = layout;
	return std::string(device.name) + (leftToRight ? "_" : "_rtl_") + std::to_string(letter);
}

class TracingLooks : public testing::TestWithParam<Case> {
protected:
	TracingLooks() : game(std::get<Device>(GetParam())) {}

	void shoot(const char* stage) {
		EXPECT_GT(game.stage.screenshot("tracing/" + nameOfCase(GetParam()) + "_" + stage), kFewColours);
	}

	/// Follows strokes of the letter that is to be traced.
	void trace(const letters::StrokePoints& strokes, std::size_t from, std::size_t to) {
		// Looked up at each call, because the screen can hold a hidden letter beside the visible
		// one. The end is exclusive: 0 to 1 follows the first stroke alone.
		const auto* letter = visibleLetter();
		for (std::size_t i = from; i < to; ++i) {
			std::vector<Vec2> way;
			for (const Vec2 point : strokes[i])
				way.push_back(letter->toWorldSpace(point));
			// One swipe for each stroke, so the finger is lifted in between.
			game.stage.swipe(way);
		}
	}

	TracingLetterSpriteHolder* visibleLetter() const {
		return find<TracingLetterSpriteHolder>(
			game.screen(), [](TracingLetterSpriteHolder* holder) { return holder->isVisible(); });
	}

	Game game;
};

/// The letters of a category, which becomes the selected one.
std::vector<Ref<LetterModal>> lettersOf(const std::string& category) {
	LocalizationManager* languages = LocalizationManager::getInstance();
	// The category has to be selected before loading, since loading goes by the selection.
	languages->setCurrentLanguageSelectedCategory(category);
	languages->loadLettersModalForCurrentlySelectedCategory();
	return languages->getLettersModalForCurrentlySelectedCategory();
}

/// Whether the pen passes through.
bool crosses(const TracingLetterSpriteHolder* letter, const std::string& key, const Rect& place) {
	// The pen's width is in the letter's own units while the place is in those of the world. At a
	// scale of 0.5 the 12 units become 6, added on each of the four sides.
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
	LocalizationManager::getInstance()->languages.front()->isLeftToRight = leftToRight;
	// This variable shares its name with the namespace. Names before "::" ignore variables, so
	// letters::pointsOf below still means the namespace.
	const auto letters = lettersOf("vowels");
	GameManager::getInstance()->setSelectedLetterModal(letters[static_cast<std::size_t>(index)].get());
	Director::get().runScene(LetterTracingScene::createScene());
	game.stage.run(0.8f);
	shoot("1_flies_in");
	game.stage.run(3.0f);
	shoot("2_draws_itself");
	// Waits for the sound rather than for a fixed time, so it does not matter how long the letter
	// takes to draw itself.
	while (game.stage.countOfSound("start_tracing_magical_effect.mp3") == 0)
		game.stage.run(0.1f);
	game.stage.run(3.0f);
	shoot("3_guided");
	// The neighbours are brought in before anything is measured, so that the fullest state of the
	// screen is the one checked.
	game.stage.tap(game.button("btn_menu.png"));
	game.stage.run(0.2f);
	shoot("4_neighbours");

	const std::vector<Thing> things = thingsIn(game.screen());
	// With an empty list the checks below would pass without having compared anything.
	EXPECT_GT(things.size(), 8u);
	expectNoOverlaps(things);
	// The letter is judged by its strokes and not by its rectangle, whose empty corners may well
	// reach under a button.
	const auto* letter = visibleLetter();
	for (const Thing& thing : things)
		EXPECT_FALSE(crosses(letter, letters[static_cast<std::size_t>(index)]->alias, thing.place))
			<< "the letter lies over " << thing.name;

	const auto strokes =
		letters::pointsOf(*letters::burmese.find(letters[static_cast<std::size_t>(index)]->alias))
			.tracePoints;
	// The first round, with the guide. After the pause the same strokes are traced again blind,
	// stopping after the first so that the picture shows a letter half done.
	trace(strokes, 0, strokes.size());
	game.stage.run(2.5f);
	trace(strokes, 0, 1);
	shoot("5_blind");
	trace(strokes, 1, strokes.size());
	game.stage.run(2.5f);
	shoot("6_success_show");
	// Two rounds were traced, but the show belongs to the end of the second alone.
	EXPECT_EQ(game.stage.countOfSound("fireworks.mp3"), 1);
}

class MenuPanes : public testing::TestWithParam<Device> {};

TEST_P(MenuPanes, HaveNoEdges) {
	Game game(GetParam());
	Director::get().runScene(LetterTracingScene::createScene());
	game.stage.run(0.2f);
	game.stage.tap(game.button("btn_menu.png"));
	game.stage.run(0.2f);
	std::vector<Node*> panes;
	// Particles are hidden because a pane in front of a bright one would darken it, and that would
	// count as a difference.
	for (const Ref<Node>& child : game.screen()->children()) {
		if (dynamic_cast<ParticleSystem*>(child.get()))
			child->setVisible(false);
		if (dynamic_cast<SucessHUDLayer*>(child.get()))
			panes.push_back(child->children().front().get());
	}
	// The pane is the first child of its layer. Were none found, the two pictures would be equal
	// and the test would prove nothing.
	ASSERT_EQ(panes.size(), 2u);
	// Only the bare panes are to be compared, so their buttons must be in neither picture.
	for (Node* pane : panes)
		for (const Ref<Node>& buttons : pane->children())
			buttons->setVisible(false);

	const std::vector<std::uint8_t> with = game.stage.draw();
	for (Node* pane : panes)
		pane->setVisible(false);
	const std::vector<std::uint8_t> without = game.stage.draw();
	int difference = 0;
	// Each pixel has four bytes, the fourth being opacity. The bytes widen to int before the
	// subtraction, so a darker pixel gives a negative number and not a wrapped one.
	for (std::size_t i = 0; i < with.size(); ++i)
		if (i % 4 != 3) // opacity
			difference = std::max(difference, std::abs(with[i] - without[i]));
	// Three steps out of 255 leave room for rounding when the pane is blended.
	EXPECT_LE(difference, 3) << "they show what lies behind them";
}

INSTANTIATE_TEST_SUITE_P(Devices, MenuPanes, testing::Values(kPhone, kTablet, kSmallWindow, kWidePhone),
                         [](const auto& info) { return std::string(info.param.name); });

class CornerButtons : public testing::TestWithParam<Device> {};

/// A child who taps where the hand points would leave the letter.
TEST_P(CornerButtons, LieWhereNoStrokeOfAnyLetterBegins) {
	Game game(GetParam());
	// Static, so that the lambda can use it without a capture and it outlives the test, as the
	// singleton can keep the lookup for longer.
	static const letters::WritingSystem* system;
	// The language code is ignored, so letters of all systems can be shown in turn without
	// changing the language.
	LettersManagerSingleton::getInstance()->setLetterShapes(
		[](const std::string&, const std::string& key, Sprite* letterSprite) {
			return letters::linesOf(*system, key, letterSprite);
		});
	// One letter stands for all: its alias and image are changed before each screen is created,
	// while the selection stays the same.
	const Ref<LetterModal> onScreen = makeRef<LetterModal>();
	GameManager::getInstance()->setSelectedLetterModal(onScreen.get());
	for (const letters::WritingSystem* each : letters::allWritingSystems()) {
		system = each;
		for (const letters::Letter& letter : system->letters) {
			onScreen->alias = letter.key;
			onScreen->sprite = std::string(letter.key) + ".png";
			// The screen is created but not run, since only the places count, and that keeps a
			// pass through every letter of every system short.
			const Ref<Scene> screen = LetterTracingScene::createScene();
			const auto* holder = find<TracingLetterSpriteHolder>(screen.get());
			for (const auto& stroke : letters::pointsOf(letter).tracePoints) {
				// Only the first point matters, as that is where a child puts the finger down; the
				// rest of a stroke may pass a corner.
				const Vec2 start = holder->toWorldSpace(stroke.front());
				EXPECT_FALSE(cornerButton(true).contains(start) || cornerButton(false).contains(start))
					<< system->name << " " << letter.key;
			}
		}
	}
}

INSTANTIATE_TEST_SUITE_P(Devices, CornerButtons, testing::ValuesIn(kDevices),
                         [](const auto& info) { return std::string(info.param.name); });

/// On a low screen, many letters reach down to where the arrows stand.
TEST(NeighbourArrows, CoverNoPartOfAnyLetter) {
	Game game(kSmallWindow);
	int arrows = 0;
	for (const auto& letter : lettersOf("consonants")) {
		SCOPED_TRACE(letter->alias);
		GameManager::getInstance()->saveUserCurrentLevel(arrows / 2);
		GameManager::getInstance()->setSelectedLetterModal(letter.get());
		Director::get().runScene(LetterTracingScene::createScene());
		const auto* holder = find<TracingLetterSpriteHolder>(game.screen());
		game.stage.tap(game.button("btn_menu.png"));
		game.stage.run(0.2f);
		for (const Thing& thing : thingsIn(game.screen())) {
			// The back button at the top has the same picture as the arrows, so only those in the
			// lower half are counted.
			const bool isBelow = thing.place.maxY() < Director::get().visibleRect().centre().y;
			if (thing.name != "btn_back_home.png" || !isBelow)
				continue;
			++arrows;
			// The arrow is taken as a disc. One 60 units wide must keep its centre more than 30 +
			// 0.8 * 12 = 39.6 units from each point.
			for (const auto& stroke : letters::pointsOf(*letters::burmese.find(letter->alias)).tracePoints)
				for (const Vec2 point : stroke)
					ASSERT_GT(thing.place.centre().distanceTo(holder->toWorldSpace(point)),
					          0.5f * thing.place.size.width + 0.8f * kPen);
		}
	}
	// Shows that arrows were found at all; without any, the loop above would have checked nothing.
	EXPECT_GT(arrows, 60);
}

/// Only a letter that would touch something drives it from its place, and no Burmese one does on a phone.
TEST(TracingButtons, KeepTheirPlacesNextToEveryLetter) {
	Game game;
	for (const char* category : {"vowels", "consonants", "digits"}) {
		for (const auto& letter : lettersOf(category)) {
			SCOPED_TRACE(letter->alias);
			GameManager::getInstance()->setSelectedLetterModal(letter.get());
			Director::get().runScene(LetterTracingScene::createScene());
			game.stage.tap(game.button("btn_menu.png"));
			game.stage.run(0.2f);
			// The height sets the neighbours' arrows apart from the back button, which has the
			// same picture but stands at the top.
			for (const Thing& thing : thingsIn(game.screen()))
				if (thing.name == "btn_back_home.png" && thing.place.maxY() < 200.0f) {
					EXPECT_FLOAT_EQ(thing.place.centre().y, 50.0f);
				}
			const Label* caption = labelWith(game.screen(), "Blind Mode - ON");
			// Full size and centred on its parent means the caption was neither shrunk nor pushed
			// aside to make room.
			EXPECT_FLOAT_EQ(caption->scaleX(), 1.0f);
			EXPECT_FLOAT_EQ(middleOf(caption).x, middleOf(caption->parent()).x);
		}
	}
}

/// Images that no screen shows give their memory back, and have to be there again when they are needed.
TEST(LetterImages, AreThereAgainWhenTheyAreNeeded) {
	Game game;
	// The vowels come twice, so that their images are asked for again after two other categories
	// have been shown.
	for (const char* category : {"vowels", "consonants", "digits", "vowels"}) {
		SCOPED_TRACE(category);
		// The list is gone after this line, so the letter needs a reference of its own.
		const Ref<LetterModal> letter = lettersOf(category)[2];
		GameManager::getInstance()->setSelectedLetterModal(letter.get());
		Director::get().runScene(LetterTracingScene::createScene());
		game.stage.run(1.5f); // it has flown in
		const std::vector<std::uint8_t> pixels = game.stage.draw();

		const Size image = SpriteFrameCache::get().frame(letter->sprite)->size;
		// A point of the first stroke surely lies on the painted letter, which the middle of the
		// image need not do. The stroke needs at least 21 points for this.
		const Vec2 onLetter = letters::pointsOf(*letters::burmese.find(letter->alias)).tracePoints[0][20];
		// The image stands centred on the screen, so a point is offset by its distance from the
		// image's middle: in an image 300 wide, x = 100 lies 50 units left of the screen's centre.
		const Vec2 place =
			Director::get().worldToFrame(Director::get().visibleRect().centre() + onLetter - image.centre());
		// Rows are 1600 pixels of four bytes. The pixel at column 800 in row 450 starts at (450 *
		// 1600 + 800) * 4 = 2883200, with its red value, which is high for cream and low for blue.
		const std::size_t pixel =
			(static_cast<std::size_t>(place.y) * 1600 + static_cast<std::size_t>(place.x)) * 4;
		EXPECT_GT(pixels[pixel], 240) << "the letter is cream, all around it is blue";
	}
}

// Four cases for each device: two directions times two letters. The order of the generators has to
// follow that of the tuple.
INSTANTIATE_TEST_SUITE_P(Devices, TracingLooks,
                         testing::Combine(testing::ValuesIn(kDevices), testing::Bool(),
                                          testing::Values(2, 8)), // a high letter and the widest one
                         [](const auto& info) { return nameOfCase(info.param); });
