/*
 * Keeps the current letter and its place in step with GameManager and builds the dot sprites of
 * its strokes. The place isn't stored here: each question about neighbours looks the selected
 * letter up anew in the list of the current category. Strokes come from the function set as
 * letterShapes, which gets the language code, the letter's alias and the sprite. From lists of
 * points, generateAllLinePathForPointArray makes one line per list through
 * createLineSegmentForPoints, and addDot hangs each dot on the letter's sprite.
 */
#include "tracing/LettersManagerSingleton.h"

#include "app/GameManager.h"
#include "app/LocalizationManager.h"

#include <algorithm>

using engine::Ref;
using engine::Sprite;

namespace {

constexpr int kDotPatterns = 36;
// Visible dots start at this scale too, as addDot sets it whatever `visible` says.
constexpr float kHiddenDotScale = 0.1f;

using Lines = LettersManagerSingleton::Lines;

std::vector<Ref<LetterModal>> lettersOfCategory() {
	return LocalizationManager::getInstance()->getLettersModalForCurrentlySelectedCategory();
}

/// The letter `step` places after the current one, as `getLetterTracingPagePreviousLetter` describes.
std::string neighbourOfCurrentLetter(int step) {
	const int position = LettersManagerSingleton::getInstance()->getCurrentLetterPosition();
	if (position < 0)
		return "";
	const auto category = lettersOfCategory();
	const int last = static_cast<int>(category.size()) - 1;
	// A position of 0 or more means the category isn't empty, so the upper bound can't fall below
	// 0. With 12 letters, place 11 and step 1 give 12, which is clamped to 11, the current letter
	// itself.
	return category[static_cast<std::size_t>(std::clamp(position + step, 0, last))]->letter;
}

/// A small dot that lies on the letter.
Ref<DotModal> addDot(engine::Vec2 point, bool visible, int index, Sprite* letterSprite,
                     const Ref<engine::SpriteFrame>& picture) {
	const Ref<Sprite> sprite = Sprite::withFrame(picture);
	sprite->setScale(kHiddenDotScale);
	sprite->setPosition(point);
	sprite->setVisible(visible);
	letterSprite->addChild(sprite);

	auto dot = engine::makeRef<DotModal>();
	dot->point = point;
	dot->dotSprite = sprite.get();
	dot->index = index;
	return dot;
}

} // namespace

LettersManagerSingleton* LettersManagerSingleton::getInstance() {
	static LettersManagerSingleton* const instance = new LettersManagerSingleton;
	return instance;
}

Lines LettersManagerSingleton::getAllLinesArrayForCurrentSelectedLetter(Sprite* letterSprite) {
	const LetterModal* letter = GameManager::getInstance()->getSelectedLetterModal();
	// Both are needed: the letter supplies the alias, and the function stays null until
	// setLetterShapes is called.
	if (!letter || !letterShapes)
		return {};
	const std::string code = GameManager::getInstance()->getCurrentlyLearningLangaugeCodeFromDefaults();
	return letterShapes(code, letter->alias, letterSprite);
}

bool LettersManagerSingleton::selectLetter(int position) {
	const auto category = lettersOfCategory();
	// The check comes before both changes, so the stored place and the selected letter can't drift
	// apart here.
	if (position < 0 || position >= static_cast<int>(category.size()))
		return false;
	GameManager::getInstance()->saveUserCurrentLevel(position);
	GameManager::getInstance()->setSelectedLetterModal(category[static_cast<std::size_t>(position)].get());
	return true;
}

int LettersManagerSingleton::getCurrentLetterPosition() {
	const LetterModal* current = GameManager::getInstance()->getSelectedLetterModal();
	if (!current)
		return -1;
	const auto category = lettersOfCategory();
	// The same object counts first. If two letters written alike stand at 2 and 5 and the one at 5
	// is selected, a search by text alone would answer 2. The text is only the fallback for a
	// selected object that isn't in this list, and then the first match wins.
	auto found = std::ranges::find(category, current, &Ref<LetterModal>::get);
	if (found == category.end())
		found = std::ranges::find(category, current->letter,
		                          [](const Ref<LetterModal>& letter) { return letter->letter; });
	return found == category.end() ? -1 : static_cast<int>(found - category.begin());
}

bool LettersManagerSingleton::hasNextLetter() {
	const int position = getCurrentLetterPosition();
	// The first test matters: −1 + 1 is 0, which would pass as a next letter in any category that
	// isn't empty.
	return position >= 0 && position + 1 < static_cast<int>(lettersOfCategory().size());
}

std::string LettersManagerSingleton::getLetterTracingPagePreviousLetter() {
	return neighbourOfCurrentLetter(-1);
}

std::string LettersManagerSingleton::getLetterTracingPageNextLetter() {
	return neighbourOfCurrentLetter(1);
}

Lines LettersManagerSingleton::generateAllLinePathForPointArray(const std::vector<Points>& tracePoints,
                                                                const std::vector<Points>& pathPoints,
                                                                Sprite* letterSprite) {
	// Picked once, before the loop, so that the strokes don't differ in pattern.
	const std::string dotFrameName = getRandomStrokeImageSpriteName();
	Lines lines;
	for (std::size_t i = 0; i < tracePoints.size(); ++i) {
		// A stroke without a path list of its own follows its trace points: with three trace lists
		// and two path lists, the third does. Surplus path lists are ignored.
		const Points& path = i < pathPoints.size() ? pathPoints[i] : tracePoints[i];
		lines.push_back(createLineSegmentForPoints(tracePoints[i], path, letterSprite, dotFrameName));
		lines.back()->setThisLineSequenceIndex(static_cast<int>(i));
	}
	return lines;
}

Ref<CurrentTracingLine> LettersManagerSingleton::createLineSegmentForPoints(const Points& tracePoints,
                                                                            const Points& pathPoints,
                                                                            Sprite* letterSprite,
                                                                            const std::string& dotFrameName) {
	const Ref<engine::SpriteFrame> picture = engine::SpriteFrameCache::get().frame(dotFrameName);
	const auto dotsAt = [&](const Points& points) {
		std::vector<Ref<DotModal>> dots;
		dots.reserve(points.size());
		// The size before the dot is added serves as its index, so each list counts from 0.
		for (const engine::Vec2 point : points)
			dots.push_back(addDot(point, false, static_cast<int>(dots.size()), letterSprite, picture));
		return dots;
	};
	auto line = engine::makeRef<CurrentTracingLine>();
	line->traceDots = dotsAt(tracePoints);
	// These are sprites of their own, even where both lists hold the same points.
	line->pathDots = dotsAt(pathPoints);
	// Judged by the trace points alone; an empty list gives false.
	line->singleDotLine = line->traceDots.size() == 1;
	return line;
}

Ref<DotModal> LettersManagerSingleton::getCurrentDotModalForPoint(engine::Vec2 point, bool visible, int index,
                                                                  Sprite* letterSprite,
                                                                  const std::string& dotFrameName) {
	return addDot(point, visible, index, letterSprite, engine::SpriteFrameCache::get().frame(dotFrameName));
}

std::string LettersManagerSingleton::getRandomStrokeImageSpriteName() {
	const int pattern = GameManager::getInstance()->getRandomNumberBetweenNumbers(1, kDotPatterns);
	// A 7 gives "pattern_stroke_7.png"; a number below 1 falls back to a fixed frame name.
	return pattern < 1 ? "pattern_one.png" : "pattern_stroke_" + std::to_string(pattern) + ".png";
}

std::vector<std::string> LettersManagerSingleton::getTamilLettersConstants() {
	return {"அ", "ஆ", "இ", "ஈ", "உ", "ஊ", "எ", "ஏ", "ஐ", "ஒ", "ஓ", "ஔ"};
}
