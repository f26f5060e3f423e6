#pragma once

#include <random>

namespace engine {

/// The one source of chance, shared by the whole program. Seed it to have the same game twice.
std::mt19937& randomEngine();

/// A whole number from `low` to `high`, both included.
int randomInt(int low, int high);
/// A number from `low` to `high`.
float randomFloat(float low, float high);

} // namespace engine
