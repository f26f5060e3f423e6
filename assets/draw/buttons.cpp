#include "assets/draw/pictures.h"

#include <string>

namespace art {

namespace {

// A button is a thick round coin, lit from above. Pressed, it sinks until little of its edge shows. Pictures
// on it are drawn around its middle for a coin of this radius, whatever its size in the end.
constexpr double kRadius = 24.0;
constexpr double kThickness = 4.0;
constexpr double kSunk = 3.0;
constexpr double kSide = 56.0; // of the whole picture

constexpr double kNavigationSide = 56.0; // units
constexpr double kHomeSide = 60.0;
constexpr double kSwitchSide = 50.0; // three of them stand above each other beside a letter
constexpr double kReplaySide = 40.0; // shown larger until it is pressed
constexpr double kPlaySide = 96.0;
constexpr double kPlayHalo = 36.0; // how far its light reaches: the eye is to meet it first
constexpr double kShareSide = 64.0;
constexpr double kSignSide = 24.0;
constexpr double kPlateHeight = 40.0;

struct Look {
	Colour coin;
	Colour edge;
	Colour icon;
};
constexpr Look kWay = {kYellow, kAmber, kInk};                        // leads to another place
constexpr Look kDeed = {kCoral, kCoral.towards(kBerry, 0.55), kSnow}; // does something here
/// Switched off; the screens show these pictures at half their brightness.
constexpr Look kOff = {kIce.towards(kSnow, 0.4), kIce, kInk};

using Icon = void (*)(Picture&, Colour);

void drawCoin(Picture& picture, const Look& look, bool isPressed) {
	const double y = isPressed ? kSunk : 0.0;
	picture.circle(0.0, kThickness + 1.8, kRadius + 0.6).fill(kNight.at(0.3));
	picture.circle(0.0, kThickness, kRadius).fill(look.edge);
	picture.circle(0.0, y, kRadius).fill(look.coin.towards(kSnow, 0.55));
	picture.circle(0.0, y, kRadius).inside([&] {
		picture.circle(0.0, y + 1.3, kRadius).fill(look.coin.towards(kSnow, 0.16), look.coin);
	});
}

/// `halo` is how far the button's own light reaches beyond the picture.
Picture button(double side, const Look& look, Icon icon, bool isPressed = false, double halo = 0.0) {
	Picture picture(side, side, 4.0 + halo);
	if (halo > 0.0)
		picture.glow(side / 2.0, side / 2.0, side / 2.0 + halo, kCoral.towards(kYellow, 0.4).at(0.6));
	picture.at(side / 2.0, side / 2.0 - 2.0 * side / kSide, side / kSide, [&] {
		drawCoin(picture, look, isPressed);
		picture.at(0.0, isPressed ? kSunk : 0.0, 1.0, [&] { icon(picture, look.icon); });
	});
	return picture;
}

void house(Picture& picture, Colour colour) {
	picture.outline({{0.0, -12.0}, {12.5, -1.0}, {-12.5, -1.0}}).fillRounded(colour, 4.0);
	picture.box(-9.0, -2.0, 18.0, 14.0, 2.5).fill(colour);
	picture.box(-3.2, 3.0, 6.4, 9.0, 3.0).fill(kYellow);
}

void arrowLeft(Picture& picture, Colour colour) {
	picture.line({{-1.0, -10.0}, {-11.0, 0.0}, {-1.0, 10.0}})
		.line({{-10.0, 0.0}, {12.0, 0.0}})
		.stroke(colour, 6.0);
}

void chevronLeft(Picture& picture, Colour colour) {
	picture.line({{4.0, -11.0}, {-7.0, 0.0}, {4.0, 11.0}}).stroke(colour, 7.0);
}

void chevronRight(Picture& picture, Colour colour) {
	picture.line({{-4.0, -11.0}, {7.0, 0.0}, {-4.0, 11.0}}).stroke(colour, 7.0);
}

/// To the letter before and to the one after.
void neighbours(Picture& picture, Colour colour) {
	picture.outline({{-5.0, -6.5}, {-5.0, 6.5}, {-13.0, 0.0}}).fillRounded(colour, 4.0);
	picture.outline({{5.0, -6.5}, {13.0, 0.0}, {5.0, 6.5}}).fillRounded(colour, 4.0);
}

void play(Picture& picture, Colour colour) {
	picture.outline({{-5.0, -9.5}, {11.0, 0.0}, {-5.0, 9.5}}).fillRounded(colour, 6.0);
}

void loudspeaker(Picture& picture, Colour colour) {
	picture.box(-14.5, -4.5, 8.0, 9.0, 2.0).fill(colour);
	picture.outline({{-8.0, -3.5}, {-2.5, -9.0}, {-2.5, 9.0}, {-8.0, 3.5}}).fillRounded(colour, 3.0);
}

void soundOn(Picture& picture, Colour colour) {
	loudspeaker(picture, colour);
	picture.arc(-1.0, 0.0, 7.5, -42.0, 42.0).arc(-1.0, 0.0, 14.5, -42.0, 42.0).stroke(colour, 4.0);
}

void cross(Picture& picture, double x, double y, double reach, Colour colour, double penWidth = 4.0) {
	picture.line({{x - reach, y - reach}, {x + reach, y + reach}});
	picture.line({{x + reach, y - reach}, {x - reach, y + reach}}).stroke(colour, penWidth);
}

void soundOff(Picture& picture, Colour colour) {
	loudspeaker(picture, colour);
	cross(picture, 8.5, 0.0, 4.5, colour);
}

void notes(Picture& picture, Colour colour) {
	picture.line({{-6.0, 8.0}, {-6.0, -8.5}, {9.0, -11.5}, {9.0, 5.0}}).stroke(colour, 4.0);
	picture.line({{-6.0, -7.0}, {9.0, -10.0}}).stroke(colour, 6.0);
	picture.ellipse(-9.0, 8.5, 5.2, 4.2).ellipse(6.0, 5.5, 5.2, 4.2).fill(colour);
}

void notesOff(Picture& picture, Colour colour) {
	picture.at(-4.0, -1.0, 0.85, [&] { notes(picture, colour); });
	cross(picture, 11.0, 9.0, 3.5, colour);
}

void openEye(Picture& picture, Colour colour) {
	picture.arc(0.0, 9.0, 17.0, 212.0, 328.0).arc(0.0, -9.0, 17.0, 32.0, 148.0).stroke(colour, 4.0);
	picture.circle(0.0, 0.0, 4.8).fill(colour);
}

void closedEye(Picture& picture, Colour colour) {
	picture.arc(0.0, -10.0, 17.0, 32.0, 148.0);
	picture.line({{-9.5, 4.5}, {-13.0, 9.5}}).line({{0.0, 7.0}, {0.0, 13.0}}).line({{9.5, 4.5}, {13.0, 9.5}});
	picture.stroke(colour, 4.2);
}

/// An arrow around the rim, which leaves room for the letter to start again.
void again(Picture& picture, Colour colour) {
	picture.arc(0.0, 0.0, 18.5, -40.0, 265.0).stroke(colour, 3.5);
	picture.outline({{-0.5, -22.5}, {5.5, -18.2}, {-0.5, -13.9}}).fillRounded(colour, 2.5);
}

/// Three friends hand in hand on.
void share(Picture& picture, Colour colour) {
	picture.line({{8.0, -8.5}, {-8.0, 0.0}, {8.0, 8.5}}).stroke(colour, 4.0);
	picture.circle(8.0, -8.5, 5.0).circle(-8.0, 0.0, 5.0).circle(8.0, 8.5, 5.0).fill(colour);
}

void gear(Picture& picture, Colour colour) {
	for (int tooth = 0; tooth < 8; ++tooth)
		picture.turned(0.0, 0.0, tooth * 45.0, [&] { picture.box(-3.0, -14.0, 6.0, 8.0, 2.0).fill(colour); });
	picture.circle(0.0, 0.0, 7.5).stroke(colour, 5.5);
}

void heart(Picture& picture, Colour colour) {
	picture.circle(-5.8, -3.5, 6.6).circle(5.8, -3.5, 6.6).fill(colour);
	picture.outline({{10.0, 0.5}, {0.0, 10.5}, {-10.0, 0.5}, {0.0, -2.0}}).fillRounded(colour, 3.0);
}

/// Four apps on a phone.
void apps(Picture& picture, Colour colour) {
	for (const double x : {-9.0, 1.0})
		for (const double y : {-9.0, 1.0})
			picture.box(x, y, 8.0, 8.0, 2.5);
	picture.fill(colour);
}

void closing(Picture& picture, Colour colour) {
	cross(picture, 0.0, 0.0, 8.0, colour, 6.5);
}

void star(Picture& picture, Colour colour) {
	drawStar(picture, 0.0, 0.0, 14.0, colour, colour);
}

/// A small picture without a button, for beside a text.
Picture sign(Icon icon) {
	Picture picture(kSignSide, kSignSide);
	picture.at(kSignSide / 2.0, kSignSide / 2.0, 0.8, [&] { icon(picture, kSnow); });
	return picture;
}

/// Lies behind the texts that are for parents. Only its middle is stretched.
Picture plate() {
	Picture picture(kPlateHeight, kPlateHeight);
	picture.box(0.0, 0.0, kPlateHeight, kPlateHeight, 18.0).fill(kNight.at(0.35));
	return picture;
}

} // namespace

void addButtons(SpriteSheet& sheet) {
	sheet.add("btn_home.png", button(kHomeSide, kWay, house));
	sheet.add("btn_home_pres.png", button(kHomeSide, kWay, house, true));
	sheet.add("btn_back_home.png", button(kNavigationSide, kWay, arrowLeft));
	sheet.add("btn_back_home_press.png", button(kNavigationSide, kWay, arrowLeft, true));
	sheet.add("btn_backward.png", button(kNavigationSide, kWay, chevronLeft));
	sheet.add("btn_forward.png", button(kNavigationSide, kWay, chevronRight));
	sheet.add("btn_menu.png", button(kNavigationSide, kWay, neighbours));
	sheet.add("btn_menu_press.png", button(kNavigationSide, kWay, neighbours, true));

	sheet.add("btn_play.png", button(kPlaySide, kDeed, play, false, kPlayHalo));
	sheet.add("btn_replay.png", button(kReplaySide, kDeed, again));
	sheet.add("btn_sound_on.png", button(kSwitchSide, kDeed, soundOn));
	sheet.add("btn_sound_on_pres.png", button(kSwitchSide, kDeed, soundOn, true));
	sheet.add("btn_sound_off.png", button(kSwitchSide, kOff, soundOff));
	sheet.add("btn_sound_off_pres.png", button(kSwitchSide, kOff, soundOff, true));
	sheet.add("btn_bg_music_on.png", button(kSwitchSide, kDeed, notes));
	sheet.add("btn_bg_music_off.png", button(kSwitchSide, kOff, notesOff));
	sheet.add("btn_bg_music_off_pres.png", button(kSwitchSide, kOff, notesOff, true));
	sheet.add("btn_blind_mode_on.png", button(kSwitchSide, kDeed, closedEye));
	sheet.add("btn_blind_mode_off.png", button(kSwitchSide, kOff, openEye));

	sheet.add("btn_share_press.png", button(kShareSide, kDeed, share, true));
	sheet.add("sign_rate.png", sign(star));
	sheet.add("sign_share.png", sign(share));
	sheet.add("sign_apps.png", sign(apps));
	sheet.add("text_plate.png", plate());
	sheet.add("menu/button_setting_unpressed.png", button(kSwitchSide, kWay, gear));
	sheet.add("menu/button_about_us_unpressed.png", button(kSwitchSide, kWay, heart));
}

Picture closeButton(bool isPressed) {
	return button(32.0, kWay, closing, isPressed);
}

} // namespace art
