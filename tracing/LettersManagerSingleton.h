#pragma once

#include "engine/render/Sprite.h"
#include "tracing/CurrentTracingLine.h"

#include <string>
#include <vector>

/// Turns letters into strokes that a finger can trace, and knows the current letter's neighbours. Every
/// stroke that it makes has its dots attached to the letter's sprite, small and hidden until the finger
/// passes.
class LettersManagerSingleton {
public:
	/// The strokes of a letter in drawing order.
	using Lines = std::vector<engine::Ref<CurrentTracingLine>>;
	/// Points of the letter sprite's space.
	using Points = std::vector<engine::Vec2>;
	/// What gives a letter's strokes in the shapes of a language.
	using LetterShapes = Lines (*)(const std::string& languageCode, const std::string& letterKey,
	                               engine::Sprite* letterSprite);

	static LettersManagerSingleton* getInstance();
	virtual ~LettersManagerSingleton() = default;

	/// Start-up hands them over; until then no letter has strokes.
	void setLetterShapes(LetterShapes shapes) { letterShapes = shapes; }
	/// The strokes of the letter that the child picked, in the shapes of the stored language. There may be
	/// none.
	Lines getAllLinesArrayForCurrentSelectedLetter(engine::Sprite* letterSprite);

	/// Makes the letter at this place of the category the current one and stores the place. False, and
	/// nothing changes, when there is none.
	bool selectLetter(int position);
	/// Where the current letter stands in its category, from 0; −1 if the category doesn't hold it. Letters
	/// that are written alike are told apart.
	int getCurrentLetterPosition();
	bool hasPreviousLetter() { return getCurrentLetterPosition() > 0; }
	bool hasNextLetter();
	/// The letter before or after the current one in its category; at an end, the current one itself. Empty
	/// if the category doesn't hold it.
	std::string getLetterTracingPagePreviousLetter();
	std::string getLetterTracingPageNextLetter();

	/// One stroke for each list of `tracePoints`. All dots of a call show the same pattern, picked by chance.
	Lines generateAllLinePathForPointArray(const std::vector<Points>& tracePoints,
	                                       const std::vector<Points>& pathPoints,
	                                       engine::Sprite* letterSprite);
	engine::Ref<CurrentTracingLine> createLineSegmentForPoints(const Points& tracePoints,
	                                                           const Points& pathPoints,
	                                                           engine::Sprite* letterSprite,
	                                                           const std::string& dotFrameName);
	engine::Ref<DotModal> getCurrentDotModalForPoint(engine::Vec2 point, bool visible, int index,
	                                                 engine::Sprite* letterSprite,
	                                                 const std::string& dotFrameName);
	/// The sprite frame of a dot pattern.
	std::string getRandomStrokeImageSpriteName();

	/// The twelve vowels.
	std::vector<std::string> getTamilLettersConstants();

	bool init() { return true; }
	void loadDefaults() {}
	int getGameScore() const { return gameScore; }
	void setGameScore(int score) { gameScore = score; }

private:
	LetterShapes letterShapes = nullptr;
	int gameScore = 1;
};
