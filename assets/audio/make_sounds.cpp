// Writes the game's music and effects: make_sounds RESOURCES

#include "assets/audio/sounds.h"

#include <exception>
#include <iostream>

namespace {

constexpr float kMusicLoudness = -20.5f; // decibels, at its loudest

} // namespace

// Any exception ends in a message and exit code 1, while files already written stay.
int main(int argc, char** argv) try {
	if (argc != 2)
		throw std::runtime_error("usage: make_sounds RESOURCES");
	const std::filesystem::path resources = argv[1];
	// Effects arrive already levelled, each to its own loudness.
	for (const audio::Effect& effect : audio::effects())
		audio::save(resources / "sounds" / effect.file, {effect.track});
	auto music = audio::lullaby();
	// Both channels are levelled together, which keeps the balance between left and right.
	audio::level(music, kMusicLoudness);
	audio::save(resources / "music" / "bg_music.mp3", music);
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
