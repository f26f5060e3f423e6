/*
 * Checks that the pictures which the game's sources and particle effects name are there, and that
 * the edition's letters have ink along their strokes. Frames come from the plists of the sprite
 * sheets, and names from a search of the source text with a regular expression. A name is good if
 * it is a frame or a file in one of the resource folders.
 */
#include "assets/languages/LanguageSource.h"
#include "letters/WritingSystem.h"

#include <cairo.h>
#include <gtest/gtest.h>
#include <pugixml.hpp>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <regex>
#include <set>

namespace fs = std::filesystem;

namespace {

const fs::path kResources = RESOURCES_FOLDER;
const fs::path kAssets = ASSETS_FOLDER;
const fs::path kSources = kAssets.parent_path();

struct Frame {
	fs::path image;
	std::map<std::string, int> numbers; // "x", "y", "left" and so on
};

/// The frames of all sprite sheets that the build has made, by name.
std::map<std::string, Frame> readFrames() {
	std::map<std::string, Frame> frames;
	for (const auto& file : fs::recursive_directory_iterator(kResources / "LanguageAssets")) {
		if (file.path().extension() != ".plist")
			continue;
		pugi::xml_document list;
		list.load_file(file.path().c_str());
		// A plist puts a key and its value side by side, not one inside the other. The path
		// reaches the keys two dicts deep, such as a frame's name, and the dict that follows holds
		// the numbers.
		for (const auto& key : list.select_nodes("/plist/dict/dict/key")) {
			Frame& frame = frames[key.node().child_value()];
			frame.image = fs::path(file.path()).replace_extension(".png");
			for (const pugi::xml_node& number : key.node().next_sibling("dict").children("key"))
				frame.numbers[number.child_value()] = number.next_sibling().text().as_int();
		}
	}
	return frames;
}

/// Whether the game finds a file of this name through its search folders.
bool isFile(const std::string& name) {
	for (const char* folder : {"", "res", "dravel_resources"})
		if (fs::is_regular_file(kResources / folder / name))
			return true;
	return false;
}

// The pattern needs a group, since a name is what the first group matched. A name that occurs
// twice in the file is returned once.
std::set<std::string> namesIn(const fs::path& file, const std::regex& pattern) {
	std::ifstream in(file);
	const std::string text{std::istreambuf_iterator<char>(in), {}};
	std::set<std::string> names;
	for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
		names.insert((*match)[1]);
	return names;
}

} // namespace

TEST(Images, EveryPictureAndEffectNamedInTheCodeExists) {
	const auto frames = readFrames();
	// Before the extension there must be a character other than a dot or slash, so a bare ".png"
	// that is appended to something isn't taken for a name. Names with a space or a % are passed
	// over too.
	const std::regex quoted("\"([^\" %]*[^\" %./][^\" %]*\\.(?:png|plist))\"");
	std::set<std::string> names;
	for (const char* part : {"app", "menus", "tracing", "widgets"})
		for (const auto& file : fs::recursive_directory_iterator(kSources / part))
			if (file.is_regular_file())
				names.merge(namesIn(file, quoted));
	// Without this, a pattern or folder that no longer fits would leave nothing to check, and the
	// test would pass.
	ASSERT_GT(names.size(), 40u);
	// These names don't stand in the code as plain quoted text that the pattern must find, so they
	// are added here.
	for (int pattern = 1; pattern <= 36; ++pattern)
		names.insert("pattern_stroke_" + std::to_string(pattern) + ".png");

	for (const std::string& name : names)
		EXPECT_TRUE(frames.count(name) || isFile(name)) << name;
}

TEST(Images, EveryEffectHasItsTexture) {
	const std::regex texture("<key>texture</key><string>([^<]+)</string>");
	int effects = 0;
	for (const auto& file : fs::directory_iterator(kAssets / "particles"))
		for (const std::string& name : namesIn(file, texture)) {
			EXPECT_TRUE(isFile(name)) << file.path().filename() << " needs " << name;
			++effects;
		}
	EXPECT_GE(effects, 7);
}

// The game lays the dots of a letter's strokes over its image by the frame's numbers alone.
TEST(Images, EveryLetterOfTheEditionIsInkedAlongItsStrokes) {
	const auto frames = readFrames();
	std::map<fs::path, cairo_surface_t*> sheets;
	const auto inkAt = [&](const Frame& frame, engine::Vec2 point) {
		// A reference into the map, so that the sheet loaded below is kept and each image is
		// decoded once.
		cairo_surface_t*& sheet = sheets[frame.image];
		if (!sheet)
			sheet = cairo_image_surface_create_from_png(frame.image.c_str());
		const auto& at = frame.numbers;
		// Strokes are measured in units of two pixels. The sheet holds the frame without its empty
		// margin, so that is taken off before the frame's place is added: with point.x 50, left 20
		// and x 300, the column is 100 - 20 + 300 = 380.
		const long x = std::lround(point.x * 2.0f) - at.at("left") + at.at("x");
		// Strokes count y from the bottom and images from the top: with fullHeight 600, point.y
		// 250, top 40 and y 10, the row is 600 - 500 - 40 + 10 = 70.
		const long y = at.at("fullHeight") - std::lround(point.y * 2.0f) - at.at("top") + at.at("y");
		const int bytes = cairo_image_surface_get_format(sheet) == CAIRO_FORMAT_A8 ? 1 : 4;
		return cairo_image_surface_get_data(sheet)[y * cairo_image_surface_get_stride(sheet) + x * bytes];
	};

	const letters::WritingSystem& system = letters::writingSystemOf(EDITION);
	const auto source = languages::LanguageSource::read(kAssets / "languages" / (EDITION ".txt"));
	for (const languages::Category& category : source.categories)
		for (const languages::Letter& letter : category.letters) {
			const auto frame = frames.find(letter.key + ".png");
			ASSERT_NE(frame, frames.end()) << letter.key;
			EXPECT_EQ(frame->second.numbers.at("fullHeight"), 600) << letter.key;
			for (const auto& stroke : letters::pointsOf(*system.find(letter.key)).tracePoints)
				for (const engine::Vec2 point : stroke) {
					ASSERT_EQ(inkAt(frame->second, point), 255) << letter.key;
				}
		}
	for (const auto& [image, sheet] : sheets)
		cairo_surface_destroy(sheet);
}
