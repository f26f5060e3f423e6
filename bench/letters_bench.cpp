#include "letters/WritingSystem.h"

#include <benchmark/benchmark.h>

// The letter with the most points: six strokes, 1,059 trace points.
static void pointsOfTheLargestLetter(benchmark::State& state) {
	for (auto _ : state)
		benchmark::DoNotOptimize(letters::pointsOf(*letters::burmese.find("my_အော")));
}
BENCHMARK(pointsOfTheLargestLetter);
