// What sprites, shapes and clipping look like, pixel by pixel.

#include "tests/engine/render/Canvas.h"

#include "engine/render/ClippingNode.h"
#include "engine/render/DrawNode.h"
#include "engine/render/ProgressTimer.h"
#include "engine/render/Sprite.h"

#include <GLES2/gl2.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

// Their channels are 0 or 255, which drawing at full strength leaves exact. Tests can compare
// these directly and need isNearly only for mixtures.
constexpr Colour kRed{255, 0, 0};
constexpr Colour kGreen{0, 255, 0};
constexpr Colour kBlue{0, 0, 255};

/// Equal, but for what rounding makes of a colour.
testing::AssertionResult isNearly(Colour seen, Colour wanted) {
	// A channel may be off by 2, so 127 passes for 128. Alpha isn't compared.
	const auto differs = [](int a, int b) { return std::abs(a - b) > 2; };
	if (differs(seen.r, wanted.r) || differs(seen.g, wanted.g) || differs(seen.b, wanted.b))
		return testing::AssertionFailure()
		       << testing::PrintToString(seen) << " instead of " << testing::PrintToString(wanted);
	return testing::AssertionSuccess();
}

// Colours are multiplied by their alpha before they go into the texture: (0, 0, 255, 128) is
// stored as 0, 0, 128, 128.
Ref<Texture> filled(int width, int height, Colour colour) {
	std::vector<std::uint8_t> pixels;
	for (int i = 0; i < width * height; ++i)
		for (const int channel :
		     {colour.r * colour.a / 255, colour.g * colour.a / 255, colour.b * colour.a / 255, int{colour.a}})
			pixels.push_back(static_cast<std::uint8_t>(channel));
	return Texture::fromPixels(width, height, Texture::Kind::Colour, std::move(pixels));
}

// Takes the whole texture at its own size. The anchor stays as created, so the position is the
// middle of the sprite.
Ref<Sprite> spriteOf(const Ref<Texture>& texture) {
	auto sprite = Sprite::create();
	sprite->setTexture(texture, Rect({}, texture->size()));
	return sprite;
}

/// A sprite of one colour over the given rectangle.
Ref<Sprite> box(const Rect& rect, Colour colour) {
	// The texture is white because the sprite's colour is multiplied with it. Each box has a
	// texture of its own, which matters where draw calls are counted.
	auto sprite = spriteOf(filled(4, 4, kWhite));
	sprite->setContentSize(rect.size);
	// With the anchor in the lower-left corner, the position is the origin of the rectangle.
	sprite->setAnchor(0.0f, 0.0f);
	sprite->setPosition(rect.origin);
	sprite->setColour(colour);
	return sprite;
}

// Each test gets its own files, a canvas of 32 x 32 and an empty scene. The scene is destroyed
// first, before the canvas.
class Picture : public testing::Test {
protected:
	TestFiles files;
	Canvas canvas;
	Ref<Node> scene = Node::create();
};

} // namespace

TEST_F(Picture, MixesWhatIsTranslucentWithWhatLiesBelow) {
	auto faded = box(Rect(0, 0, 32, 32), kRed);
	faded->setOpacity(128);
	scene->addChild(faded);
	scene->addChild(spriteOf(filled(16, 16, Colour(0, 0, 255, 128))));
	canvas.draw(*scene, kWhite);
	EXPECT_TRUE(isNearly(canvas.at(20, 20), Colour(255, 127, 127)));
	// Red at half strength turns white into (255, 127, 127). The blue sprite lies around the
	// origin and reaches 8, so here it halves that again and adds 128 of blue: (127, 63, 191).
	EXPECT_TRUE(isNearly(canvas.at(2, 2), Colour(127, 63, 191)));
}

TEST_F(Picture, AddsLightWhereAsked) {
	canvas.draw(
		[](Renderer& renderer) {
			renderer.drawRect(nullptr, Rect(0, 0, 32, 32), Rect(), Transform(), Colour(100, 50, 0), 1.0f);
			renderer.drawRect(nullptr, Rect(0, 0, 16, 32), Rect(), Transform(), Colour(100, 100, 100), 0.5f,
		                      Blend::Additive);
		},
		kBlack);
	// Half of (100, 100, 100) is added to (100, 50, 0), and nothing below is dimmed. Both ways of
	// blending have to fit into one draw call.
	EXPECT_TRUE(isNearly(canvas.at(5, 5), Colour(150, 100, 50)));
	EXPECT_TRUE(isNearly(canvas.at(20, 5), Colour(100, 50, 0)));
	EXPECT_EQ(canvas.renderer().drawCallsOfLastFrame(), 1);
}

TEST_F(Picture, PlacesTheInkOfATrimmedFrame) {
	// A full picture of 20 x 10 whose ink, 4 x 4, lies 12 from the left
	// and 1 from the top. Its left half is red.
	files.writeImage("sheet.png", 16, 16, [](int x, int y) {
		const bool isInk = x >= 6 && x < 10 && y >= 6 && y < 10;
		return !isInk ? Colour(0, 0, 0, 0) : x < 8 ? kRed : kBlue;
	});
	files.write("sheet.plist", R"(<plist version="1.0"><dict><key>frames</key><dict><key>ink.png</key><dict>
		<key>x</key><integer>6</integer><key>y</key><integer>6</integer>
		<key>width</key><integer>4</integer><key>height</key><integer>4</integer>
		<key>left</key><integer>12</integer><key>top</key><integer>1</integer>
		<key>fullWidth</key><integer>20</integer><key>fullHeight</key><integer>10</integer>
		</dict></dict></dict></plist>)");
	SpriteFrameCache::get().addSheet("sheet.plist", "sheet.png");
	auto sprite = Sprite::withFrame("ink.png");
	// The size is that of the full picture, not of its ink. All the positions below count on it,
	// so the test stops here if it is wrong.
	ASSERT_EQ(sprite->contentSize(), Size(20, 10));
	sprite->setAnchor(0.0f, 0.0f);
	scene->addChild(sprite);

	canvas.draw(*scene);
	// One row from the top of 10, with 4 rows of ink, leaves 5 below. So the ink covers x from 12
	// to 15 and y from 5 to 8.
	EXPECT_EQ(canvas.at(12, 5), kRed);
	EXPECT_EQ(canvas.at(15, 8), kBlue);
	// One pixel beyond the ink on each of its four sides.
	for (const auto& [x, y] : {std::pair(11, 6), {16, 6}, {13, 4}, {13, 9}})
		EXPECT_EQ(canvas.at(x, y), kBlack) << x << ", " << y;

	sprite->setFlippedX(true);
	canvas.draw(*scene);
	// Mirrored within the full width of 20, the ink moves from 12 to 15 over to 4 to 7, with blue
	// now on the left.
	EXPECT_EQ(canvas.at(4, 5), kBlue);
	EXPECT_EQ(canvas.at(7, 8), kRed);
	EXPECT_EQ(canvas.at(12, 5), kBlack);
}

TEST_F(Picture, PaintsAMaskWithTheSheetsTintAndTheSpritesColour) {
	// The right half of the mask is 102 of 255, a strength of 0.4.
	files.writeMask("letter.png", 8, 8, [](int x, int) { return x < 4 ? 255 : 102; });
	files.write("letter.plist",
	            R"(<plist version="1.0"><dict><key>mask</key><true/><key>tint</key><string>#FF8000</string>
		<key>frames</key><dict><key>letter</key><dict><key>x</key><integer>0</integer><key>y</key><integer>0</integer>
		<key>width</key><integer>8</integer><key>height</key><integer>8</integer></dict></dict></dict></plist>)");
	SpriteFrameCache::get().addSheet("letter.plist", "letter.png");
	auto sprite = Sprite::withFrame("letter");
	sprite->setAnchor(0.0f, 0.0f);
	scene->addChild(box(Rect(0, 0, 8, 4), kBlue));
	scene->addChild(sprite);
	canvas.draw(*scene);
	EXPECT_TRUE(isNearly(canvas.at(1, 6), Colour(255, 128, 0)));
	EXPECT_TRUE(isNearly(canvas.at(6, 6), Colour(102, 51, 0)));
	// 0.4 of the tint (255, 128, 0) gives 102 and 51, and 0.6 of the blue below leaves 153.
	EXPECT_TRUE(isNearly(canvas.at(6, 1), Colour(102, 51, 153)));

	sprite->setColour(Colour(255, 0, 255));
	canvas.draw(*scene);
	// Tint and colour are multiplied channel by channel. Green is lost to the colour's 0, and blue
	// stays 0 because the tint has none.
	EXPECT_TRUE(isNearly(canvas.at(1, 6), Colour(255, 0, 0)));
}

TEST_F(Picture, StretchesOnlyTheMiddleOfANineSlice) {
	files.writeImage("panel.png", 8, 8, [](int x, int y) {
		const bool isCorner = (x < 2 || x >= 6) && (y < 2 || y >= 6);
		return isCorner ? kRed : kGreen;
	});
	auto panel = Sprite::withFile("panel.png");
	// The corners keep their 2 pixels, while the middle grows from 4 x 4 to 28 x 20.
	panel->setNineSlice(2.0f);
	panel->setContentSize(Size(32, 24));
	panel->setAnchor(0.0f, 0.0f);
	scene->addChild(panel);
	canvas.draw(*scene);
	for (const auto& [x, y] : {std::pair(0, 0), {31, 0}, {0, 23}, {31, 23}})
		EXPECT_EQ(canvas.at(x, y), kRed) << x << ", " << y;
	for (const auto& [x, y] : {std::pair(9, 0), {0, 9}, {16, 12}, {22, 23}})
		EXPECT_EQ(canvas.at(x, y), kGreen) << x << ", " << y;
	EXPECT_EQ(canvas.at(16, 25), kBlack);
}

TEST_F(Picture, ShowsAPartOfATextureAndAnotherPictureInTheSamePlace) {
	files.writeImage("halves.png", 8, 8, [](int, int y) { return y < 4 ? kRed : kBlue; });
	auto sprite = Sprite::withFile("halves.png");
	// The rectangle counts from the top of the picture, so rows 5 to 7 are all blue; counted from
	// below they would be red. The new Ref holds the texture while the sprite is given it again.
	sprite->setTexture(Ref<Texture>(sprite->texture()), Rect(0, 5, 8, 3));
	sprite->setAnchor(0.0f, 0.0f);
	EXPECT_EQ(sprite->contentSize(), Size(8, 3));
	scene->addChild(sprite);
	canvas.draw(*scene);
	EXPECT_EQ(canvas.at(2, 2), kBlue);
	EXPECT_EQ(canvas.at(2, 3), kBlack);

	sprite->replaceTexture(filled(20, 20, kGreen));
	// A replaced texture keeps the size of the sprite, here 8 x 3, although the new picture is 20
	// x 20.
	EXPECT_EQ(sprite->contentSize(), Size(8, 3));
	canvas.draw(*scene);
	EXPECT_EQ(canvas.at(7, 2), kGreen);
	EXPECT_EQ(canvas.at(8, 2), kBlack);
}

TEST_F(Picture, CutsToAllClippingsAtOnce) {
	canvas.draw([](Renderer& renderer) {
		const auto fill = [&renderer](Colour colour) {
			renderer.drawRect(nullptr, Rect(0, 0, 32, 32), Rect(), Transform(), colour, 1.0f);
		};
		// Each clip narrows those before it, and a pop takes back only the latest. The fills
		// between the pushes leave a colour wherever a further clip cuts.
		renderer.pushClip(Rect(4, 4, 16, 16));
		fill(kRed);
		// A square that stands on its corner, around (16, 16).
		renderer.pushClip(Rect(0, 0, 10, 10), Transform{1.0f, 1.0f, -1.0f, 1.0f, 16.0f, 6.0f});
		fill(kGreen);
		renderer.pushClip(Rect(16, 0, 16, 32));
		fill(kBlue);
		renderer.popClip();
		renderer.popClip();
		renderer.drawRect(nullptr, Rect(4, 4, 2, 32), Rect(), Transform(), kWhite, 1.0f);
		renderer.popClip();
		renderer.drawRect(nullptr, Rect(30, 0, 2, 32), Rect(), Transform(), kWhite, 1.0f);
	});
	EXPECT_EQ(canvas.at(8, 6), kRed);
	EXPECT_EQ(canvas.at(14, 16), kGreen);
	EXPECT_EQ(canvas.at(18, 16), kBlue);
	// Inside of the tilted square and of the last clip, but beyond 20, where the first clip ends.
	EXPECT_EQ(canvas.at(24, 16), kBlack);
	EXPECT_EQ(canvas.at(5, 18), kWhite);
	// Two pops have left the first clip in force, so the white stripe still ends at 20.
	EXPECT_EQ(canvas.at(5, 21), kBlack);
	EXPECT_EQ(canvas.at(31, 31), kWhite);
}

TEST_F(Picture, ShowsOnlyInsideOfStencilsNestedAndInverted) {
	// The outer stencil is the left half; the inner one leaves out two overlapping boxes.
	auto outer = ClippingNode::create(box(Rect(0, 0, 16, 32), kWhite));
	auto holes = Node::create();
	holes->addChild(box(Rect(0, 0, 8, 8), kWhite));
	holes->addChild(box(Rect(4, 4, 8, 8), kWhite));
	auto faint = box(Rect(0, 24, 32, 8), kWhite);
	// 10 of 255 is about 0.04, less than the threshold of 0.05, so this strip makes no hole.
	faint->setOpacity(10);
	holes->addChild(faint);
	auto inner = ClippingNode::create(holes);
	inner->setInverted(true);
	inner->setAlphaThreshold(0.05f);
	inner->addChild(box(Rect(0, 0, 32, 32), kRed));
	outer->addChild(inner);
	// Drawn after the inner node, so the outer stencil must hold again by then, without the holes.
	outer->addChild(box(Rect(0, 14, 32, 2), kBlue));
	scene->addChild(outer);
	scene->addChild(box(Rect(30, 0, 2, 2), kGreen));

	// The stencil is filled with 0 and then with 1 before the drawing, and the picture must not
	// depend on it.
	for (const int leftBehind : {0, 1}) {
		glClearStencil(leftBehind); // between two pictures, the stencil may take on any numbers
		glClear(GL_STENCIL_BUFFER_BIT);
		// The clear value is a state of the graphics that would stay, so it is set back before
		// anything else clears the stencil.
		glClearStencil(0);
		canvas.draw(*scene);
		EXPECT_EQ(canvas.at(2, 2), kBlack) << "a hole";
		EXPECT_EQ(canvas.at(6, 6), kBlack) << "two holes over each other";
		EXPECT_EQ(canvas.at(2, 10), kRed);
		EXPECT_EQ(canvas.at(2, 28), kRed) << "fainter than the threshold";
		EXPECT_EQ(canvas.at(20, 20), kBlack) << "outside of the outer stencil";
		EXPECT_EQ(canvas.at(2, 15), kBlue);
		EXPECT_EQ(canvas.at(20, 15), kBlack);
		EXPECT_EQ(canvas.at(31, 1), kGreen) << "after all clipping";
	}
}

TEST_F(Picture, CapturesWhatWouldHaveBeenOnTheScreen) {
	auto clipped = ClippingNode::create(box(Rect(0, 0, 32, 16), kWhite));
	clipped->addChild(box(Rect(0, 0, 8, 32), kRed));
	scene->addChild(clipped);
	scene->addChild(box(Rect(20, 20, 12, 12), kBlue));
	// A capture has to obey stencils and clips just as the screen does, so it takes in a clipping
	// node and a clipped rectangle.
	const auto capture = [this](Renderer& renderer) {
		renderer.beginCapture();
		scene->visit(renderer, Transform(), 1.0f);
		renderer.pushClip(Rect(24, 0, 8, 8));
		renderer.drawRect(nullptr, Rect(0, 0, 32, 32), Rect(), Transform(), kGreen, 1.0f);
		renderer.popClip();
		return renderer.endCapture();
	};
	canvas.draw([&](Renderer& renderer) {
		const Ref<Texture> texture = capture(renderer);
		renderer.drawRect(texture.get(), Rect(0, 0, 32, 32), Rect(0, 0, 1, 1), Transform(), kWhite, 1.0f);
		// The first texture is still held and already drawn from, so the second capture needs
		// another one.
		EXPECT_NE(capture(renderer).get(), texture.get()) << "a capture in use is never drawn over";
	});
	EXPECT_EQ(canvas.at(2, 2), kRed);
	// The stencil ends at a height of 16. Red here would mean that it was ignored or that the
	// picture stands on its head.
	EXPECT_EQ(canvas.at(2, 20), kBlack);
	EXPECT_EQ(canvas.at(28, 28), kBlue);
	EXPECT_EQ(canvas.at(28, 2), kGreen);
}

TEST_F(Picture, FillsAPieClockwiseFromTheTop) {
	auto timer = ProgressTimer::create(box(Rect(0, 0, 32, 32), kRed));
	// Puts the pie over the whole canvas, with its middle at (16, 16).
	timer->setAnchor(0.0f, 0.0f);
	scene->addChild(timer);
	struct Case {
		float percentage;
		bool upperRight, lowerRight, lowerLeft, upperLeft;
	};
	for (const Case& c : {Case{0, false, false, false, false},
	                      {25, true, false, false, false},
	                      {50, true, true, false, false},
	                      {75, true, true, true, false},
	                      {100, true, true, true, true}}) {
		// Every quarter adds one quadrant, clockwise. The pixels tested lie well inside of their
		// quadrants, so soft edges don't matter.
		timer->setPercentage(c.percentage);
		canvas.draw(*scene);
		EXPECT_EQ(canvas.at(24, 20) == kRed, c.upperRight) << c.percentage;
		EXPECT_EQ(canvas.at(20, 8) == kRed, c.lowerRight) << c.percentage;
		EXPECT_EQ(canvas.at(8, 12) == kRed, c.lowerLeft) << c.percentage;
		EXPECT_EQ(canvas.at(12, 24) == kRed, c.upperLeft) << c.percentage;
	}
}

TEST_F(Picture, DrawsATextureInOneCallUnlessSomethingLiesBetween) {
	const Ref<Texture> red = filled(8, 8, kRed);
	// Adds one more sprite to those already there and tells how many calls the whole scene takes.
	const auto add = [&](const Ref<Texture>& texture, float x) {
		const Ref<Sprite> sprite = spriteOf(texture);
		sprite->setPosition(x, 16.0f);
		scene->addChild(sprite);
		canvas.draw(*scene);
		return canvas.renderer().drawCallsOfLastFrame();
	};
	EXPECT_EQ(add(red, 4.0f), 1);
	EXPECT_EQ(add(filled(8, 8, kBlue), 8.0f), 2);
	// This one covers 20 to 28 and the blue one 4 to 12. As they don't touch, it can join the
	// first red one without changing the picture.
	EXPECT_EQ(add(red, 24.0f), 2) << "it lies beside the blue one";
	// This one covers 8 to 16. Drawn along with the first red one it would vanish under the blue
	// from 8 to 12, so it needs a call of its own.
	EXPECT_EQ(add(red, 12.0f), 3) << "it lies over the blue one";
	EXPECT_EQ(canvas.at(2, 16), kRed);
	EXPECT_EQ(canvas.at(6, 16), kBlue);
	EXPECT_EQ(canvas.at(10, 16), kRed);
}

TEST_F(Picture, ComesBackAfterTheGraphicsAreLost) {
	files.writeImage("red.png", 4, 4, [](int, int) { return kRed; });
	auto fromFile = Sprite::withFile("red.png");
	fromFile->setPosition(8.0f, 8.0f);
	scene->addChild(fromFile);
	scene->addChild(box(Rect(20, 20, 4, 4), kBlue));
	canvas.draw(*scene);
	// One texture came from a file and the other from pixels in memory. Both have to be there
	// again at the next drawing, with no help from the scene.
	canvas.renderer().forgetGraphics();
	canvas.draw(*scene);
	EXPECT_EQ(canvas.at(8, 8), kRed);
	EXPECT_EQ(canvas.at(21, 21), kBlue);
}
