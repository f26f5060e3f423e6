/*
 * Gives render tests a temporary folder for their files and a window to draw in. TestFiles points
 * the engine's Files at that folder and collects the log while it lives. Canvas sets the Director
 * to its own size, draws each frame through its Renderer and then reads the pixels back. The
 * pixels can be looked at or saved only after a draw, and they are those of the latest one.
 */
#include "tests/engine/render/Canvas.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"

#include <png.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>

using namespace engine;

namespace {

// Expects rows from the top down with no gaps between them, which is what the stride of 0 tells
// libpng.
void writePng(const std::string& path, int width, int height, unsigned format, const std::uint8_t* pixels) {
	png_image image = {};
	image.version = PNG_IMAGE_VERSION;
	image.width = static_cast<unsigned>(width);
	image.height = static_cast<unsigned>(height);
	image.format = format;
	if (!png_image_write_to_file(&image, path.c_str(), 0, pixels, 0, nullptr))
		throw std::runtime_error("can't write " + path);
}

} // namespace

TestFiles::TestFiles() {
	// mkdtemp writes the real name over the six X, so it needs a string that it may change.
	std::string folder = (std::filesystem::temp_directory_path() / "render_tests.XXXXXX").string();
	if (!mkdtemp(folder.data()))
		throw std::runtime_error("can't make " + folder);
	folder_ = folder;
	Files::get().setResourceFolder(folder_);
	Files::get().setSearchFolders({""});
	setLogSink([this](const std::string& line) { log.push_back(line); });
}

TestFiles::~TestFiles() {
	// The sink holds a pointer to this object, so it has to be taken away before the log is
	// destroyed.
	setLogSink({});
	std::filesystem::remove_all(folder_);
}

void TestFiles::write(const std::string& name, const std::string& content) const {
	std::ofstream(path(name), std::ios::binary) << content;
}

void TestFiles::writeImage(const std::string& name, int width, int height,
                           const std::function<Colour(int x, int y)>& pixel) const {
	std::vector<std::uint8_t> pixels;
	for (int y = 0; y < height; ++y)
		for (int x = 0; x < width; ++x) {
			const Colour colour = pixel(x, y);
			pixels.insert(pixels.end(), {colour.r, colour.g, colour.b, colour.a});
		}
	writePng(path(name), width, height, PNG_FORMAT_RGBA, pixels.data());
}

void TestFiles::writeMask(const std::string& name, int width, int height,
                          const std::function<int(int x, int y)>& pixel) const {
	// One grey byte for each pixel. The cast keeps only the low 8 bits, so the function should
	// give 0 to 255; 256 would turn into 0.
	std::vector<std::uint8_t> pixels;
	for (int y = 0; y < height; ++y)
		for (int x = 0; x < width; ++x)
			pixels.push_back(static_cast<std::uint8_t>(pixel(x, y)));
	writePng(path(name), width, height, PNG_FORMAT_GRAY, pixels.data());
}

// The window comes first, as the renderer needs its OpenGL. Frame and design size are equal and
// the scale is 1, so one unit in a scene is one pixel.
Canvas::Canvas(int width, int height) : width_(width), height_(height) {
	const Size size(static_cast<float>(width), static_cast<float>(height));
	window_ = host::Window::open("Canvas", size, host::Window::Place::Nowhere);
	if (!window_)
		throw std::runtime_error("There is no OpenGL ES 2");
	Director::get().setFrameSize(size);
	Director::get().setDesignResolution(size);
	Director::get().setContentScaleFactor(1.0f);
	renderer_ = std::make_unique<Renderer>();
}

void Canvas::draw(Node& node, Colour background) {
	draw([&node](Renderer& renderer) { node.visit(renderer, Transform(), 1.0f); }, background);
}

void Canvas::draw(const std::function<void(Renderer&)>& scene, Colour background) {
	const Size size(static_cast<float>(width_), static_cast<float>(height_));
	renderer_->beginFrame(size, Rect({}, size), background);
	scene(*renderer_);
	renderer_->endFrame();
	pixels_ = renderer_->readPixels();
}

// Counts y from the bottom, while the pixels are stored from the top. On a canvas of 4 by 3, at(1,
// 0) reads from byte ((3 - 1 - 0) * 4 + 1) * 4 = 36. A place behind the last pixel throws, but an
// x that is too large lands in the next stored row.
Colour Canvas::at(int x, int y) const {
	const std::uint8_t* pixel = &pixels_.at((static_cast<std::size_t>(height_ - 1 - y) * width_ + x) * 4);
	return Colour(pixel[0], pixel[1], pixel[2], pixel[3]);
}

void Canvas::save(const std::string& name) const {
	std::filesystem::create_directories(SCREENSHOT_FOLDER);
	writePng(std::string(SCREENSHOT_FOLDER) + "/" + name + ".png", width_, height_, PNG_FORMAT_RGBA,
	         pixels_.data());
}
