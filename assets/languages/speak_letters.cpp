// Speaks the letters of a language: speak_letters SOURCE FOLDER

#include "assets/languages/LanguageSource.h"
#include "assets/languages/Speech.h"

#include <exception>
#include <iostream>

int main(int argc, char** argv) try {
	if (argc != 3)
		throw std::runtime_error("usage: speak_letters SOURCE FOLDER");
	const std::filesystem::path folder = argv[2];
	const auto source = languages::LanguageSource::read(argv[1]);
	for (const auto& category : source.categories)
		for (const auto& letter : category.letters)
			if (!letter.spoken.empty())
				audio::save(folder / (letter.sound + ".mp3"),
				            {languages::speak(source.voice, letter.spoken)});
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
