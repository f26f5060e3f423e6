#include "assets/draw/pictures.h"

namespace art {

namespace {

constexpr double kCorner = 18.0; // units, of everything with corners

/// A cloud with room for two short lines.
Picture cloud(Colour top, Colour foot, Colour shade) {
	Picture picture(146.0, 76.0);
	const auto puffs = [&picture](double y) {
		picture.circle(26.0, 44.0 + y, 24.0).circle(56.0, 29.0 + y, 27.0).circle(92.0, 32.0 + y, 25.0);
		picture.circle(120.0, 45.0 + y, 23.0).box(14.0, 36.0 + y, 116.0, 32.0, 10.0);
	};
	puffs(6.0);
	picture.fill(shade);
	puffs(2.0);
	picture.fill(top, foot);
	return picture;
}

/// A thick card with round corners, lit like the buttons.
Picture card(double width, double height, double corner, Colour top, Colour foot, Colour edge,
             double thickness = 3.0) {
	Picture picture(width, height);
	picture.box(0.0, 0.0, width, height, corner).fill(edge);
	picture.box(0.0, 0.0, width, height - thickness, corner).fill(top, foot);
	return picture;
}

/// Blue, for white letters with a blue shine, and with a warm rim that says: touch me. Only its middle is
/// stretched.
Picture categoryCard() {
	constexpr double kSide = 52.0;
	constexpr double kRim = 2.5;
	Picture picture = card(kSide, kSide, kCorner, kYellow, kYellow, kAmber);
	picture.box(kRim, kRim, kSide - 2.0 * kRim, kSide - 3.0 - 2.0 * kRim, kCorner - kRim);
	picture.fill(kRoyal);
	return picture;
}

} // namespace

void savePanels(const std::filesystem::path& folder) {
	cloud(kSnow, kSnow.towards(kIce, 0.35), kDusk.at(0.6)).save(folder / "layer_cloud_non_selected.png");
	cloud(kSnow, kYellow.towards(kSnow, 0.3), kCoral.at(0.9)).save(folder / "layer_cloud_selected.png");
	categoryCard().save(folder / "grid_bg.png");
	card(250.0, 170.0, kCorner, kSnow, kSnow.towards(kIce, 0.25), kIce).save(folder / "popup_bg_white.png");
	card(220.0, 25.0, 11.0, kYellow.towards(kSnow, 0.3), kYellow, kAmber, 1.5)
		.save(folder / "cell_bg_white.png");
	closeButton(false).save(folder / "CloseNormal.png");
	closeButton(true).save(folder / "CloseSelected.png");
}

} // namespace art
