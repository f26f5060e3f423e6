// Writes the language packs: make_packs FOLDER SOURCE...
// Each source "xx.txt" becomes "xx.json" in the folder.

#include "assets/languages/LanguageSource.h"

#include <exception>
#include <fstream>
#include <iostream>

// Stops at the first source with an error; packs written before it stay.
int main(int argc, char** argv) try {
	if (argc < 3)
		throw std::runtime_error("usage: make_packs FOLDER SOURCE...");
	const std::filesystem::path folder = argv[1];
	std::filesystem::create_directories(folder);
	for (int i = 2; i < argc; ++i) {
		const std::filesystem::path source = argv[i];
		// Only the file's name is taken from the source's path, so sources of the same name in
		// different folders would share one target.
		const auto target = folder / source.filename().replace_extension(".json");
		std::ofstream out(target);
		out << languages::LanguageSource::read(source).toJson() << '\n';
		// Flushing brings out failures to open the file as well as to write it.
		if (!out.flush())
			throw std::runtime_error(target.string() + ": can't be written");
	}
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
