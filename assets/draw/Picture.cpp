/*
 * Draws shapes in design units onto a cairo image. One cairo context, the pen, holds the state
 * that the methods share: shape methods such as circle and box add to its current path and return
 * the picture, so that calls can be chained, while fill, stroke, glow and inside use that path up.
 * Cairo doesn't save or restore the path along with the coordinates, so a shape stays where it was
 * gathered after its grid is gone. Saving hands the finished image to savePng, which turns a
 * failed write into an exception.
 */
#include "assets/draw/Picture.h"

#include <cmath>
#include <numbers>
#include <stdexcept>

namespace art {

namespace {

constexpr double kRadians = std::numbers::pi / 180.0;

int pixels(double units) {
	return static_cast<int>(std::lround(units * kPixelsPerUnit));
}

void addStop(cairo_pattern_t* pattern, double offset, Colour colour) {
	cairo_pattern_add_color_stop_rgba(pattern, offset, colour.red, colour.green, colour.blue, colour.opacity);
}

} // namespace

// Size and bleed are rounded separately, so the image measures exactly pixelWidth() plus twice
// bleedPixels(): 100 units with a bleed of 3 give 200 + 2 * 6 = 212 pixels.
Picture::Picture(double width, double height, double bleed, Kind kind)
	: width_(width), height_(height), bleed_(bleed), kind_(kind),
	  surface_(cairo_image_surface_create(kind == Kind::Mask ? CAIRO_FORMAT_A8 : CAIRO_FORMAT_ARGB32,
                                          pixels(width) + 2 * pixels(bleed),
                                          pixels(height) + 2 * pixels(bleed)),
               cairo_surface_destroy),
	  pen_(cairo_create(surface_.get()), cairo_destroy) {
	// Moves before scaling because the bleed is counted in pixels here. Afterwards (0, 0) is the
	// picture's own corner, and ink in the left or upper bleed has negative coordinates.
	cairo_translate(pen_.get(), pixels(bleed), pixels(bleed));
	cairo_scale(pen_.get(), kPixelsPerUnit, kPixelsPerUnit);
	cairo_set_line_cap(pen_.get(), CAIRO_LINE_CAP_ROUND);
	cairo_set_line_join(pen_.get(), CAIRO_LINE_JOIN_ROUND);
}

int Picture::pixelWidth() const {
	return pixels(width_);
}

int Picture::pixelHeight() const {
	return pixels(height_);
}

int Picture::bleedPixels() const {
	return pixels(bleed_);
}

Picture& Picture::circle(double x, double y, double radius) {
	return arc(x, y, radius, 0.0, 360.0);
}

Picture& Picture::ellipse(double x, double y, double radiusX, double radiusY) {
	// A unit circle on a stretched grid. The grid is restored before any outline is drawn, so the
	// pen keeps an even width. Neither radius may be 0, which cairo refuses as a scale.
	cairo_save(pen_.get());
	cairo_translate(pen_.get(), x, y);
	cairo_scale(pen_.get(), radiusX, radiusY);
	circle(0.0, 0.0, 1.0);
	cairo_restore(pen_.get());
	return *this;
}

Picture& Picture::box(double x, double y, double width, double height, double cornerRadius) {
	cairo_t* pen = pen_.get();
	const double r = cornerRadius;
	cairo_new_sub_path(pen);
	// Cairo links each arc to the one before with a straight line, which makes the sides. A radius
	// of 0 leaves sharp corners; one above half the shorter side would make the arcs overlap.
	cairo_arc(pen, x + width - r, y + r, r, -90.0 * kRadians, 0.0);
	cairo_arc(pen, x + width - r, y + height - r, r, 0.0, 90.0 * kRadians);
	cairo_arc(pen, x + r, y + height - r, r, 90.0 * kRadians, 180.0 * kRadians);
	cairo_arc(pen, x + r, y + r, r, 180.0 * kRadians, 270.0 * kRadians);
	cairo_close_path(pen);
	return *this;
}

Picture& Picture::line(const std::vector<Point>& points) {
	cairo_new_sub_path(pen_.get());
	for (const Point point : points)
		cairo_line_to(pen_.get(), point.x, point.y);
	if (points.size() == 1)
		cairo_close_path(pen_.get());
	return *this;
}

Picture& Picture::outline(const std::vector<Point>& corners) {
	line(corners);
	cairo_close_path(pen_.get());
	return *this;
}

Picture& Picture::arc(double x, double y, double radius, double fromAngle, double toAngle) {
	// Without a new sub-path, cairo would join the previous shape to this arc with a line.
	cairo_new_sub_path(pen_.get());
	cairo_arc(pen_.get(), x, y, radius, fromAngle * kRadians, toAngle * kRadians);
	return *this;
}

Picture& Picture::slice(double x, double y, double radius, double fromAngle, double toAngle) {
	cairo_move_to(pen_.get(), x, y);
	cairo_arc(pen_.get(), x, y, radius, fromAngle * kRadians, toAngle * kRadians);
	cairo_close_path(pen_.get());
	return *this;
}

void Picture::fill(Colour colour) {
	cairo_set_source_rgba(pen_.get(), colour.red, colour.green, colour.blue, colour.opacity);
	cairo_fill(pen_.get());
}

void Picture::fill(Colour top, Colour foot) {
	double left, upper, right, lower;
	// The ends of the gradient come from the bounds of all gathered shapes, so they share one run
	// of light instead of each having its own.
	cairo_path_extents(pen_.get(), &left, &upper, &right, &lower);
	cairo_pattern_t* light = cairo_pattern_create_linear(0.0, upper, 0.0, lower);
	addStop(light, 0.0, top);
	addStop(light, 1.0, foot);
	cairo_set_source(pen_.get(), light);
	cairo_pattern_destroy(light);
	cairo_fill(pen_.get());
}

void Picture::stroke(Colour colour, double penWidth) {
	cairo_set_source_rgba(pen_.get(), colour.red, colour.green, colour.blue, colour.opacity);
	cairo_set_line_width(pen_.get(), penWidth);
	cairo_stroke(pen_.get());
}

void Picture::fillRounded(Colour colour, double penWidth) {
	cairo_set_source_rgba(pen_.get(), colour.red, colour.green, colour.blue, colour.opacity);
	cairo_set_line_width(pen_.get(), penWidth);
	// Keeps the path for the outline, which then adds half the pen's width all round: 1.75 units
	// for a pen of 3.5.
	cairo_fill_preserve(pen_.get());
	cairo_stroke(pen_.get());
}

void Picture::glow(double x, double y, double radius, Colour colour) {
	cairo_pattern_t* light = cairo_pattern_create_radial(x, y, 0.0, x, y, radius);
	// Opacity falls with the squared cosine, which has no visible edge: an opacity of 0.6 is about
	// 0.39 at 0.4 of the radius and 0 at the rim.
	for (const double share : {0.0, 0.2, 0.4, 0.6, 0.8, 1.0})
		addStop(light, share, colour.at(colour.opacity * std::pow(std::cos(share * 90.0 * kRadians), 2.0)));
	cairo_set_source(pen_.get(), light);
	cairo_pattern_destroy(light);
	circle(x, y, radius);
	cairo_fill(pen_.get());
}

void Picture::at(double x, double y, double scale, const std::function<void()>& drawing) {
	cairo_save(pen_.get());
	cairo_translate(pen_.get(), x, y);
	cairo_scale(pen_.get(), scale, scale);
	drawing();
	cairo_restore(pen_.get());
}

void Picture::turned(double x, double y, double degrees, const std::function<void()>& drawing) {
	cairo_save(pen_.get());
	cairo_translate(pen_.get(), x, y);
	cairo_rotate(pen_.get(), degrees * kRadians);
	drawing();
	cairo_restore(pen_.get());
}

void Picture::inside(const std::function<void()>& drawing) {
	cairo_save(pen_.get());
	// The clip uses up the gathered shapes, so `drawing` starts with an empty path; restoring
	// lifts the clip again.
	cairo_clip(pen_.get());
	drawing();
	cairo_restore(pen_.get());
}

void Picture::save(const std::filesystem::path& file) const {
	savePng(surface_.get(), file);
}

void savePng(cairo_surface_t* surface, const std::filesystem::path& file) {
	std::filesystem::create_directories(file.parent_path());
	const cairo_status_t status = cairo_surface_write_to_png(surface, file.c_str());
	// A surface that cairo failed to create also shows up here, as its error status is returned by
	// the write.
	if (status != CAIRO_STATUS_SUCCESS)
		throw std::runtime_error(file.string() + ": " + cairo_status_to_string(status));
}

} // namespace art
