#pragma once

namespace engine {

/// A volume that never jumps: it glides to each new value, from sample to sample.
class Fader {
public:
	explicit Fader(float volume = 1.0f) : volume_(volume), target_(volume) {}
	void glideTo(float volume, float seconds);
	bool isSilent() const { return volume_ <= 0.0f && target_ <= 0.0f; }
	/// For the next sample.
	float next();

private:
	float volume_;
	float target_;
	float step_ = 0.0f; // a sample
};

} // namespace engine
