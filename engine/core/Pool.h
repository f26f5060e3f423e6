#pragma once

#include <cstddef>

namespace engine {

/// Memory for small things that come and go by the hundred. What is given back is kept for the next one of
/// the same size. Used on the main thread only.
void* takeFromPool(std::size_t size);
void returnToPool(void* memory, std::size_t size);
/// How much is kept at the moment.
std::size_t bytesInPool();

/// Lets a standard container that stays small take its memory from the pool.
template <typename T>
struct PoolAllocator {
	using value_type = T;

	PoolAllocator() = default;
	template <typename U>
	PoolAllocator(const PoolAllocator<U>&) {}

	T* allocate(std::size_t count) { return static_cast<T*>(takeFromPool(count * sizeof(T))); }
	void deallocate(T* memory, std::size_t count) { returnToPool(memory, count * sizeof(T)); }
	bool operator==(const PoolAllocator&) const { return true; }
};

} // namespace engine
