#pragma once

#include <cstdint>
#include <string>

namespace engine {

/// Red, green, blue and opacity, 0 to 255 each.
struct Colour {
	std::uint8_t r = 255;
	std::uint8_t g = 255;
	std::uint8_t b = 255;
	std::uint8_t a = 255;

	constexpr Colour() = default;
	constexpr Colour(int r, int g, int b, int a = 255)
		: r(static_cast<std::uint8_t>(r)), g(static_cast<std::uint8_t>(g)), b(static_cast<std::uint8_t>(b)),
		  a(static_cast<std::uint8_t>(a)) {}
	constexpr bool operator==(const Colour&) const = default;
	/// One colour seen through the other: a white one leaves it as it is.
	constexpr Colour operator*(Colour other) const {
		return {r * other.r / 255, g * other.g / 255, b * other.b / 255, a * other.a / 255};
	}
};

/// A colour of four free numbers.
struct ColourF {
	float r = 0.0f;
	float g = 0.0f;
	float b = 0.0f;
	float a = 0.0f;
	constexpr bool operator==(const ColourF&) const = default;
};

inline constexpr Colour kWhite{255, 255, 255};
inline constexpr Colour kBlack{0, 0, 0};

/// The colour that lies at `share` of the way from one to the other, or beyond, as far as there are colours.
Colour mix(Colour from, Colour to, float share);

/// Reads "#RRGGBB" or "#RRGGBBAA"; anything else gives the fallback.
Colour colourFromText(const std::string& text, Colour fallback = kWhite);

} // namespace engine
