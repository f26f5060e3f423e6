#pragma once

#include <cstddef>

namespace engine {

/// Memory for small things that come and go by the hundred. What is given back is kept for the next one of
/// the same size. Used on the main thread only.
void* takeFromPool(std::size_t size);
void returnToPool(void* memory, std::size_t size);

} // namespace engine
