#include "assets/draw/pictures.h"

namespace art {

namespace {

constexpr double kCorner = 18.0; // units, of everything with corners

/// A cloud of 150 × 96 units, room for two short lines.
Picture cloud(Colour top, Colour foot, Colour shade) {
	Picture picture(150.0, 96.0);
	const auto puffs = [&picture](double y) {
		picture.circle(36.0, 52.0 + y, 26.0).circle(66.0, 36.0 + y, 30.0).circle(103.0, 42.0 + y, 26.0);
		picture.circle(124.0, 58.0 + y, 20.0).box(12.0, 38.0 + y, 128.0, 46.0, 22.0);
	};
	puffs(6.0);
	picture.fill(shade);
	puffs(2.0);
	picture.fill(top, foot);
	return picture;
}

/// A thick card with round corners, lit like the buttons.
Picture card(double width, double height, double corner, Colour top, Colour foot) {
	Picture picture(width, height);
	picture.box(0.0, 0.0, width, height, corner).fill(foot.towards(kInk, 0.35));
	picture.box(0.0, 0.0, width, height - 3.0, corner).fill(top, foot);
	return picture;
}

} // namespace

void savePanels(const std::filesystem::path& folder) {
	cloud(kSnow, kSnow.towards(kIce, 0.35), kDusk.at(0.6)).save(folder / "layer_cloud_non_selected.png");
	cloud(kSnow, kYellow.towards(kSnow, 0.3), kCoral.at(0.9)).save(folder / "layer_cloud_selected.png");
	card(60.0, 60.0, kCorner, kCoral.towards(kSnow, 0.15), kCoral).save(folder / "grid_bg.png");
	card(250.0, 170.0, kCorner, kSnow, kSnow.towards(kIce, 0.25)).save(folder / "popup_bg_white.png");
	card(220.0, 25.0, 11.0, kYellow.towards(kSnow, 0.3), kYellow).save(folder / "cell_bg_white.png");
	closeButton(false).save(folder / "CloseNormal.png");
	closeButton(true).save(folder / "CloseSelected.png");
}

} // namespace art
