#pragma once

/// How a letter is shown on the tracing screen. A child meets them in this order, but for the second,
/// which no screen uses.
enum TracingLetterLevel {
	TracingLevelPreview = 0,     // the letter draws itself; touches do nothing
	TracingLevelStepButtons = 1, // a numbered button at each stroke's end draws it; touches do nothing
	TracingLevelGuided = 2,      // the finger traces over the letter's image, led by arrows and a hand
	TracingLevelBlind = 3,       // the finger traces without them
};
