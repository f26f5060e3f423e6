#include "engine/scene/Tween.h"

#include <algorithm>

namespace engine {

bool Tween::advance(Node& node, double& seconds) {
	if (!begun_) {
		begun_ = true;
		elapsed_ = 0.0;
		begin(node);
		if (isStopped())
			return true;
	}
	elapsed_ += seconds;
	if (elapsed_ + kTimeTolerance < duration()) {
		const auto share = static_cast<float>(std::max(elapsed_, 0.0) / duration());
		progress(node, ease_.curve(share, ease_.shape));
		return false;
	}
	// What is left may be a trifle below 0. It is handed on all the same, so that a long chain doesn't drift.
	seconds = elapsed_ - duration();
	begun_ = false;
	progress(node, 1.0f);
	return true;
}

} // namespace engine
