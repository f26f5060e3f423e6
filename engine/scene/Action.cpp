#include "engine/scene/Action.h"

#include "engine/core/Pool.h"

#include <algorithm>

namespace engine {

void* Action::operator new(std::size_t size) {
	return takeFromPool(size);
}

void Action::operator delete(void* memory, std::size_t size) {
	returnToPool(memory, size);
}

bool Action::advance(Node& node, double& seconds) {
	if (!begun_) {
		begun_ = true;
		elapsed_ = 0.0;
		begin(node);
		if (stopped_)
			return true;
	}
	elapsed_ += seconds;
	if (elapsed_ + kTimeTolerance < duration_) {
		progress(node, static_cast<float>(std::max(elapsed_, 0.0) / duration_));
		return false;
	}
	// What is left may be a trifle below 0. It is handed on all the same, so that a long chain doesn't drift.
	seconds = elapsed_ - duration_;
	begun_ = false;
	progress(node, 1.0f);
	return true;
}

} // namespace engine
