#pragma once

#include "assets/draw/Palette.h"

#include <cairo.h>

#include <filesystem>
#include <functional>
#include <memory>
#include <vector>

namespace art {

inline constexpr double kPixelsPerUnit = 2.0;

struct Point {
	double x, y;
};

/// A picture being drawn, in design units from its upper left corner, y downwards. Shapes are gathered first;
/// then they are filled or outlined all together, and gathering starts anew.
class Picture {
public:
	enum class Kind {
		Colour,
		Mask, // opacity alone
	};

	/// Ink may reach `bleed` units beyond the picture's edges.
	Picture(double width, double height, double bleed = 0.0, Kind kind = Kind::Colour);

	Picture& circle(double x, double y, double radius);
	Picture& ellipse(double x, double y, double radiusX, double radiusY);
	Picture& box(double x, double y, double width, double height, double cornerRadius = 0.0);
	/// A row of straight lines. A single point gives a dot once it is outlined.
	Picture& line(const std::vector<Point>& points);
	Picture& outline(const std::vector<Point>& corners);
	/// Part of a circle, clockwise from one angle to another, in degrees; 0 is to the right, 90 below.
	Picture& arc(double x, double y, double radius, double fromAngle, double toAngle);
	/// The same as a slice of a cake.
	Picture& slice(double x, double y, double radius, double fromAngle, double toAngle);

	void fill(Colour colour);
	/// Lit from above: the colour changes from the top of the shapes to their foot.
	void fill(Colour top, Colour foot);
	/// Draws along the shapes' edges with a round pen.
	void stroke(Colour colour, double penWidth);
	/// Rounds off the shapes' corners: fills them, and outlines them in the same colour.
	void fillRounded(Colour colour, double penWidth);

	/// A light that fades towards its rim.
	void glow(double x, double y, double radius, Colour colour);

	/// Draws with the origin moved, then everything larger by a factor.
	void at(double x, double y, double scale, const std::function<void()>& drawing);
	void turned(double x, double y, double degrees, const std::function<void()>& drawing);
	/// Draws inside the gathered shapes only.
	void inside(const std::function<void()>& drawing);

	cairo_surface_t* surface() const { return surface_.get(); }
	Kind kind() const { return kind_; }
	int pixelWidth() const;
	int pixelHeight() const;
	int bleedPixels() const;
	/// As an image file of its own.
	void save(const std::filesystem::path& file) const;

private:
	double width_, height_, bleed_;
	Kind kind_;
	std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> surface_;
	std::unique_ptr<cairo_t, void (*)(cairo_t*)> pen_;
};

/// Writes an image as a PNG file and makes its folder; throws std::runtime_error when that fails.
void savePng(cairo_surface_t* surface, const std::filesystem::path& file);

} // namespace art
