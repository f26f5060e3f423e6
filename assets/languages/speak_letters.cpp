// Speaks the letters of a language: speak_letters SOURCE FOLDER

#include "assets/languages/LanguageSource.h"
#include "assets/languages/Voice.h"

#include <exception>
#include <iostream>

int main(int argc, char** argv) try {
	if (argc != 3)
		throw std::runtime_error("usage: speak_letters SOURCE FOLDER");
	const auto source = languages::LanguageSource::read(argv[1]);
	languages::Voice voice(source.voice);
	for (const auto& category : source.categories)
		for (const auto& letter : category.letters)
			if (!letter.spoken.empty())
				audio::save(std::filesystem::path(argv[2]) / (letter.sound + ".mp3"), {voice.speak(letter.spoken)});
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
