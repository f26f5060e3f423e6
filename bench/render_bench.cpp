// What a frame of the tracing screen costs, against a bare loop that draws the same sprites from one vertex
// buffer. Both go into one pixel, as a software GPU would measure only its own filling otherwise.

#include "engine/core/Random.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <cstddef>
#include <cstdlib>
#include <ctime>

using namespace engine;

namespace {

constexpr int kDots = 2000;
constexpr int kArrows = 60;
constexpr int kLabels = 12;
constexpr float kDotSize = 10.0f; // units
// The shader of `BareLoop` has half of this size, 400 by 225, written into it; the two have to
// change together.
constexpr Size kWindow{800.0f, 450.0f};

/// A picture of its own texture; letters' names, titles and the like are such.
Ref<Texture> plainTexture(int side) {
	// Four bytes a pixel, all 200, so the alpha is below full as well.
	std::vector<std::uint8_t> pixels(static_cast<std::size_t>(side) * side * 4, 200);
	return Texture::fromPixels(side, side, Texture::Kind::Colour, std::move(pixels));
}

// Frames cut from the same sheet share its texture, so going from one to the other needs no new
// binding.
Ref<SpriteFrame> frameOf(const Ref<Texture>& sheet, float x) {
	auto frame = makeRef<SpriteFrame>();
	frame->texture = sheet;
	frame->pixels = Rect(x, 0.0f, 32.0f, 32.0f);
	frame->inkSize = frame->size = Size(32.0f, 32.0f);
	return frame;
}

Vec2 anywhere() {
	return Vec2(randomFloat(0.0f, kWindow.width), randomFloat(0.0f, kWindow.height));
}

// Builds the tree once: a background, the letter with its dots and arrows below it, then the
// labels and the snow. Nothing in it changes between frames, so each pass draws the same picture.
Ref<Node> tracingScreen() {
	auto screen = Node::create();
	screen->addChild(Sprite::withTexture(plainTexture(512)));
	auto letter = Sprite::withTexture(plainTexture(256));
	letter->setAnchor(0.0f, 0.0f);
	screen->addChild(letter);

	const Ref<Texture> sheet = plainTexture(256);
	const Ref<SpriteFrame> dot = frameOf(sheet, 0.0f);
	const Ref<SpriteFrame> arrow = frameOf(sheet, 64.0f);
	const Ref<Texture> star = plainTexture(64);
	for (int i = 0; i < kDots; ++i) {
		auto sprite = Sprite::withFrame(dot);
		// Every other dot has the star's texture, so neighbours in the tree differ in texture all
		// the way through.
		if (i % 2 == 0)
			sprite->replaceTexture(star); // traced
		sprite->setPosition(anywhere());
		// Worked out after the texture was replaced, from the width the sprite has by then: a
		// width of 32 gives a scale of 0.3125.
		sprite->setScale(kDotSize / sprite->contentSize().width);
		letter->addChild(sprite);
	}
	for (int i = 0; i < kArrows; ++i) {
		auto sprite = Sprite::withFrame(arrow);
		sprite->setPosition(anywhere());
		sprite->setRotation(static_cast<float>(i * 6));
		letter->addChild(sprite);
	}
	for (int i = 0; i < kLabels; ++i) {
		// Each label makes a texture of its own, so no two of them can be drawn with the same
		// binding.
		auto label = Sprite::withTexture(plainTexture(32));
		label->setPosition(anywhere());
		screen->addChild(label);
	}
	auto snow = ParticleSystem::snow();
	snow->update(0.0f);
	screen->addChild(snow);
	return screen;
}

/// The least that can be done for a sprite: its corners are worked out and handed over.
class BareLoop {
public:
	// Four corners and six indices a sprite. The 2,272 sprites asked for below need indices up to
	// 9,087, well within 16 bits.
	explicit BareLoop(int count) : corners_(static_cast<std::size_t>(count) * 4) {
		for (int i = 0; i < count; ++i) {
			sprites_.push_back({anywhere(), kDotSize});
			for (const int corner : {0, 1, 2, 2, 1, 3})
				indices_.push_back(static_cast<std::uint16_t>(i * 4 + corner));
		}
		program_ = glCreateProgram();
		add(GL_VERTEX_SHADER,
		    "attribute vec2 position; attribute vec2 texel; attribute vec4 colour;"
		    "varying vec2 place; varying vec4 paint;"
		    "void main() { gl_Position = vec4(position / vec2(400.0, 225.0) - 1.0, 0.0, 1.0);"
		    "place = texel; paint = colour; }");
		add(GL_FRAGMENT_SHADER, "precision mediump float; varying vec2 place; varying vec4 paint;"
		                        "uniform sampler2D image;"
		                        "void main() { gl_FragColor = texture2D(image, place) * paint; }");
		glBindAttribLocation(program_, 0, "position");
		glBindAttribLocation(program_, 1, "texel");
		glBindAttribLocation(program_, 2, "colour");
		glLinkProgram(program_);
		glGenBuffers(1, &buffer_);
		glGenBuffers(1, &indexBuffer_);
		glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
		// The 2 is the size of an index in bytes, and has to follow the type of `indices_` and the
		// GL_UNSIGNED_SHORT in `draw`.
		glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices_.size() * 2), indices_.data(),
		             GL_STATIC_DRAW);
	}

	void draw() {
		// Walks through storage that the constructor sized at four corners a sprite, so nothing is
		// allocated while drawing.
		Vertex* corner = corners_.data();
		for (const Sprite& sprite : sprites_) {
			for (const Vec2 side : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)})
				*corner++ = {sprite.corner + side * sprite.size, side, 255, 255, 255, 255};
		}
		glViewport(0, 0, 1, 1);
		glClear(GL_COLOR_BUFFER_BIT);
		glUseProgram(program_);
		glActiveTexture(GL_TEXTURE0);
		glBindTexture(GL_TEXTURE_2D, texture_->glName());
		glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
		glBindBuffer(GL_ARRAY_BUFFER, buffer_);
		// Specifies the whole store anew, which lets the driver hand out fresh memory instead of
		// waiting for the last draw to finish with the old.
		glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners_.size() * sizeof(Vertex)),
		             corners_.data(), GL_STREAM_DRAW);
		glDisableVertexAttribArray(3);
		const auto attribute = [](GLuint index, int count, GLenum type, std::size_t offset) {
			glEnableVertexAttribArray(index);
			glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
			                      reinterpret_cast<const void*>(offset));
		};
		attribute(0, 2, GL_FLOAT, offsetof(Vertex, position));
		attribute(1, 2, GL_FLOAT, offsetof(Vertex, texel));
		attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, r));
		// With an index buffer bound, the null pointer is an offset of 0 into it.
		glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices_.size()), GL_UNSIGNED_SHORT, nullptr);
	}

private:
	// Hides the engine's own `Sprite` inside this class.
	struct Sprite {
		Vec2 corner;
		float size;
	};

	// Attaches to `program_`, which therefore has to be created before the first call.
	void add(GLenum kind, const char* source) {
		const GLuint shader = glCreateShader(kind);
		glShaderSource(shader, 1, &source, nullptr);
		glCompileShader(shader);
		glAttachShader(program_, shader);
	}

	std::vector<Sprite> sprites_;
	std::vector<Vertex> corners_;
	std::vector<std::uint16_t> indices_;
	Ref<Texture> texture_ = plainTexture(256);
	GLuint program_ = 0;
	GLuint buffer_ = 0;
	GLuint indexBuffer_ = 0;
};

void openGraphics() {
	// The environment has to be set before SDL starts and picks its video driver.
	setenv("SDL_VIDEODRIVER", "offscreen", 1);
	setenv("LP_NUM_THREADS", "0",
	       1); // a software GPU would spend more time on waking its threads than on drawing
	SDL_Init(SDL_INIT_VIDEO);
	// The attributes apply to windows and contexts made after them, so they come before both.
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
	SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
	// Creating the context also makes it current on this thread, which all the GL calls below rely
	// on.
	SDL_GL_CreateContext(SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL));
	Director::get().setDesignResolution(kWindow);
}

/// Processor time of the whole program, the graphics driver's own threads included.
template <typename Work>
double secondsOf(Work work) {
	// `clock` adds up the time of all threads, and waiting costs nothing in it. The `glFinish`
	// below keeps queued work within the measurement that caused it, instead of leaving it to the
	// next.
	const std::clock_t before = std::clock();
	work();
	glFinish();
	return static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
}

void TracingScreenFrame(benchmark::State& state) {
	openGraphics();
	{
		// The block ends before `SDL_Quit`, so the renderer, the nodes and their textures go while
		// the context is still there.
		Renderer renderer;
		const Ref<Node> screen = tracingScreen();
		const auto drawScreen = [&] {
			renderer.beginFrame(Size(1.0f, 1.0f), Rect({}, kWindow));
			screen->visit(renderer, Transform(), 1.0f);
			renderer.endFrame();
		};
		// A first frame outside the loop, so that what is done only once isn't timed.
		drawScreen();
		BareLoop bareLoop(kDots + kArrows + kLabels + 200);

		double screenSeconds = 0.0;
		double bareSeconds = 0.0;
		for (auto _ : state) {
			// Both are drawn in every pass, so that a change in the machine's speed meets both.
			// Only the screen's time is reported as the pass's own; the bare loop's goes into the
			// ratio. Sums of 3 and 2 seconds give 1.5.
			const double seconds = secondsOf(drawScreen);
			screenSeconds += seconds;
			bareSeconds += secondsOf([&] { bareLoop.draw(); });
			state.SetIterationTime(seconds);
		}
		state.counters["timesBareLoop"] = screenSeconds / bareSeconds;
		state.counters["drawCalls"] = renderer.drawCallsOfLastFrame();
	}
	SDL_Quit();
}
// Without manual time, the clock of the benchmark would count the bare loop as well.
BENCHMARK(TracingScreenFrame)->UseManualTime()->Unit(benchmark::kMicrosecond);

} // namespace
