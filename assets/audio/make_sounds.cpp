// Writes the game's music and effects: make_sounds RESOURCES

#include "assets/audio/sounds.h"

#include <cmath>
#include <exception>
#include <iostream>

namespace {

constexpr float kMusicLoudness = -24; // decibels, at its loudest

void levelTogether(std::vector<audio::Track>& channels) {
	audio::Track both = channels[0];
	audio::mix(both, channels[1], 0);
	const float before = audio::loudness(both);
	audio::level(both, kMusicLoudness);
	const float volume = std::pow(10.0f, (audio::loudness(both) - before) / 20);
	for (audio::Track& channel : channels)
		for (float& sample : channel)
			sample *= volume;
}

} // namespace

int main(int argc, char** argv) try {
	if (argc != 2)
		throw std::runtime_error("usage: make_sounds RESOURCES");
	const std::filesystem::path resources = argv[1];
	for (const audio::Effect& effect : audio::effects())
		audio::save(resources / "sounds" / effect.file, {effect.track});
	auto music = audio::lullaby();
	levelTogether(music);
	audio::save(resources / "music" / "bg_music.mp3", music);
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
