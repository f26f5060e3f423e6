#pragma once

namespace art {

/// Red, green, blue and opacity, 0 to 1.
struct Colour {
	double red, green, blue;
	double opacity = 1.0;

	/// From a number such as 0xFFC857.
	static constexpr Colour of(unsigned code) {
		return {(code >> 16 & 255) / 255.0, (code >> 8 & 255) / 255.0, (code & 255) / 255.0};
	}
	constexpr Colour at(double newOpacity) const { return {red, green, blue, newOpacity}; }
	constexpr Colour towards(Colour other, double share) const {
		return {red + (other.red - red) * share, green + (other.green - green) * share,
		        blue + (other.blue - blue) * share, opacity + (other.opacity - opacity) * share};
	}
};

// A winter night: cool and dark where there is nothing to do, warm where a finger can touch.

inline constexpr Colour kNight = Colour::of(0x141D4D); // the sky above
inline constexpr Colour kDusk = Colour::of(0x4F6DB8);  // the sky over the hills
inline constexpr Colour kInk = Colour::of(0x222C66);   // outlines and dark pictures
inline constexpr Colour kIce = Colour::of(0x8FA9E8);   // what rests or is switched off
inline constexpr Colour kSnow = Colour::of(0xF7FAFF);
inline constexpr Colour kCream = Colour::of(0xFFF4D6);  // the moon, and letters
inline constexpr Colour kYellow = Colour::of(0xFFC857); // leads to another place
inline constexpr Colour kCoral = Colour::of(0xFF7A66);  // does something here
inline constexpr Colour kRoyal = Colour::of(0x2F4BCB);  // lies under white letters
inline constexpr Colour kBerry = Colour::of(0x8E2F55);  // the shade of what is warm
inline constexpr Colour kAmber = kYellow.towards(kBerry, 0.4);

// Only the painted line has more: it is the child's own.
inline constexpr Colour kOrange = Colour::of(0xFF9F2E);
inline constexpr Colour kMint = Colour::of(0x2FC6A0);
inline constexpr Colour kAzure = Colour::of(0x3F9BFF);
inline constexpr Colour kViolet = Colour::of(0x9A6BFF);
inline constexpr Colour kPink = Colour::of(0xFF5FA2);

} // namespace art
