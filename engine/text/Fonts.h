#pragma once

#include <pango/pango.h>

#include <string>
#include <unordered_map>
#include <unordered_set>

namespace engine {

/// The fonts of the game's own "fonts" folder, and no others, so that a text looks the same on every machine.
class Fonts {
public:
	static Fonts& get();

	/// Whether there is any font at all; Pango can't set a text without one.
	bool isEmpty() const { return families_.empty(); }
	/// What lays out texts in these fonts.
	PangoContext* context() const { return context_; }
	/// The family of a font, given as a file ("fonts/arial.ttf") or by the file's name alone ("Arial"), with
	/// the family that steps in for characters that it lacks. A missing or damaged font is told in the log
	/// once.
	const std::string& familiesOf(const std::string& font);

private:
	Fonts();

	PangoContext* context_ = nullptr;
	std::unordered_map<std::string, std::string> families_; // by plain file name, as in "marker felt"
	std::unordered_map<std::string, std::string> found_;    // by the names that were asked for
	std::unordered_set<std::string> reported_; // plain names of fonts that are missing or damaged
	std::string usualFamily_;
};

} // namespace engine
