// What the game keeps in memory on the tracing screen, above an empty window, and whether that grows.

#include "engine/render/Renderer.h"
#include "tests/tracing/Pupil.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <malloc.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

using namespace engine;

namespace {

constexpr int kVowels = 0;
constexpr int kLargestLetter = 8;
constexpr int kLetters = 1000;

double megabytesInUse() {
	malloc_trim(0);
	long whole = 0;
	long resident = 0;
	std::ifstream("/proc/self/statm") >> whole >> resident;
	return static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / (1 << 20);
}

void show(Renderer& renderer) {
	Director::get().draw(renderer);
	glFinish();
}

double megabytesOfEmptyWindow() {
	const auto window = host::Window::open("Empty", kPhone.frame, host::Window::Place::Nowhere);
	Renderer renderer;
	show(renderer);
	return megabytesInUse();
}

void openAndLeaveLetters(Pupil& pupil, Renderer& renderer) {
	constexpr int kInCategory[] = {12, 33, 9};
	for (int i = 0; i < kLetters; ++i) {
		const int category = i % 3;
		pupil.openLetter(category, i / 3 % kInCategory[category]);
		pupil.stage.run(static_cast<float>(i % 7));
		show(renderer);
		pupil.stage.log.clear();
	}
}

} // namespace

static void TracingScreen(benchmark::State& state) {
	setenv("LP_NUM_THREADS", "0", 1);
	for (auto _ : state) {
		const double empty = megabytesOfEmptyWindow();
		Pupil pupil;
		Renderer renderer;
		const auto megabytesOfLetter = [&] {
			pupil.openLetter(kVowels, kLargestLetter);
			pupil.waitForGuidedTracing();
			pupil.stage.run(2.0f);
			show(renderer);
			return megabytesInUse() - empty;
		};
		state.counters["megabytes (under 60)"] = megabytesOfLetter();
		openAndLeaveLetters(pupil, renderer);
		state.counters["after 1000 letters"] = megabytesOfLetter();
	}
}
BENCHMARK(TracingScreen)->Iterations(1)->Unit(benchmark::kSecond);
