// Draws every picture of the game but its letters: make_images RESOURCES

#include "assets/draw/pictures.h"

#include <exception>
#include <iostream>

int main(int argc, char** argv) try {
	if (argc != 2)
		throw std::runtime_error("usage: make_images RESOURCES");
	const std::filesystem::path resources = argv[1];

	// All sheets of this folder are loaded when the game starts; a sheet's image only when one of its
	// pictures is shown.
	const std::filesystem::path sheets = resources / "LanguageAssets" / "Common_Assets" / "letters";
	const auto writeSheet = [&sheets](const char* name, const auto&... families) {
		art::SpriteSheet sheet;
		(families(sheet), ...);
		sheet.write(sheets, name);
	};
	writeSheet("menus", art::addButtons, art::addSkyBodies);
	writeSheet("dots", art::addDots);
	writeSheet("grounds", art::addGrounds);

	art::saveBackgrounds(resources / "dravel_resources");
	art::savePanels(resources / "res");
	art::saveSparks(resources / "res");
	art::saveHand(resources / "res" / "hand.png");
	art::saveDemoLetter(resources / "res" / "aaah.png");
	art::saveAppIcon(resources / "letter-tracing.png");
	return 0;
} catch (const std::exception& error) {
	std::cerr << error.what() << '\n';
	return 1;
}
