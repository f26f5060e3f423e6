// Speaks the letters of a language: speak_letters SOURCE FOLDER

#include "assets/languages/LanguageSource.h"
#include "assets/languages/Speech.h"

#include <exception>
#include <iostream>

namespace {

// Adds the source file and the letter's line to whatever the voice complains of, as the voice
// itself knows only the text.
audio::Track speak(const languages::LanguageSource& source, const languages::Letter& letter) try {
	return languages::speak(source.voice, letter.spoken);
} catch (const std::runtime_error& error) {
	throw source.wrong(letter.line, error.what());
}

} // namespace

int main(int argc, char** argv) try {
	if (argc != 3)
		throw std::runtime_error("usage: speak_letters SOURCE FOLDER");
	const std::filesystem::path folder = argv[2];
	// Reads and checks the whole source before the first sound is made.
	const auto source = languages::LanguageSource::read(argv[1]);
	// Letters without spoken text are skipped: checkSounds made sure that another letter speaks
	// their sound, and that no two do, so no file is written twice.
	for (const auto& category : source.categories)
		for (const auto& letter : category.letters)
			if (!letter.spoken.empty())
				audio::save(folder / (letter.sound + ".mp3"), {speak(source, letter)});
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
