/*
 * Takes the memory of actions from the pool and returns it there by size.
 */
#include "engine/scene/Action.h"

#include "engine/core/Pool.h"

namespace engine {

void* Action::operator new(std::size_t size) {
	return takeFromPool(size);
}

void Action::operator delete(void* memory, std::size_t size) {
	returnToPool(memory, size);
}

} // namespace engine
