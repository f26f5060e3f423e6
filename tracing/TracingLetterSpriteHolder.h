#pragma once

#include "engine/render/Sprite.h"
#include "tracing/CurrentTracingLine.h"

#include <string>
#include <vector>

/// Hears when a letter is finished at its level.
class LetterTracingLevelCompletionDelegate {
public:
	virtual void tracingCompletedForLevel(int level) = 0;

protected:
	~LetterTracingLevelCompletionDelegate() = default;
};

/// The letter at one level of the tracing screen: its image, or none on the levels that hide it, with its
/// strokes. Hands the strokes to the finger one after the other, keeps a hand under the finger, and shows the
/// way when the child pauses. On the preview level it draws itself.
class TracingLetterSpriteHolder : public engine::Sprite, public CurrentTracingLineDelegate {
public:
	~TracingLetterSpriteHolder() override;

	virtual LetterTracingLevelCompletionDelegate* getLetterTracingLevelCompletionDelegate() const {
		return letterTracingLevelCompletionDelegate;
	}
	virtual void setLetterTracingLevelCompletionDelegate(LetterTracingLevelCompletionDelegate* delegate) {
		letterTracingLevelCompletionDelegate = delegate;
	}
	virtual TracingLetterLevel getTracingLevel() const { return tracingLevel; }
	virtual void setTracingLevel(TracingLetterLevel level) { tracingLevel = level; }
	virtual bool getHideAutoTraceHandAnimation() const { return hideAutoTraceHandAnimation; }
	virtual void setHideAutoTraceHandAnimation(bool hide) { hideAutoTraceHandAnimation = hide; }
	virtual void btnProgressLevelMenuSelectedByUser(int /*buttonNumber*/) {}
	/// Draws the current stroke by itself, then goes on to the next one.
	void nextSegmentButtonClickedWithSegmentIndex(int strokeNumber) override;

	/// Takes on the letter's image and strokes, ready for its level.
	void createCurrentTracingSpriteForLevel(TracingLetterLevel level, std::string frameName);
	void constructCurrentLetterPoints();
	void createAllLineSegmentsForDravel();

	/// Whether there is anything to trace.
	bool hasStrokes() const { return !tracingLines.empty(); }
	/// Whether its strokes, as thick as they are drawn, reach into a place on the screen, or nearly.
	bool reachesInto(const engine::Rect& place) const;
	bool isLetterTracingFinished() const { return letterTracingFinished; }
	/// Null only for a letter without strokes.
	CurrentTracingLine* getCurrentTracingLineObj();
	void refreshCurrentLineIndicator();
	/// Goes on to the next stroke when the current one is complete, and tells the delegate after the last.
	void refreshActiveLineCurrentIndex();
	engine::Vec2 getPathGuidenceHandPosition() const { return pathGuidenceHandIndicator->position(); }
	void movePathGuidenceHandIndicatorToPoint(engine::Vec2 point);

	/// The hint that shows the way comes after a pause without a touch.
	void startListeningForCurrentTracingAutoAnimation();
	void stopListeningForTracingAutoAnimation();
	void prepareAndStartAutoTraceAnimation(float elapsedSeconds);

	/// Draws the whole letter, then tells the delegate and hides.
	void previewLetterTracingPathForLevelPreview();
	/// Draws one stroke from `start` seconds on; returns when its last dot is drawn.
	float autoDrawCurrentTracingLine(CurrentTracingLine* line, float start);

	void letterTracingCompleted();
	std::vector<engine::Ref<CurrentTracingLine>> getAllLineSegmentedPointsForCurrentLetterDravel();
	engine::Colour getRandomColor3B();

private:
	void letGoOfLines();
	bool advanceToNextLine();
	void tellLevelCompleted();

	LetterTracingLevelCompletionDelegate* letterTracingLevelCompletionDelegate = nullptr;
	TracingLetterLevel tracingLevel = TracingLevelPreview;
	engine::Ref<engine::Sprite> pathGuidenceHandIndicator;
	int currentTracingLineIndex = 0;
	std::vector<engine::Ref<CurrentTracingLine>> tracingLines;
	bool letterTracingFinished = false;
	bool hideAutoTraceHandAnimation = false;
};
