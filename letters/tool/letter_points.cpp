#include "letters/WritingSystem.h"

#include <cstdio>

// Prints the strokes of a writing system's letters, for assets/fonts/make_fonts.py: each on a line of its
// own, with the letter's key, a tab, and the points "x,y" that a finger follows.

int main(int argumentCount, char** arguments) {
	for (const letters::WritingSystem* system : letters::allWritingSystems())
		if (argumentCount == 2 && system->name == arguments[1]) {
			for (const letters::Letter& letter : system->letters)
				for (const auto& stroke : letters::pointsOf(letter).tracePoints) {
					std::printf("%.*s\t", static_cast<int>(letter.key.size()), letter.key.data());
					for (const engine::Vec2 point : stroke)
						std::printf("%g,%g ", point.x, point.y);
					std::printf("\n");
				}
			return 0;
		}
	std::fprintf(stderr, "letter_points <writing system>\n");
	return 2;
}
