/*
 * Prepares the engine's global services for one test, advances time by fixed steps, and takes them
 * down again. Fingers go straight to the event dispatcher here, past the window, and each phase is
 * followed by a step. Log lines and sounds arrive through callbacks that point at this object, so
 * they have to be removed before it is gone. Window and renderer are made on the first drawing and
 * released by the destructor.
 */
#include "tests/support/Stage.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrame.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "host/Window.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <unordered_set>
#include <utility>

using engine::Director;
using engine::EventDispatcher;
using engine::Files;
using engine::Size;
using engine::Vec2;

namespace {

constexpr float kStep = 1.0f / 60.0f;  // seconds
constexpr float kPhoneHeight = 450.0f; // units, until the game chooses its own
constexpr float kPixelsPerUnit = 2.0f; // of images

/// What a screenshot is drawn with, made for the first one.
struct Camera {
	std::unique_ptr<host::Window> window;
	std::unique_ptr<engine::Renderer> renderer;
};

Camera& camera() {
	static Camera camera;
	return camera;
}

void setUpCamera() {
	// The renderer is made last, so its presence means that the window is there too. If opening
	// the window throws, the next call tries again.
	if (camera().renderer)
		return;
	camera().window =
		host::Window::open("Stage", Director::get().pictureSize(), host::Window::Place::Nowhere);
	if (!camera().window)
		throw std::runtime_error("A screenshot needs OpenGL ES 2, and there is none");
	camera().renderer = std::make_unique<engine::Renderer>();
}

std::string makeTemporaryFolder() {
	// mkdtemp() writes the folder's real name over the six X's, so it needs the string's own,
	// writable buffer.
	std::string path = (std::filesystem::temp_directory_path() / "letter-tracing-test-XXXXXX").string();
	if (!mkdtemp(path.data()))
		throw std::runtime_error("No folder can be made for the test: " + path);
	return path;
}

int countColours(const std::vector<std::uint8_t>& pixels) {
	std::unordered_set<std::uint32_t> colours;
	// Three bytes are packed into one number, so (255, 128, 0) becomes 0xFF8000. The fourth,
	// opacity, is skipped: pixels that differ in it alone count as one colour.
	for (std::size_t i = 0; i + 3 < pixels.size(); i += 4)
		colours.insert(std::uint32_t{pixels[i]} << 16 | std::uint32_t{pixels[i + 1]} << 8 | pixels[i + 2]);
	return static_cast<int>(colours.size());
}

void savePicture(const std::string& name, Size frame, std::vector<std::uint8_t> pixels) {
	for (std::size_t i = 3; i < pixels.size(); i += 4)
		pixels[i] = 255; // the display shows no opacity either
	// The name may hold a subfolder, so the folders are made from the full path.
	const std::filesystem::path path = std::filesystem::path(SCREENSHOT_FOLDER) / (name + ".png");
	std::filesystem::create_directories(path.parent_path());
	png_image image = {};
	image.version = PNG_IMAGE_VERSION;
	image.width = static_cast<png_uint_32>(frame.width);
	image.height = static_cast<png_uint_32>(frame.height);
	image.format = PNG_FORMAT_RGBA;
	image.flags = PNG_IMAGE_FLAG_FAST;
	// A row stride of 0 tells libpng that the rows are packed without gaps, from the top down.
	if (!png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), 0, nullptr))
		throw std::runtime_error("The screenshot can't be written: " + path.string());
}

} // namespace

Stage::Stage(Size frame, engine::PlatformKind platform) : writableFolder_(makeTemporaryFolder()) {
	engine::setLogSink([this](const std::string& line) {
		// Lines may come from other threads, so adding one and taking them all share this lock.
		const std::lock_guard lock(logMutex_);
		log.push_back(line);
	});
	engine::Audio::get().setStartObserver(
		[this](const engine::Audio::Start& start) { sounds.push_back(start); });
	engine::Platform::get().kind = platform;

	Files& files = Files::get();
	files.setResourceFolder(RESOURCE_FOLDER);
	files.setWritableFolder(writableFolder_);
	files.setSearchFolders({});
	// Kept in the form that Files gives back, which is also the path that the destructor removes.
	writableFolder_ = files.writableFolder();
	// Read again only now that the folders are set, so that they don't stem from an earlier place.
	engine::Settings::get().reload();

	Director& director = Director::get();
	director.setFrameSize(frame);
	// The height becomes 450 units and the shape of the frame is kept: 1600 x 900 gives a factor
	// of 0.5 and so 800 x 450.
	director.setDesignResolution(frame * (kPhoneHeight / frame.height));
	director.setContentScaleFactor(kPixelsPerUnit);
}

Stage::~Stage() {
	// The order matters: first the scene lets go of what it uses, then the caches are emptied,
	// then the renderer goes. The window stays until the end, because releasing graphics needs its
	// OpenGL context.
	Director::get().shutDown();
	engine::SpriteFrameCache::get().clear();
	engine::TextureCache::get().clear();
	camera().renderer.reset();
	engine::Texture::forgetGraphics();
	camera().window.reset();

	// Both callbacks hold this object, and the services outlive it.
	engine::setLogSink({});
	engine::Audio::get().setStartObserver({});
	// With an error code remove_all() doesn't throw on a file it can't delete, which would end the
	// program from within a destructor.
	std::error_code ignored;
	std::filesystem::remove_all(writableFolder_, ignored);
}

void Stage::run(float seconds) {
	// Rounded to whole steps: 0.05 s makes 3, and anything under half a step makes none.
	const int steps = static_cast<int>(std::lround(seconds / kStep));
	for (int i = 0; i < steps; ++i) {
		Director::get().step(kStep);
		if (afterStep)
			afterStep();
	}
}

void Stage::press(Vec2 point, int finger) {
	EventDispatcher::get().touchBegan(finger, point);
	run(kStep);
}

void Stage::drag(Vec2 point, int finger) {
	EventDispatcher::get().touchMoved(finger, point);
	run(kStep);
}

void Stage::lift(Vec2 point, int finger) {
	EventDispatcher::get().touchEnded(finger, point);
	run(kStep);
}

void Stage::tap(Vec2 point) {
	press(point);
	lift(point);
}

void Stage::tap(const engine::Node* node) {
	const Size size = node->contentSize();
	tap(node->toWorldSpace(size.centre()));
}

void Stage::swipe(const std::vector<Vec2>& points, float seconds) {
	if (points.empty())
		return;
	press(points.front());
	// At least one move for each leg, so a path of many points takes longer than the time asked
	// for.
	const auto steps = std::max(1L, std::lround(seconds / kStep / static_cast<float>(points.size())));
	for (std::size_t i = 1; i < points.size(); ++i) {
		for (long step = 1; step <= steps; ++step) {
			// The share ends at exactly 1, so each given point is itself touched and corners
			// aren't cut.
			const float share = static_cast<float>(step) / static_cast<float>(steps);
			drag(points[i - 1] + (points[i] - points[i - 1]) * share);
		}
	}
	lift(points.back());
}

std::vector<std::uint8_t> Stage::draw() {
	setUpCamera();
	Director::get().draw(*camera().renderer);
	return camera().renderer->readPixels();
}

int Stage::screenshot(const std::string& name) {
	std::vector<std::uint8_t> pixels = draw();
	// Counted first, because the pixels are then moved into savePicture(), which overwrites their
	// opacity.
	const int colours = countColours(pixels);
	savePicture(name, Director::get().pictureSize(), std::move(pixels));
	return colours;
}

bool Stage::hasLogged(const std::string& part) const {
	return std::any_of(log.begin(), log.end(),
	                   [&part](const std::string& line) { return line.find(part) != std::string::npos; });
}

std::vector<std::string> Stage::takeLog() {
	const std::lock_guard lock(logMutex_);
	// Leaves the log empty, so hasLogged() afterwards knows only of newer lines.
	return std::exchange(log, {});
}

int Stage::countOfSound(const std::string& fileName) const {
	return static_cast<int>(
		std::count_if(sounds.begin(), sounds.end(),
	                  [&fileName](const engine::Audio::Start& start) { return start.fileName == fileName; }));
}
