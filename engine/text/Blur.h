#pragma once

#include <cstdint>

namespace engine {

/// Softens a picture of one byte a pixel, so that its edges run out over about `radius` pixels to both sides.
/// Rows lie `stride` bytes apart.
void blurMask(std::uint8_t* pixels, int width, int height, int stride, float radius);

} // namespace engine
