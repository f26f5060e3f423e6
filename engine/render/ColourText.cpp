/*
 * Reads the hex digits as one number and cuts it into four bytes.
 */
#include "engine/render/ColourText.h"

#include <charconv>

namespace engine {

Colour colourFromText(const std::string& text, Colour fallback) {
	if ((text.size() != 7 && text.size() != 9) || text[0] != '#')
		return fallback;
	std::uint32_t number = 0;
	const char* end = text.data() + text.size();
	// A stray character, as in "#12G456", stops the reading before the end.
	if (std::from_chars(text.data() + 1, end, number, 16).ptr != end)
		return fallback;
	// Six digits carry no opacity, so an opaque one is appended: 0x102030 becomes 0x102030ff.
	if (text.size() == 7)
		number = number << 8 | 0xff;
	return Colour(number >> 24 & 0xff, number >> 16 & 0xff, number >> 8 & 0xff, number & 0xff);
}

} // namespace engine
