// What the tracing screen costs with the largest letter: a picture of it, opening it, and a touch. Each is
// measured against the least that would do, in the same run; the counters' names say what they have to keep
// to.

#include "bench/BareLoop.h"

#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Actions.h"
#include "tests/support/Pupil.h"
#include "tracing/LetterTracingScene.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>
#include <new>

using namespace engine;

namespace {

constexpr int kVowels = 0;
constexpr int kLargestLetter = 8; // "အော", six strokes of 1,273 dots in all
constexpr int kDotsOfItsHolders = 3819;

int allocations = 0;

/// The game on a phone. A software GPU would spend more time on waking its threads than on drawing.
Pupil& pupil() {
	static Pupil& pupil = []() -> Pupil& {
		setenv("LP_NUM_THREADS", "0", 1);
		return *new Pupil;
	}();
	return pupil;
}

/// Processor time of the whole program, the graphics driver's own threads included.
template <typename Work>
double secondsOf(Work work) {
	const std::clock_t before = std::clock();
	work();
	return static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
}

void openLargestLetter() {
	pupil().openLetter(kVowels, kLargestLetter);
	pupil().waitForGuidedTracing();
}

void traceHalf() {
	const auto strokes = pupil().strokes();
	for (std::size_t i = 0; i < strokes.size() / 2; ++i)
		pupil().trace(strokes[i]);
	pupil().stage.run(1.0f);
}

/// What a node and those below it put on the screen.
int spritesOf(const Node* node) {
	if (!node->isVisible())
		return 0;
	int count = 0;
	if (const auto* particles = dynamic_cast<const ParticleSystem*>(node))
		count = particles->particleCount();
	else if (const auto* sprite = dynamic_cast<const Sprite*>(node))
		count = sprite->hasPicture() && sprite->opacity() > 0 ? 1 : 0;
	else if (dynamic_cast<const Label*>(node))
		count = 1;
	for (const Ref<Node>& child : node->children())
		count += spritesOf(child.get());
	return count;
}

} // namespace

// None of these is inlined: the compiler would see `malloc` beside `delete` and take it for a mistake.
[[gnu::noinline]] void* operator new(std::size_t size) {
	++allocations;
	if (void* memory = std::malloc(size ? size : 1))
		return memory;
	throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
	std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept {
	std::free(memory);
}

/// A frame with the letter half traced, against a bare loop that draws as many sprites from one vertex
/// buffer. Both go into one pixel, as a software GPU would measure only its own filling otherwise.
static void PictureOfTracingScreen(benchmark::State& state) {
	openLargestLetter();
	traceHalf();
	const Scene* screen = Director::get().runningScene();
	const Rect visible = Director::get().visibleRect();
	Renderer renderer;
	const auto drawScreen = [&] {
		renderer.beginFrame(Size(1.0f, 1.0f), visible);
		const_cast<Scene*>(screen)->visit(renderer, Transform(), 1.0f);
		renderer.endFrame();
		glFinish();
	};
	drawScreen(); // uploads the textures
	const int sprites = spritesOf(screen);
	BareLoop bareLoop(sprites, visible.size);

	double screenSeconds = 0.0;
	double bareSeconds = 0.0;
	for (auto _ : state) {
		const double seconds = secondsOf(drawScreen);
		screenSeconds += seconds;
		bareSeconds += secondsOf([&] {
			bareLoop.draw();
			glFinish();
		});
		state.SetIterationTime(seconds);
	}
	state.counters["sprites"] = sprites;
	state.counters["drawCalls (at most 25)"] = renderer.drawCallsOfLastFrame();
	state.counters["timesBareLoop (at most 1.5)"] = screenSeconds / bareSeconds;
}
BENCHMARK(PictureOfTracingScreen)->UseManualTime()->Unit(benchmark::kMicrosecond);

/// As large as a node, from the system's memory, and in a list: the least that a tree can do.
struct BareNode : RefCounted {
	std::byte content[sizeof(Node) - sizeof(RefCounted)] = {};
};

/// Making the tracing screen, against making and linking as many bare nodes as it has dots.
static void OpeningTracingScreen(benchmark::State& state) {
	openLargestLetter();
	double screenSeconds = 0.0;
	double bareSeconds = 0.0;
	for (auto _ : state) {
		Ref<Scene> screen;
		const double seconds = secondsOf([&] { screen = LetterTracingScene::createScene(); });
		std::vector<Ref<BareNode>> bareNodes;
		bareSeconds += secondsOf([&] {
			for (int i = 0; i < kDotsOfItsHolders; ++i)
				bareNodes.push_back(makeRef<BareNode>());
		});
		screenSeconds += seconds;
		state.SetIterationTime(seconds);
	}
	state.counters["timesBareNodes (at most 3)"] = screenSeconds / bareSeconds;
}
BENCHMARK(OpeningTracingScreen)->UseManualTime()->Unit(benchmark::kMicrosecond);

/// A finger that follows a stroke, four dots at a time.
static void TouchOnStroke(benchmark::State& state) {
	openLargestLetter();
	const auto letter = makeRef<TracingLetterSpriteHolder>();
	Director::get().runningScene()->addChild(letter);
	int touches = 0;
	int matchingAllocates = 0;
	int paintingAllocates = 0;
	for (auto _ : state) {
		state.PauseTiming();
		letter->removeAllChildren();
		const auto line = letter->getAllLineSegmentedPointsForCurrentLetterDravel().front();
		const bool isWarm = touches++ > 0;
		state.ResumeTiming();
		for (std::size_t i = 0; i + 20 < line->traceDots.size(); i += 4) {
			const Vec2 point = line->traceDots[i]->point;
			const int before = allocations;
			line->getNearestPointFromCurrentTouch(point + Vec2(0.0f, 1000.0f), point);
			const int between = allocations;
			line->getNearestPointFromCurrentTouch(point, point);
			if (!isWarm)
				continue;
			matchingAllocates += between - before;
			paintingAllocates += allocations - between;
		}
	}
	// The pool itself takes more from the system now and then.
	const auto aStroke = benchmark::Counter::kAvgIterations;
	state.counters["allocationsOfMatching (0)"] = benchmark::Counter(matchingAllocates, aStroke);
	state.counters["allocationsOfPainting (under 0.01)"] = benchmark::Counter(paintingAllocates, aStroke);
}
BENCHMARK(TouchOnStroke)->Unit(benchmark::kMicrosecond);
