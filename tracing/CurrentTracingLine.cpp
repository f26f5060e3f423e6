/*
 * Turns touches into progress along one stroke and shows the child where the stroke goes.
 * prepareForTracingAndSetupAnimations() stores the level and the letter sprite, on which the end
 * marker and the arrows depend, and adds the hand for the hint. From then on a touch goes through
 * getNearestPointFromCurrentTouch(), which moves currentDotIndex on, paints the dots passed and
 * completes the stroke near its end. Painting runs back from that index, and the hint glides
 * forward from it. A dot's visibility doubles as the sign that it has been painted.
 */
#include "tracing/CurrentTracingLine.h"

#include "app/GameManager.h"
#include "app/GameSoundManager.h"
#include "engine/scene/Actions.h"
#include "engine/ui/Menu.h"
#include "tracing/Hand.h"

using namespace engine;

namespace {

constexpr int kDotsWithinReach = 10;    // dots ahead of the finger that a touch may reach
constexpr float kTouchReach = 45.0f;    // units from a dot on the line
constexpr float kDotTouchReach = 50.0f; // units from a dot to tap

constexpr float kFreshDotScale = 1.5f;
constexpr float kEndMarkerScale = 0.6f;
constexpr float kArrowScale = 0.5f;
constexpr float kArrowSeconds = 1.0f; // from one path dot to the next
constexpr int kHintOpacity = 195;
constexpr int kHintZOrder = 999;
constexpr int kStepButtonZOrder = 123;

/// A painted dot shrinks to a bead; in figures, which are drawn rather than written, further to a thin line.
void paint(Sprite* dot, bool thin) {
	// Visible also means painted to markTracedDotsOnLine(). When writing, the dot goes from 1.5 to
	// 0.5 and then holds that size for a second; when drawing, it goes to 0.4 and on to 0.1.
	dot->setVisible(true);
	dot->setScale(kFreshDotScale);
	dot->runAction(sequence({scaleTo(1.5f, thin ? 0.4f : 0.5f), scaleTo(1.0f, thin ? 0.1f : 0.5f)}));
}

// A negative index counts as 0, and one past the end gives an empty list. Five dots from index 3
// give the points of dots 3 and 4.
CurrentTracingLine::Points pointsFrom(const std::vector<Ref<DotModal>>& dots, int firstIndex) {
	CurrentTracingLine::Points points;
	for (std::size_t i = static_cast<std::size_t>(std::max(firstIndex, 0)); i < dots.size(); ++i)
		points.push_back(dots[i]->point);
	return points;
}

} // namespace

Vec2 CurrentTracingLine::getNearestPointFromCurrentTouch(Vec2 touchPoint, Vec2 handPoint) {
	if (singleDotLine)
		return getNearestPointFromCurrentTouchForDotCheck(touchPoint, handPoint);
	if (traceDots.empty())
		return handPoint;

	const int count = static_cast<int>(traceDots.size());
	// One past the last dot to look at. With 30 dots, index 5 looks at dots 5 to 14; from index 21
	// on, the search stops short of the last dot.
	const int end =
		count - currentDotIndex < kDotsWithinReach ? count - 1 : currentDotIndex + kDotsWithinReach;
	float nearest = kTouchReach;
	const DotModal* reached = nullptr;
	for (int i = currentDotIndex; i < end; ++i) {
		const DotModal* dot = traceDots[static_cast<std::size_t>(i)].get();
		const float distance = dot->point.distanceTo(touchPoint);
		// With "<=" a dot at exactly 45 units still counts, and of two equally near dots the later
		// one wins.
		if (distance <= nearest) {
			nearest = distance;
			reached = dot;
		}
	}
	if (reached) {
		// The dot's own index is used as a position in traceDots from here on, so the two have to
		// agree. The search starts at the current dot, so progress doesn't run backwards.
		currentDotIndex = reached->index;
		GameSoundManager::getInstance()->playSoundForLetterTrace();
		markTracedDotsOnLine();
	}
	// The finger needn't touch the very end: with 30 dots the last index is 29, so reaching dot 19
	// completes the stroke, and the hand is sent to the end point.
	if (currentDotIndex + kDotsWithinReach >= lastDotIndex()) {
		currentTraceSucess();
		return traceDots.back()->point;
	}
	return reached ? reached->point : handPoint;
}

Vec2 CurrentTracingLine::getNearestPointFromCurrentTouchForDotCheck(Vec2 touchPoint, Vec2 handPoint) {
	// A tap returns the hand's point unchanged, so the caller has to read lineCompleted to learn
	// that it counted.
	if (handPoint.distanceTo(touchPoint) <= kDotTouchReach) {
		currentTraceSucess();
		stopAutoShowPathAnimation();
	}
	return handPoint;
}

void CurrentTracingLine::markTracedDotsOnLine() {
	const bool thin = GameManager::getInstance()->isThisGameDesignedForDrawing();
	// Walks back to the nearest dot already painted. If dots 0 to 4 are visible and the finger
	// reaches 9, this paints 9 down to 5 and stops at 4.
	for (int i = currentDotIndex; i >= 0; --i) {
		Sprite* dot = traceDots[static_cast<std::size_t>(i)]->dotSprite;
		if (dot->isVisible())
			return;
		paint(dot, thin);
	}
}

void CurrentTracingLine::currentTraceSucess() {
	lineCompleted = true;
	// Null on the preview and step button levels, which get no particles at the end. The end
	// marker owns them; this is a plain pointer.
	if (endInvitation)
		endInvitation->stop();
	// Starting at the visible end marker would stop the painting at once. A stroke of one dot gets
	// index -1 here, and nothing is painted.
	currentDotIndex = lastDotIndex() - 1; // the last dot shows as the end marker
	markTracedDotsOnLine();
}

// The level and the letter sprite are set before the path starts, because the arrows are added to
// that sprite and the level decides what is shown. The letter sprite owns the hand, and this class
// keeps a plain pointer to it.
void CurrentTracingLine::prepareForTracingAndSetupAnimations(Sprite* letterSprite, TracingLetterLevel level) {
	setTracingLevel(level);
	setParentLetterSprite(letterSprite);
	startPathAnimatonForCurrentLine();

	const Ref<Sprite> hand = pointingHand();
	hand->setVisible(false);
	hand->setOpacity(kHintOpacity);
	letterSprite->addChild(hand, kHintZOrder);
	setAutoTracingIndicator(hand.get());
}

void CurrentTracingLine::startPathAnimatonForCurrentLine() {
	if (traceDots.empty())
		return;
	Sprite* endMarker = traceDots.back()->dotSprite;
	endMarker->stopAllActions();
	endMarker->setScale(kEndMarkerScale);
	endMarker->setVisible(tracingLevel != TracingLevelPreview);

	if (tracingLevel == TracingLevelStepButtons) {
		addStepButton(endMarker);
	} else if (tracingLevel != TracingLevelPreview) {
		addDirectionArrows();
		const Ref<ParticleSystem> invitation = ParticleSystem::withFile("particle_path_end.plist");
		invitation->setPosition(endMarker->contentSize().centre());
		invitation->setScale(0.5f);
		endMarker->addChild(invitation, 1);
		endInvitation = invitation.get();
	}
	// Stroke 0 has none before it whose end could be celebrated, so it starts without the sound.
	if (thisLineSequenceIndex != 0)
		GameSoundManager::getInstance()->playSoundForLetterTracingSegmentReachSucess(1.0f);
}

void CurrentTracingLine::addStepButton(Sprite* endMarker) {
	// The star marks where the whole letter begins, so the later strokes don't get one.
	if (thisLineSequenceIndex == 0) {
		Sprite* start = traceDots.front()->dotSprite;
		start->setVisible(true);
		start->replaceTexture(TextureCache::get().texture("star_filled.png"));
		start->runAction(sequence({scaleTo(1.0f, 0.4f), rotateBy(1.0f, 360.0f)}));
	}

	const Ref<Sprite> hand = Sprite::withFile("hand.png");
	hand->setScale(1.8f);
	const Size handSize = hand->contentSize();
	const auto number =
		Label::create(std::to_string(thisLineSequenceIndex), "Arial", handSize.height * 0.25f);
	number->setTextColour(kBlack);
	number->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	number->setBox(handSize.width, handSize.height);
	number->setPosition(handSize.centre());
	hand->addChild(number);

	// The letter sprite keeps the button after it has let go of the stroke.
	const auto button = SpriteMenuItem::create(hand, Sprite::withFrame("grid_white_moon.png"),
	                                           [line = Ref<CurrentTracingLine>(this)](MenuItem* sender) {
												   line->btnProgressReachNextSegmentClicked(sender);
											   });
	button->setTag(1);
	const Ref<Menu> menu = Menu::create({button});
	menu->setPosition(endMarker->contentSize().centre());
	menu->alignVertically(0.0f);
	menu->runAction(repeatForever(sequence({fadeIn(1.0f), fadeOut(0.3f)})));
	endMarker->addChild(menu, kStepButtonZOrder);
}

void CurrentTracingLine::addDirectionArrows() {
	// Four path dots give three arrows, one for each stretch; fewer than two give none. An arrow
	// takes a second for its stretch whatever the length, then jumps back to its start.
	for (std::size_t i = 1; i < pathDots.size(); ++i) {
		const Vec2 from = pathDots[i - 1]->point;
		const Vec2 to = pathDots[i]->point;
		const Ref<Sprite> arrow = Sprite::withFrame("path_dot_grident.png");
		arrow->setScale(kArrowScale);
		arrow->setPosition(from);
		arrow->setVisible(tracingLevel != TracingLevelBlind);
		arrow->runAction(repeatForever(sequence({moveTo(kArrowSeconds, to), place(from)})));
		parentLetterSprite->addChild(arrow);
	}
}

void CurrentTracingLine::animateAutoShowPath() {
	// Stopping first keeps a second call from running two glides on one hand, and also hides the
	// hand if the checks below return.
	stopAutoShowPathAnimation();
	if (tracingLevel != TracingLevelGuided || lineCompleted || !autoTracingIndicator || traceDots.empty())
		return;

	Sprite* hand = autoTracingIndicator;
	hand->setVisible(true);
	// The points are taken once, at this call. After the finger has moved on, the hint has to be
	// started again to begin at the new dot.
	hand->setPosition(traceDots[static_cast<std::size_t>(currentDotIndex)]->point);
	if (singleDotLine)
		hand->runAction(repeatForever(sequence({delay(0.5f), scaleTo(1.0f, 0.4f), scaleTo(1.0f, 3.0f)})));
	else
		hand->runAction(repeatForever(
			sequence({scaleTo(0.1f, 1.2f), cardinalSplineTo(2.0f, getPointsForAutoTraceAnimation(), 0.0f),
		              scaleTo(0.2f, 0.4f), delay(0.5f)})));
}

void CurrentTracingLine::stopAutoShowPathAnimation() {
	// The hand's visibility tells whether the hint is running, so a repeated stop does nothing.
	if (!autoTracingIndicator || !autoTracingIndicator->isVisible())
		return;
	autoTracingIndicator->setVisible(false);
	autoTracingIndicator->stopAllActions();
}

void CurrentTracingLine::btnProgressReachNextSegmentClicked(MenuItem* sender) {
	sender->setEnabled(false); // it serves once
	sender->runAction(scaleTo(1.0f, 0.0f));
	// Passes on the number that addStepButton() wrote on the hand. Without a delegate the button
	// still shrinks away.
	if (currentlyTracingLineDelegate)
		currentlyTracingLineDelegate->nextSegmentButtonClickedWithSegmentIndex(thisLineSequenceIndex);
}

CurrentTracingLine::Points
CurrentTracingLine::getPointsForTraceAnimationFromPathPoints(int firstIndex) const {
	return pointsFrom(pathDots, firstIndex);
}

CurrentTracingLine::Points CurrentTracingLine::getPointsForAutoTraceAnimation() const {
	return pointsFrom(traceDots, currentDotIndex);
}
