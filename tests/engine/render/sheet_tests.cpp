// Image files and sprite sheets: what is kept, what is read again, and what becomes of damaged ones.

#include "tests/engine/render/Canvas.h"

#include "engine/render/Sprite.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

using namespace engine;

namespace {

// A sheet with one square frame in the corner of its image. Neither name nor side is checked, so a
// side larger than the image gives a faulty sheet on purpose.
std::string sheetWith(const std::string& frame, int side = 4) {
	std::ostringstream list;
	list << "<plist version=\"1.0\"><dict><key>frames</key><dict><key>" << frame
		 << "</key><dict><key>x</key><integer>0</integer><key>y</key><integer>0</integer><key>width</"
			"key><integer>"
		 << side << "</integer><key>height</key><integer>" << side
		 << "</integer></dict></dict></dict></plist>";
	return list.str();
}

Colour white(int, int) {
	return kWhite;
}

std::string contentOf(const std::string& path) {
	std::ostringstream content;
	// Read as binary, so that no byte of an image is changed. A file that can't be opened gives an
	// empty string.
	content << std::ifstream(path, std::ios::binary).rdbuf();
	return content.str();
}

} // namespace

TEST(SpriteSheet, ComesBackWithoutBeingReadAgain) {
	TestFiles files;
	Canvas canvas;
	files.writeImage("a.png", 4, 4, white);
	files.write("a.plist", sheetWith("dot"));
	SpriteFrameCache& cache = SpriteFrameCache::get();
	cache.addSheet("a.plist", "a.png");
	const unsigned uploaded = cache.frame("dot")->texture->glName();
	// The graphics use 0 for no texture, so two zeros would make the comparison below pass without
	// meaning anything.
	ASSERT_NE(uploaded, 0u);

	cache.removeSheet("a.plist");
	EXPECT_FALSE(cache.has("dot"));
	cache.addSheet("a.plist", "a.png");
	// A removed sheet loses its frames at once, but its texture is kept, and adding the sheet
	// again brings back the same one.
	EXPECT_EQ(cache.frame("dot")->texture->glName(), uploaded);

	cache.removeSheet("a.plist");
	// Only after this is the list read again, which the changed frame name shows.
	cache.forgetRemoved();
	files.write("a.plist", sheetWith("other"));
	cache.addSheet("a.plist", "a.png");
	EXPECT_TRUE(cache.has("other"));
	EXPECT_FALSE(cache.has("dot"));
	EXPECT_TRUE(files.log.empty());
}

TEST(SpriteSheet, GivesBackWhatItCovered) {
	TestFiles files;
	SpriteFrameCache& cache = SpriteFrameCache::get();
	// All the sheets name the same frame, and the side of the image tells whose frame is shown.
	const auto add = [&](const std::string& name, int side) {
		files.writeImage(name + ".png", side, side, white);
		files.write(name + ".plist", sheetWith("shared", side));
		cache.addSheet(name + ".plist", name + ".png");
	};
	const auto shownSide = [&] { return cache.frame("shared")->texture->pixelWidth(); };
	add("shipped", 4);
	add("old", 8);
	add("new", 16);
	EXPECT_EQ(shownSide(), 16);
	cache.removeSheet("old.plist");
	// The removed sheet was covered, so nothing changes in what is seen.
	EXPECT_EQ(shownSide(), 16);
	cache.addSheet("old.plist", "old.png");
	// Added again, it goes on top and not back to its former place. The order is now 4, 16, 8, and
	// the removals below uncover it from the end.
	EXPECT_EQ(shownSide(), 8) << "the sheet that comes last covers the others";
	cache.removeSheet("old.plist");
	EXPECT_EQ(shownSide(), 16);
	cache.removeSheet("new.plist");
	EXPECT_EQ(shownSide(), 4);
	cache.removeSheet("shipped.plist");
	// The cache is shared by the whole program, so the last sheet is taken out too and no frame
	// stays for other tests.
	EXPECT_FALSE(cache.has("shared"));
}

TEST(SpriteSheet, TellsOnceWhatIsWrongAndLeavesAGap) {
	TestFiles files;
	files.writeImage("a.png", 4, 4, white);
	// A frame of 5 x 5 in an image of 4 x 4.
	files.write("beyond.plist", sheetWith("beyond", 5));
	files.write("damaged.plist", "<plist><dict><key>frames");
	files.write("frameless.plist", "<plist><dict></dict></plist>");
	const auto expectOneLine = [&files](const std::function<void()>& action, const std::string& end) {
		files.log.clear();
		action();
		// The second try must add no line. A failed ASSERT leaves only this lambda, before front()
		// could be called on an empty log.
		action();
		ASSERT_EQ(files.log.size(), 1u) << end;
		EXPECT_TRUE(files.log.front().ends_with(end)) << files.log.front();
	};
	const auto add = [](const char* list, const char* image) {
		return [=] { SpriteFrameCache::get().addSheet(list, image); };
	};
	expectOneLine(add("beyond.plist", "a.png"), "lies outside of the image, so it will be missing");
	expectOneLine(add("damaged.plist", "a.png"), "it is damaged");
	expectOneLine(add("missing.plist", "a.png"), "it is missing");
	expectOneLine(add("frameless.plist", "a.png"), "it names no frames");
	// The list is known from above, but the image is another, so this is expected to be told anew.
	expectOneLine(add("beyond.plist", "missing.png"), "its image is missing");
	expectOneLine([] { EXPECT_EQ(Sprite::withFrame("nowhere")->contentSize(), Size()); }, "it leaves a gap");
}

TEST(Image, ThatIsDamagedIsToldOnceAndNeverDrawn) {
	TestFiles files;
	Canvas canvas;
	files.writeImage("whole.png", 64, 64,
	                 [](int x, int y) { return Colour(x * 37 % 256, y * 91 % 256, x * y % 256); });
	const std::string whole = contentOf(files.path("whole.png"));
	files.write("truncated.png", whole.substr(0, whole.size() / 2));
	// A PNG starts with 8 bytes of signature and 4 of length, so this one ends before its size is
	// given.
	files.write("head.png", whole.substr(0, 12));
	files.write("text.png", "This is no image, whatever its name says.");
	files.write("empty.png", "");
	std::string lying = whole;
	// Bytes 16 to 23 of a PNG hold width and height, highest byte first; 0x000186a0 is 100,000.
	// The length 8 has to be given, since the text would otherwise end at its first zero byte.
	lying.replace(16, 8, std::string("\x00\x01\x86\xa0\x00\x01\x86\xa0", 8)); // 100,000 x 100,000 pixels
	files.write("lying.png", lying);

	for (const char* name :
	     {"truncated.png", "head.png", "text.png", "empty.png", "lying.png", "missing.png"}) {
		files.log.clear();
		// Three sprites may cause just one line, so the failure has to be remembered and not found
		// anew each time.
		for (int attempt = 0; attempt < 3; ++attempt) {
			auto sprite = Sprite::withFile(name);
			sprite->setPosition(16.0f, 16.0f);
			canvas.draw(*sprite);
			EXPECT_EQ(canvas.at(16, 16), kBlack) << name;
		}
		ASSERT_EQ(files.log.size(), 1u) << name;
		EXPECT_NE(files.log[0].find(name), std::string::npos) << files.log[0];
	}
}

TEST(Image, HasItsSizeWithoutGraphicsAndIsSharedWhileInUse) {
	TestFiles files;
	files.writeImage("a.png", 6, 4, white);
	// No canvas exists in this test, so the size has to come from the file alone.
	auto sprite = Sprite::withFile("a.png");
	EXPECT_EQ(sprite->texture()->pixelWidth(), 6);
	TextureCache& cache = TextureCache::get();
	EXPECT_EQ(cache.texture("a.png").get(), sprite->texture());
	cache.removeUnused();
	EXPECT_EQ(cache.texture("a.png").get(), sprite->texture());
	const Ref<Texture> kept = sprite->texture();
	// The sprite lets go, but "kept" still holds the texture, so it counts as used and the cache
	// must give out the same object.
	sprite = nullptr;
	cache.removeUnused();
	EXPECT_EQ(cache.texture("a.png").get(), kept.get());
}

TEST(Image, IsShrunkWhereTheGraphicsTakeNoneSoLarge) {
	constexpr int kWidth = 1 << 17; // more than any graphics take
	std::vector<std::uint8_t> pixels(kWidth * 4, 255);
	// A pixel takes 4 bytes, so kWidth * 2 is the middle of the row. The zeros are transparent and
	// let the blue background through.
	std::fill(pixels.begin() + kWidth * 2, pixels.end(), 0); // the right half
	const Ref<Texture> texture = Texture::fromPixels(kWidth, 1, Texture::Kind::Colour, std::move(pixels));
	Canvas canvas;
	canvas.draw(
		[&](Renderer& renderer) {
			renderer.drawRect(texture.get(), Rect(0.0f, 0.0f, 32.0f, 32.0f), Rect(0.0f, 0.0f, 1.0f, 1.0f),
		                      Transform(), kWhite, 1.0f);
		},
		{0, 0, 255});
	// Both halves must still be seen at their places, so the picture has to be shrunk as a whole
	// and not cut off.
	EXPECT_EQ(canvas.at(8, 16), kWhite);
	EXPECT_EQ(canvas.at(24, 16), Colour(0, 0, 255));
}
