/*
 * Holds a letter as a row of strokes and moves one index through them, so that a single stroke is
 * current at a time. Setup builds the strokes, then puts the hand and the idle hint on the first.
 * From there the letter advances in one of two ways: a completed stroke is noticed when the
 * tracing state is refreshed, or a button press draws the stroke by timed actions and then moves
 * on. The preview instead draws a separate set of strokes and leaves the index alone. The level's
 * end reaches the delegate, if one is set.
 */
#include "tracing/TracingLetterSpriteHolder.h"

#include "app/GameSoundManager.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Actions.h"
#include "tracing/Hand.h"
#include "tracing/LettersManagerSingleton.h"
#include "tracing/RandomColour.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float kIdleHintDelay = 2.0f;       // seconds without a touch
constexpr float kPreviewDotDelay = 0.005f;   // seconds from one drawn dot to the next
constexpr float kPreviewLineWidth = 7.0f;    // units
constexpr float kPreviewStrokePause = 0.3f;  // seconds between two strokes
constexpr float kPreviewFade = 0.2f;         // seconds
constexpr float kPreviewEndPause = 0.75f;    // seconds
constexpr float kStepStrokeDelay = 0.5f;     // seconds from a numbered button's press to the first dot
constexpr float kStepNextStrokeDelay = 1.0f; // seconds from the last dot to the next stroke
constexpr float kLetterHeight = 300.0f;      // units, of all letters
constexpr float kStrokeReach = 14.0f;        // units from a stroke's middle that it needs for itself
constexpr int kHandZOrder = 1000;
constexpr const char* kIdleHintKey = "idle hint";

/// How large a letter is, by its strokes alone.
Size sizeOf(const std::vector<Ref<CurrentTracingLine>>& lines) {
	// The width repeats the left margin on the right, so the strokes sit in the middle. Dots from
	// x = 40 to x = 200 give 40 + 200 = 240, with 40 units free on both sides. Without any dots
	// the start values give 300 by 300.
	float left = kLetterHeight;
	float right = 0.0f;
	for (const auto& line : lines) {
		for (const auto& dot : line->traceDots) {
			left = std::min(left, dot->point.x);
			right = std::max(right, dot->point.x);
		}
	}
	return {left + right, kLetterHeight};
}

void playStrokeReached() {
	GameSoundManager::getInstance()->playSoundForLetterTracingSegmentReachSucess(1.0f);
}

} // namespace

TracingLetterSpriteHolder::~TracingLetterSpriteHolder() {
	letGoOfLines();
}

/// Strokes may live on in their buttons, which then do nothing.
void TracingLetterSpriteHolder::letGoOfLines() {
	// The strokes are shared and point back to this letter, so that pointer must be cleared before
	// the references go; a stroke that lives longer would otherwise call a destroyed letter.
	for (const auto& line : tracingLines)
		line->setCurrentlyTracingLineDelegate(nullptr);
	tracingLines.clear();
}

void TracingLetterSpriteHolder::createCurrentTracingSpriteForLevel(TracingLetterLevel level,
                                                                   std::string frameName) {
	// The level has to be set before the strokes are built, because preparing the first stroke
	// reads it.
	setTracingLevel(level);
	setFrame(frameName);

	// The hand must exist before the strokes are constructed at the end of this method, which
	// moves it to the first dot or hides it if there are no strokes.
	pathGuidenceHandIndicator = pointingHand();
	addChild(pathGuidenceHandIndicator, kHandZOrder);
	setOpacity(level == TracingLevelStepButtons || level == TracingLevelGuided ? 255 : 0);

	const Ref<ParticleSystem> sparks = ParticleSystem::withFile("particle_below_finger.plist");
	sparks->setPosition(pathGuidenceHandIndicator->contentSize().centre());
	sparks->setScale(0.4f);
	pathGuidenceHandIndicator->addChild(sparks, -1);

	constructCurrentLetterPoints();
}

void TracingLetterSpriteHolder::constructCurrentLetterPoints() {
	currentTracingLineIndex = 0;
	createAllLineSegmentsForDravel();
	if (!hasPicture()) // the letter can be traced all the same, so it has its place on the screen
		setContentSize(sizeOf(tracingLines));
	refreshCurrentLineIndicator();
}

void TracingLetterSpriteHolder::createAllLineSegmentsForDravel() {
	letGoOfLines();
	tracingLines = getAllLineSegmentedPointsForCurrentLetterDravel();
}

std::vector<Ref<CurrentTracingLine>>
TracingLetterSpriteHolder::getAllLineSegmentedPointsForCurrentLetterDravel() {
	return LettersManagerSingleton::getInstance()->getAllLinesArrayForCurrentSelectedLetter(this);
}

bool TracingLetterSpriteHolder::reachesInto(const Rect& place) const {
	// The place is widened by the pen on all sides, since only the dots in the middle of a stroke
	// are tested. A place from (100, 100) to (160, 140) in the letter's space is searched from
	// (86, 86) to (174, 154).
	const Vec2 pen(kStrokeReach, kStrokeReach);
	const Rect around =
		Rect::between(toNodeSpace(place.origin) - pen, toNodeSpace({place.maxX(), place.maxY()}) + pen);
	return std::ranges::any_of(tracingLines, [&](const Ref<CurrentTracingLine>& line) {
		return std::ranges::any_of(line->traceDots,
		                           [&](const Ref<DotModal>& dot) { return around.contains(dot->point); });
	});
}

CurrentTracingLine* TracingLetterSpriteHolder::getCurrentTracingLineObj() {
	if (tracingLines.empty())
		return nullptr;
	const auto index = static_cast<std::size_t>(currentTracingLineIndex);
	if (index >= tracingLines.size())
		return tracingLines.back().get();
	// Strokes are linked to this letter here, when they become current, and not when they are
	// created.
	tracingLines[index]->setCurrentlyTracingLineDelegate(this);
	return tracingLines[index].get();
}

void TracingLetterSpriteHolder::refreshCurrentLineIndicator() {
	CurrentTracingLine* line = getCurrentTracingLineObj();
	if (!line) {
		pathGuidenceHandIndicator->setVisible(false);
		return;
	}
	// Every stroke needs at least one dot, as both its first and last are read without a check.
	movePathGuidenceHandIndicatorToPoint(line->traceDots.front()->point);
	line->prepareForTracingAndSetupAnimations(this, tracingLevel);
	// The direction from the first dot to the last, whatever curves lie between: (50, 200) to (50,
	// 40) gives (0, -160).
	const Vec2 goal = line->traceDots.back()->point - line->traceDots.front()->point;
	for (Sprite* hand : {pathGuidenceHandIndicator.get(), line->getAutoTracingIndicator()})
		leanHand(hand, goal);
	startListeningForCurrentTracingAutoAnimation();
}

void TracingLetterSpriteHolder::refreshActiveLineCurrentIndex() {
	const CurrentTracingLine* line = getCurrentTracingLineObj();
	// The order of the tests matters: advancing changes the index, so it comes last and runs only
	// for a completed stroke. The finished flag keeps later refreshes from reporting the letter
	// again.
	if (line && line->lineCompleted && !letterTracingFinished && !advanceToNextLine())
		letterTracingCompleted();
}

/// False after the last stroke, which then stays the current one: the letter is finished.
bool TracingLetterSpriteHolder::advanceToNextLine() {
	// With three strokes the index goes 0, 1, 2; at 2 the test 3 < 3 fails, the index stays, and
	// the letter counts as finished.
	if (currentTracingLineIndex + 1 < static_cast<int>(tracingLines.size())) {
		++currentTracingLineIndex;
		refreshCurrentLineIndicator();
		return true;
	}
	letterTracingFinished = true;
	return false;
}

void TracingLetterSpriteHolder::tellLevelCompleted() {
	if (letterTracingLevelCompletionDelegate)
		letterTracingLevelCompletionDelegate->tracingCompletedForLevel(tracingLevel);
}

void TracingLetterSpriteHolder::movePathGuidenceHandIndicatorToPoint(Vec2 point) {
	pathGuidenceHandIndicator->setPosition(point);
}

void TracingLetterSpriteHolder::startListeningForCurrentTracingAutoAnimation() {
	scheduleOnce(kIdleHintKey, kIdleHintDelay, [this] { prepareAndStartAutoTraceAnimation(kIdleHintDelay); });
}

void TracingLetterSpriteHolder::stopListeningForTracingAutoAnimation() {
	// Cancels a hint that is still waiting as well as one that is already playing.
	unschedule(kIdleHintKey);
	if (CurrentTracingLine* line = getCurrentTracingLineObj())
		line->stopAutoShowPathAnimation();
}

void TracingLetterSpriteHolder::prepareAndStartAutoTraceAnimation(float /*elapsedSeconds*/) {
	CurrentTracingLine* line = getCurrentTracingLineObj();
	if (!line)
		return;
	if (!hideAutoTraceHandAnimation && !line->lineCompleted)
		line->animateAutoShowPath();
	else
		line->stopAutoShowPathAnimation();
}

void TracingLetterSpriteHolder::previewLetterTracingPathForLevelPreview() {
	// All strokes are scheduled at once, so each start time counts from the same moment. A first
	// stroke of 100 dots ends at 0.5 seconds and the second begins at 0.8.
	float time = 0.0f;
	for (const auto& line : getAllLineSegmentedPointsForCurrentLetterDravel()) {
		const float end = autoDrawCurrentTracingLine(line.get(), time);
		runAction(sequence({delay(end), call(playStrokeReached)}));
		time = end + kPreviewStrokePause;
	}
	// The fade plays at the start, beside the drawing, and its 0.2 seconds add to the wait. If the
	// last stroke ends at 1.3 seconds, the delegate hears at 0.2 + 1.6 + 0.75 = 2.55.
	runAction(sequence({fadeOut(kPreviewFade), delay(time + kPreviewEndPause), call([this] {
							tellLevelCompleted();
							setVisible(false);
						})}));
}

float TracingLetterSpriteHolder::autoDrawCurrentTracingLine(CurrentTracingLine* line, float start) {
	const Ref<Texture> star = TextureCache::get().texture("star_filled.png");
	float time = start;
	// Each dot waits for its own moment, and the time returned lies one step after the last dot:
	// 100 dots from 0.5 on give 1.0. A stroke without dots returns its start.
	for (const auto& dot : line->traceDots) {
		Sprite* sprite = dot->dotSprite;
		sprite->replaceTexture(star);
		sprite->runAction(
			sequence({delay(time), call([this, sprite] {
						  sprite->setVisible(true);
						  sprite->setScale(0.8f);
						  const Ref<Sprite> moon = Sprite::withFrame("grid_white_moon.png");
						  // Scales the picture to the line's width: one 70 units wide gets 0.1.
						  // The dot's position is used for a child of the letter and for the hand,
						  // so dot sprites must share the letter's space.
						  moon->setScale(kPreviewLineWidth / moon->contentSize().width);
						  moon->setPosition(sprite->position());
						  addChild(moon);
						  movePathGuidenceHandIndicatorToPoint(sprite->position());
						  GameSoundManager::getInstance()->playSoundForCurrentLetterTraceSequencetially();
					  })}));
		time += kPreviewDotDelay;
	}
	return time;
}

void TracingLetterSpriteHolder::nextSegmentButtonClickedWithSegmentIndex(int /*strokeNumber*/) {
	CurrentTracingLine* line = getCurrentTracingLineObj();
	if (!line)
		return;
	const float end = autoDrawCurrentTracingLine(line, kStepStrokeDelay);
	// A stroke of 100 dots is drawn by 1.0 seconds after the press, and the next becomes current
	// at 2.0. After the last one the delegate is told directly, so the hand stays visible and no
	// closing sound plays.
	runAction(sequence({delay(end + kStepNextStrokeDelay), call([this] {
							if (!advanceToNextLine())
								tellLevelCompleted();
						})}));
}

void TracingLetterSpriteHolder::letterTracingCompleted() {
	pathGuidenceHandIndicator->setVisible(false);
	tellLevelCompleted();
	playStrokeReached();
}

Colour TracingLetterSpriteHolder::getRandomColor3B() {
	return randomLetterColour();
}
