#include "engine/text/Blur.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine {

namespace {

/// Each pixel of a line becomes the mean of those up to `reach` away. Pixels lie `step` bytes apart.
void blurLine(std::uint8_t* line, int length, int step, int reach, std::vector<std::uint8_t>& copy) {
	for (int i = 0; i < length; ++i)
		copy[static_cast<std::size_t>(i)] = line[i * step];
	const auto at = [&](int i) { return i >= 0 && i < length ? int{copy[static_cast<std::size_t>(i)]} : 0; };
	const int span = 2 * reach + 1;
	int sum = 0;
	for (int i = -reach; i < reach; ++i)
		sum += at(i);
	for (int i = 0; i < length; ++i) {
		sum += at(i + reach);
		line[i * step] = static_cast<std::uint8_t>((sum + reach) / span);
		sum -= at(i - reach);
	}
}

} // namespace

void blurMask(std::uint8_t* pixels, int width, int height, int stride, float radius) {
	constexpr int kPasses = 3; // of plain means, which together come close to a bell curve
	const int reach = static_cast<int>(std::lround(radius / kPasses));
	if (reach <= 0)
		return;
	std::vector<std::uint8_t> copy(static_cast<std::size_t>(std::max(width, height)));
	for (int pass = 0; pass < kPasses; ++pass) {
		for (int y = 0; y < height; ++y)
			blurLine(pixels + y * stride, width, 1, reach, copy);
		for (int x = 0; x < width; ++x)
			blurLine(pixels + x, height, stride, reach, copy);
	}
}

} // namespace engine
