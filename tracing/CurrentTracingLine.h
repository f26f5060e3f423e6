#pragma once

#include "app/records/DotModal.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/ui/MenuItem.h"
#include "tracing/TracingLetterLevel.h"

#include <vector>

/// Hears of the numbered buttons at the strokes' ends.
class CurrentTracingLineDelegate {
public:
	virtual void nextSegmentButtonClickedWithSegmentIndex(int strokeNumber) = 0;

protected:
	~CurrentTracingLineDelegate() = default;
};

/// One stroke of a letter while it is traced: tells which of its dots a finger has reached, paints those
/// behind it, shows the way, and knows when it is complete. All points are in the letter sprite's space. The
/// dots' sprites belong to the letter sprite.
class CurrentTracingLine : public engine::RefCounted {
public:
	using Points = std::vector<engine::Vec2>;

	/// One dot a point, in the order in which the finger meets them.
	std::vector<engine::Ref<DotModal>> traceDots;
	/// Where the direction arrows go from and to.
	std::vector<engine::Ref<DotModal>> pathDots;
	bool lineCompleted = false;
	/// The furthest dot that the finger has reached.
	int currentDotIndex = 0;
	/// A dot to tap rather than a line to follow.
	bool singleDotLine = false;

	virtual int getThisLineSequenceIndex() const { return thisLineSequenceIndex; }
	virtual void setThisLineSequenceIndex(int index) { thisLineSequenceIndex = index; }
	virtual engine::Sprite* getParentLetterSprite() const { return parentLetterSprite; }
	virtual void setParentLetterSprite(engine::Sprite* sprite) { parentLetterSprite = sprite; }
	virtual engine::Sprite* getAutoTracingIndicator() const { return autoTracingIndicator; }
	virtual void setAutoTracingIndicator(engine::Sprite* hand) { autoTracingIndicator = hand; }
	virtual CurrentTracingLineDelegate* getCurrentlyTracingLineDelegate() const {
		return currentlyTracingLineDelegate;
	}
	virtual void setCurrentlyTracingLineDelegate(CurrentTracingLineDelegate* delegate) {
		currentlyTracingLineDelegate = delegate;
	}
	virtual TracingLetterLevel getTracingLevel() const { return tracingLevel; }
	virtual void setTracingLevel(TracingLetterLevel level) { tracingLevel = level; }

	/// Takes a touch into account and returns where the guidance hand goes: to the dot that the touch has
	/// reached, to the stroke's end once that completes it, or nowhere else than `handPoint`. A finger has to
	/// follow the stroke: only the next ten dots count.
	engine::Vec2 getNearestPointFromCurrentTouch(engine::Vec2 touchPoint, engine::Vec2 handPoint);
	/// The same for a dot to tap, on which the hand stands.
	engine::Vec2 getNearestPointFromCurrentTouchForDotCheck(engine::Vec2 touchPoint, engine::Vec2 handPoint);
	/// Paints all dots up to the furthest one reached.
	void markTracedDotsOnLine();
	/// Completes the stroke.
	void currentTraceSucess();

	/// Makes this the stroke that the child traces next: marks its end and shows its way, as the level has
	/// it.
	void prepareForTracingAndSetupAnimations(engine::Sprite* letterSprite, TracingLetterLevel level);
	void startPathAnimatonForCurrentLine();

	/// A hand glides along what is left of the stroke, over and over; on the guided level only.
	void animateAutoShowPath();
	void stopAutoShowPathAnimation();

	void btnProgressReachNextSegmentClicked(engine::MenuItem* sender);

	Points getPointsForTraceAnimationFromPathPoints(int firstIndex) const;
	Points getPointsForAutoTraceAnimation() const;

private:
	int lastDotIndex() const { return static_cast<int>(traceDots.size()) - 1; }
	void addStepButton(engine::Sprite* endMarker);
	void addDirectionArrows();

	int thisLineSequenceIndex = 0;
	engine::Sprite* parentLetterSprite = nullptr;
	engine::Sprite* autoTracingIndicator = nullptr;
	engine::ParticleSystem* endInvitation = nullptr; // calls the finger to the stroke's end until it is there
	CurrentTracingLineDelegate* currentlyTracingLineDelegate = nullptr;
	TracingLetterLevel tracingLevel = TracingLevelPreview;
};
