// What the game keeps in memory on the tracing screen, above an empty window, and whether that grows.

#include "engine/render/Renderer.h"
#include "tests/support/Pupil.h"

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
constexpr int kManyLetters = 1000;

double megabytesInUse() {
	// Gives freed pages back first, as they would count as resident otherwise.
	malloc_trim(0);
	long whole = 0;
	long resident = 0;
	// The first two fields are counts of pages: 25,600 resident pages of 4,096 bytes make 100
	// megabytes.
	std::ifstream("/proc/self/statm") >> whole >> resident;
	return static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / (1 << 20);
}

void show(Renderer& renderer) {
	Director::get().draw(renderer);
	glFinish();
}

// The result is worked out before the window and the renderer are destroyed, so both are in it.
double megabytesOfEmptyWindow() {
	const auto window = host::Window::open("Empty", kPhone.frame, host::Window::Place::Nowhere);
	Renderer renderer;
	show(renderer);
	return megabytesInUse();
}

void openAndLeaveLetters(Pupil& pupil, Renderer& renderer, int count) {
	constexpr int kInCategory[] = {12, 33, 9};
	for (int i = 0; i < count; ++i) {
		const int category = i % 3;
		// The category changes every time, the letter once in three: 40 gives category 1 and
		// letter 13.
		pupil.openLetter(category, i / 3 % kInCategory[category]);
		pupil.stage.run(i % 10 == 0 ? 8.0f : 0.2f); // some are left when they have drawn themselves
		show(renderer);
		// The log would otherwise grow with each letter and be taken for memory of the game.
		pupil.stage.log.clear();
	}
}

} // namespace

static void TracingScreen(benchmark::State& state) {
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	for (auto _ : state) {
		// Measured before the sound device and the pupil exist, so that their memory counts as the
		// game's.
		const double empty = megabytesOfEmptyWindow();
		Audio::get().openDevice();
		Pupil pupil;
		Renderer renderer;
		const auto megabytesOfLetter = [&] {
			pupil.openLetter(kVowels, kLargestLetter);
			pupil.waitForGuidedTracing();
			pupil.stage.run(2.0f);
			show(renderer);
			return megabytesInUse() - empty;
		};
		state.counters["megabytesAtFirst"] = megabytesOfLetter();
		// Each category gets 100 turns, more than its 33 letters at most, so none is left out for
		// the later comparison.
		openAndLeaveLetters(pupil, renderer, 300); // all of them, as their sounds are kept
		state.counters["megabytesAfter300Letters (under 60)"] = megabytesOfLetter();
		openAndLeaveLetters(pupil, renderer, kManyLetters);
		state.counters["megabytesAfter1000More (the same)"] = megabytesOfLetter();
	}
}
BENCHMARK(TracingScreen)->Iterations(1)->Unit(benchmark::kSecond);
