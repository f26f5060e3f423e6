/*
 * Blends colours channel by channel and reads them from hexadecimal text.
 */
#include "engine/core/Colour.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {

Colour mix(Colour from, Colour to, float share) {
	const auto channel = [share](int a, int b) {
		// Adding 0.5 makes the cut to a whole number round: halfway from 0 to 255, 127.5 becomes
		// 128.
		return static_cast<int>(
			std::clamp(std::lerp(static_cast<float>(a), static_cast<float>(b), share), 0.0f, 255.0f) + 0.5f);
	};
	return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b), channel(from.a, to.a)};
}

Colour colourFromText(const std::string& text, Colour fallback) {
	if ((text.size() != 7 && text.size() != 9) || text[0] != '#')
		return fallback;
	std::uint32_t number = 0;
	const char* end = text.data() + text.size();
	// A sign or a letter beyond F stops the parser before the end.
	if (std::from_chars(text.data() + 1, end, number, 16).ptr != end)
		return fallback;
	// Full opacity goes in as the lowest byte: ff8000 becomes ff8000ff.
	if (text.size() == 7)
		number = number << 8 | 0xff;
	return Colour(number >> 24 & 0xff, number >> 16 & 0xff, number >> 8 & 0xff, number & 0xff);
}

} // namespace engine
