#include "engine/core/Pool.h"

#include <array>
#include <new>

namespace engine {

namespace {

constexpr std::size_t kStep = 16; // bytes between two sizes that are kept apart
#ifdef __SANITIZE_ADDRESS__
// The sanitizer sees a use after the end only when the memory really goes back.
constexpr std::size_t kLargest = 0;
#else
constexpr std::size_t kLargest = 256; // bytes; what is larger isn't kept
#endif
constexpr std::size_t kChunk = 16 << 10; // bytes taken from the system at once

struct FreeBlock {
	FreeBlock* next;
};

std::array<FreeBlock*, kLargest / kStep + 1> freeBlocks{};
std::size_t freeBytes = 0;

void fill(FreeBlock*& list, std::size_t blockSize) {
	auto* chunk = static_cast<std::byte*>(::operator new(kChunk));
	for (std::size_t end = kChunk / blockSize; end > 0; --end)
		list = new (chunk + (end - 1) * blockSize) FreeBlock{list};
	freeBytes += kChunk / blockSize * blockSize;
}

} // namespace

void* takeFromPool(std::size_t size) {
	if (size > kLargest)
		return ::operator new(size);
	const std::size_t index = (size + kStep - 1) / kStep;
	FreeBlock*& list = freeBlocks[index];
	if (!list)
		fill(list, index * kStep);
	FreeBlock* block = list;
	list = block->next;
	freeBytes -= index * kStep;
	return block;
}

void returnToPool(void* memory, std::size_t size) {
	if (!memory)
		return;
	if (size > kLargest) {
		::operator delete(memory);
		return;
	}
	const std::size_t index = (size + kStep - 1) / kStep;
	freeBlocks[index] = new (memory) FreeBlock{freeBlocks[index]};
	freeBytes += index * kStep;
}

std::size_t bytesInPool() {
	return freeBytes;
}

} // namespace engine
