/*
 * Moves a volume towards its target in equal steps, one for each call of `next`, and stops exactly
 * there.
 */
#include "engine/audio/Fader.h"

#include "engine/audio/SoundDevice.h"

#include <algorithm>
#include <cmath>

namespace engine {

void Fader::glideTo(float volume, float seconds) {
	target_ = volume;
	// A glide from 1 to 0 in half a second takes 22050 steps.
	step_ = std::abs(target_ - volume_) / (seconds * static_cast<float>(SoundDevice::kSampleRate));
}

float Fader::next() {
	volume_ = volume_ < target_ ? std::min(volume_ + step_, target_) : std::max(volume_ - step_, target_);
	return volume_;
}

} // namespace engine
