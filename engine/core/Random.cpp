/*
 * Draws numbers from one shared engine, which is seeded from `std::random_device` at its first
 * use.
 */
#include "engine/core/Random.h"

namespace engine {

std::mt19937& randomEngine() {
	static std::mt19937 engine{std::random_device{}()};
	return engine;
}

int randomInt(int low, int high) {
	// The distribution needs low <= high; a reversed range gives `low`.
	if (high <= low)
		return low;
	return std::uniform_int_distribution<int>(low, high)(randomEngine());
}

float randomFloat(float low, float high) {
	if (high <= low)
		return low;
	return std::uniform_real_distribution<float>(low, high)(randomEngine());
}

} // namespace engine
