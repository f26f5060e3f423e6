/*
 * Plays the game through SDL's event queue: a touch is pushed, the window handles it, and one step
 * of 1/60 s lets the game respond. The chosen letter lives in the game's singletons, so it has to
 * be set before the tracing scene is created, and strokes() reads it back from there. The waits
 * run simulated time and watch the sounds that the stage records. What strokes() returns is in
 * world space, as trace() needs it.
 */
#include "tests/support/Pupil.h"

#include "letters/WritingSystem.h"
#include "tracing/LetterTracingScene.h"
#include "tracing/ScreenPlaces.h"

#include <stdexcept>

using engine::Director;
using engine::Rect;
using engine::Size;
using engine::Vec2;

namespace {

constexpr float kStep = 1.0f / 60.0f;   // seconds
constexpr float kLongestWait = 60.0f;   // seconds
constexpr float kTransition = 1.3f;     // seconds, with a little to spare
constexpr std::size_t kPointsAMove = 4; // 12 units in 1/60 s: a brisk finger

} // namespace

Pupil::Pupil(const Device& device)
	: Game(device), window(host::Window::open("Pupil", device.frame, host::Window::Place::Nowhere)) {
	if (!window)
		throw std::runtime_error("No window can be opened");
}

void Pupil::touch(Uint32 type, Vec2 point, int finger) {
	const Size frame = Director::get().frameSize();
	const Vec2 place = Director::get().worldToFrame(point);
	SDL_Event event = {};
	event.type = type;
	event.tfinger.touchId = 1;
	event.tfinger.fingerId = finger;
	// SDL gives finger positions as shares of the window: 400 in a frame 1600 wide becomes 0.25.
	event.tfinger.x = place.x / frame.width;
	event.tfinger.y = place.y / frame.height;
	SDL_PushEvent(&event);
	window->handleEvents();
	stage.run(kStep);
}

void Pupil::tap(Vec2 point) {
	press(point);
	lift(point);
}

void Pupil::tap(const engine::Node* node) {
	tap(middleOf(node));
}

void Pupil::open(const engine::Node* node) {
	tap(node);
	stage.run(kTransition);
}

engine::MenuItem* Pupil::backButton() const {
	const auto arrow = engine::SpriteFrameCache::get().frame("btn_back_home.png");
	return find<engine::SpriteMenuItem>(screen(), [&](engine::SpriteMenuItem* item) {
		const auto* picture = dynamic_cast<engine::Sprite*>(item->normalImage());
		return picture && picture->frame() == arrow && item->toWorldSpace({}).y > 200.0f;
	});
}

void Pupil::openLetter(int category, int letter) {
	// The category comes first, since the letters are loaded for the one that is selected. Both
	// indices count from 0 and must lie within their lists.
	LocalizationManager* languages = LocalizationManager::getInstance();
	languages->setCurrentLanguageSelectedCategory(
		languages->getAllCategoriesForCurrentLangauge()[static_cast<std::size_t>(category)]->key);
	languages->loadLettersModalForCurrentlySelectedCategory();
	GameManager::getInstance()->saveUserCurrentLevel(letter);
	openLetter(languages->getLettersModalForCurrentlySelectedCategory()[static_cast<std::size_t>(letter)]);
}

void Pupil::openLetter(const engine::Ref<LetterModal>& letter) {
	GameManager::getInstance()->setSelectedLetterModal(letter.get());
	// Emptied before the new scene exists, so that the waits can't be met by sounds of the letter
	// before.
	stage.sounds.clear();
	Director::get().runScene(LetterTracingScene::createScene());
}

bool Pupil::waitForSound(const std::string& fileName, int count) {
	// The count is looked at before time runs, so a sound that has been heard already ends the
	// wait at once. Otherwise it gives up after about 3600 steps.
	for (float waited = 0.0f; waited < kLongestWait; waited += kStep) {
		if (stage.countOfSound(fileName) >= count)
			return true;
		stage.run(kStep);
	}
	return false;
}

bool Pupil::waitForGuidedTracing() {
	// Each page turn is taken as one letter begun, and the effect has to have sounded as often.
	// The page turn must be on record by now: with a count of 0 the wait would end immediately.
	const int letters = stage.countOfSound("page_turn.mp3");
	const bool isDrawn = waitForSound("start_tracing_magical_effect.mp3", letters);
	stage.run(0.5f + kStep);
	return isDrawn;
}

letters::StrokePoints Pupil::strokes() const {
	const LetterModal* letter = GameManager::getInstance()->getSelectedLetterModal();
	const Size image = engine::SpriteFrameCache::get().frame(letter->sprite)->size;
	const Rect screen = Director::get().visibleRect();
	const float scale = letterScale(image.width);
	const std::string code = GameManager::getInstance()->getCurrentlyLearningLangaugeCodeFromDefaults();
	letters::StrokePoints strokes =
		letters::pointsOf(*letters::writingSystemOf(code).find(letter->alias)).tracePoints;
	// Points are measured from the image's centre, scaled, and put around the screen's centre.
	// With a scale of 0.5, an image centre of (200, 200) and a screen centre of (400, 225), the
	// point (300, 200) lands at (450, 225).
	for (auto& stroke : strokes)
		for (Vec2& point : stroke)
			point = screen.centre() + (point - image.centre()) * scale;
	return strokes;
}

void Pupil::trace(const std::vector<Vec2>& stroke, int finger) {
	press(stroke.front(), finger);
	// A stroke of 10 points is dragged through 0, 4 and 8. The last point, 9, would be missed, so
	// it gets a drag of its own below. The stroke must not be empty.
	for (std::size_t i = 0; i < stroke.size(); i += kPointsAMove)
		drag(stroke[i], finger);
	drag(stroke.back(), finger);
	lift(stroke.back(), finger);
}

void Pupil::traceLetter() {
	for (const auto& stroke : strokes())
		trace(stroke);
}
