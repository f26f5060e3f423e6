#pragma once

#include "engine/core/Colour.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "host/Window.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <ostream>
#include <string>
#include <vector>

namespace engine {

/// Lets a failed test name the colours.
inline void PrintTo(const Colour& colour, std::ostream* stream) {
	*stream << "(" << int{colour.r} << ", " << int{colour.g} << ", " << int{colour.b} << ", " << int{colour.a}
			<< ")";
}

} // namespace engine

/// A folder of files for one test, which is the game's resource folder and goes with the test, and the log
/// lines that were written meanwhile.
class TestFiles {
public:
	TestFiles();
	~TestFiles();

	std::string path(const std::string& name) const { return folder_ + "/" + name; }
	void write(const std::string& name, const std::string& content) const;
	/// An image whose pixels the function names, counted from the top-left corner.
	void writeImage(const std::string& name, int width, int height,
	                const std::function<engine::Colour(int x, int y)>& pixel) const;
	/// The same in one channel, for masks.
	void writeMask(const std::string& name, int width, int height,
	               const std::function<int(int x, int y)>& pixel) const;

	std::vector<std::string> log;

private:
	std::string folder_;
};

/// A picture that nodes are drawn into without a window, to look at single pixels. One unit is one pixel.
class Canvas {
public:
	explicit Canvas(int width = 32, int height = 32);

	engine::Renderer& renderer() { return *renderer_; }
	void draw(engine::Node& node, engine::Colour background = engine::kBlack);
	void draw(const std::function<void(engine::Renderer&)>& scene,
	          engine::Colour background = engine::kBlack);
	/// The pixel whose lower-left corner lies at this point.
	engine::Colour at(int x, int y) const;
	/// Writes the picture to `<name>.png` of the screenshots folder.
	void save(const std::string& name) const;

private:
	int width_;
	int height_;
	std::unique_ptr<host::Window> window_;
	std::unique_ptr<engine::Renderer> renderer_;
	std::vector<std::uint8_t> pixels_;
};
