// One picture of everything that can be drawn, to look at: `gallery.png` of the screenshots folder.

#include "tests/engine/render/Canvas.h"

#include "engine/render/ClippingNode.h"
#include "engine/render/DrawNode.h"
#include "engine/render/MotionStreak.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/ProgressTimer.h"
#include "engine/render/Sprite.h"

#include <gtest/gtest.h>

#include <numbers>
#include <set>

using namespace engine;

namespace {

// The 15 cells of 160 pixels make a picture of 800 x 480. The test below takes all 15, so one more
// cell would land in row -1, under the lower edge, unless the grid grows.
constexpr int kColumns = 5;
constexpr int kRows = 3;
constexpr int kCell = 160;

// Measures from the pixel's middle to the point (centre, centre). Both axes share the one number,
// so a circle elsewhere needs its x shifted first, as the dot of the sheet does.
float sideOf(int x, int y, float centre) {
	return std::hypot(x + 0.5f - centre, y + 0.5f - centre);
}

/// How much of a pixel lies inside of a circle's rim.
int cover(float distance, float radius) {
	// The rim is a ramp one pixel wide. With a radius of 48, a distance of 47.5 gives 255, 48
	// gives 127 and 48.5 gives 0.
	return static_cast<int>(std::clamp(radius - distance + 0.5f, 0.0f, 1.0f) * 255.0f);
}

// The constructor writes the files before it registers the sheet, and it can use the members below
// because they are set up before its body runs.
class Gallery : public testing::Test {
protected:
	Gallery() {
		files.writeImage("ball.png", 100, 100, [](int x, int y) {
			// The light comes from the upper left, around (38, 38). The farthest corner is about
			// 87 away, so the light stays above 0 and no channel leaves its range.
			const float light = 1.0f - sideOf(x, y, 38.0f) / 90.0f;
			return Colour(255, 140 + static_cast<int>(light * 110), static_cast<int>(light * 120),
			              cover(sideOf(x, y, 50.0f), 48.0f));
		});
		files.writeImage("panel.png", 40, 40, [](int x, int y) {
			// The distance to the inner square from 12 to 28, which is 0 inside of it. This rounds
			// the corners while the sides stay straight.
			const float dx = std::max({12.0f - x - 0.5f, x + 0.5f - 28.0f, 0.0f});
			const float dy = std::max({12.0f - y - 0.5f, y + 0.5f - 28.0f, 0.0f});
			const float distance = std::hypot(dx, dy);
			return distance > 8.5f ? Colour(255, 255, 255, cover(distance, 11.5f)) : Colour(60, 90, 170);
		});
		// A letter's mask: a ring with a gap, on a sheet beside a dot and an arrow.
		files.writeMask("sheet.png", 256, 128, [](int x, int y) {
			// The sheet is split by columns: the ring left of 120, the dot from 140 and the arrow
			// from 200, with empty columns between them.
			if (x < 120) {
				// The smaller of "inside of 56" and "outside of 36" leaves the band between both
				// radii: at a distance of 46 both are 255, at 20 the second is 0.
				const int ring =
					std::min(cover(sideOf(x, y, 60.0f), 56.0f), 255 - cover(sideOf(x, y, 60.0f), 36.0f));
				return x > 60 && std::abs(y - 60) < 14 ? 0 : ring;
			}
			if (x >= 140 && x < 180)
				return cover(sideOf(x - 140, y, 20.0f), 19.0f);
			// The arrow points to the right: at x = 200 it reaches almost 20 rows to either side
			// of row 20, and at 239 the whole-number division leaves nothing.
			return x >= 200 && x < 240 && y < 40 && std::abs(y - 20) < (240 - x) / 2 ? 255 : 0;
		});
		// The frame of the letter runs from 3 to 117 and so holds the whole ring, whose soft rim
		// ends at 3.5 and 116.5.
		files.write("sheet.plist", R"(<plist version="1.0"><dict><key>mask</key><true/><key>frames</key><dict>
			<key>letter</key><dict><key>x</key><integer>3</integer><key>y</key><integer>3</integer>
			<key>width</key><integer>114</integer><key>height</key><integer>114</integer></dict>
			<key>dot</key><dict><key>x</key><integer>140</integer><key>y</key><integer>0</integer>
			<key>width</key><integer>40</integer><key>height</key><integer>40</integer></dict>
			<key>arrow</key><dict><key>x</key><integer>200</integer><key>y</key><integer>0</integer>
			<key>width</key><integer>40</integer><key>height</key><integer>40</integer></dict>
			</dict></dict></plist>)");
		// At 90 a second and 1.2 seconds of life, about 108 sparks are alive at once, well below
		// the limit of 200.
		files.write("sparks.plist",
		            R"(<plist version="1.0"><dict><key>maxParticles</key><integer>200</integer>
			<key>emissionRate</key><real>90</real><key>life</key><real>1.2</real><key>lifeVariance</key><real>0.4</real>
			<key>angle</key><real>90</real><key>angleVariance</key><real>40</real><key>speed</key><real>90</real>
			<key>speedVariance</key><real>25</real><key>gravityY</key><real>-110</real>
			<key>startSize</key><real>14</real><key>startSizeVariance</key><real>5</real><key>endSize</key><real>3</real>
			<key>startColour</key><string>#FFC040C0</string><key>endColour</key><string>#FF302000</string>
			<key>additive</key><true/></dict></plist>)");
		SpriteFrameCache::get().addSheet("sheet.plist", "sheet.png");
	}

	/// A node whose origin is the middle of the next cell.
	Ref<Node> nextCell() {
		// Cells fill from the top left, row by row, but y grows upwards, so the row is counted
		// back from kRows - 1. Cell 0 lies at (80, 400), cell 7 at (400, 240).
		auto cell = Node::create();
		cell->setPosition((static_cast<float>(cells % kColumns) + 0.5f) * kCell,
		                  (static_cast<float>(kRows - 1 - cells / kColumns) + 0.5f) * kCell);
		++cells;
		scene->addChild(cell);
		return cell;
	}

	// The result is a plain reference, so that setters can follow at once. It relies on the cell
	// to hold the sprite after the caller's Ref is gone.
	Sprite& show(const Ref<Node>& cell, const Ref<Sprite>& sprite, float x = 0.0f, float y = 0.0f) {
		sprite->setPosition(x, y);
		cell->addChild(sprite);
		return *sprite;
	}

	// Members are destroyed from the last to the first, so the scene goes before the canvas that
	// drew it, and the files go last.
	TestFiles files;
	Canvas canvas{kColumns * kCell, kRows* kCell};
	Ref<Node> scene = Node::create();
	int cells = 0;
};

Ref<Sprite> ball() {
	return Sprite::withFile("ball.png");
}

Ref<Sprite> letter(Colour colour) {
	auto sprite = Sprite::withFrame("letter");
	sprite->setColour(colour);
	return sprite;
}

// Time passes in steps of a sixtieth, so 2 seconds are 120 updates. The rounding keeps a product
// slightly beside a whole number from adding or losing a step.
void run(Node& node, float seconds) {
	for (int step = 0; step < std::lround(seconds * 60.0f); ++step)
		node.update(1.0f / 60.0f);
}

} // namespace

TEST_F(Gallery, ShowsEverythingOnce) {
	show(nextCell(), ball());

	auto faded = nextCell(); // each as strong as the other through what lies over it
	show(faded, ball(), -25.0f).setOpacity(128);
	show(faded, ball(), 25.0f).setOpacity(128);

	auto masks = nextCell();
	show(masks, letter(Colour(255, 120, 110)), -12.0f);
	show(masks, letter(Colour(120, 220, 255)), 12.0f, -10.0f).setOpacity(150);

	auto mirrored = nextCell();
	show(mirrored, letter(Colour(255, 230, 150))).setFlippedX(true);

	auto small = nextCell(); // from a tenth of its size on
	for (int i = 0; i < 10; ++i) {
		const float scale = 0.1f + 0.05f * static_cast<float>(i);
		show(small, Sprite::withFrame("dot"), -65.0f + static_cast<float>(i) * 14.0f, 30.0f).setScale(scale);
		// A ball is 100 wide and a dot 40, so the factor 0.4 gives both rows the same sizes, from
		// 4 to 22 pixels.
		show(small, ball(), -65.0f + static_cast<float>(i) * 14.0f, -20.0f).setScale(scale * 0.4f);
	}

	auto panel = Sprite::withFile("panel.png");
	// The rounding lies within 12 pixels of each corner, so slices of 14 keep it whole. Only the
	// 12 pixels between them stretch, to 112 across and 42 up.
	panel->setNineSlice(14.0f);
	panel->setContentSize(Size(140.0f, 70.0f));
	show(nextCell(), panel);

	// The same panel without slices, for comparison: its corners are pulled 3.5 times as wide and
	// 1.75 times as high.
	auto stretched = Sprite::withFile("panel.png");
	stretched->setContentSize(Size(140.0f, 70.0f));
	show(nextCell(), stretched);

	auto part = Sprite::create();
	part->setTexture(TextureCache::get().texture("ball.png"), Rect(0.0f, 0.0f, 50.0f, 100.0f));
	show(nextCell(), part);

	auto turned = nextCell();
	// The place is reckoned in radians and the rotation in degrees of the opposite sign: the arrow
	// of i = 2 sits at (0, 50) with a rotation of -90.
	for (int i = 0; i < 8; ++i) {
		const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 4.0f;
		auto& arrow =
			show(turned, Sprite::withFrame("arrow"), std::cos(angle) * 50.0f, std::sin(angle) * 50.0f);
		arrow.setRotation(static_cast<float>(i) * -45.0f);
		arrow.setColour(Colour(255, 255 - i * 25, 100 + i * 20));
	}

	auto pies = nextCell();
	for (int i = 0; i < 4; ++i) {
		auto timer = ProgressTimer::create(ball());
		timer->setPercentage(20.0f + 25.0f * static_cast<float>(i));
		timer->setScale(0.6f);
		timer->setPosition(i % 2 == 0 ? -35.0f : 35.0f, i < 2 ? 35.0f : -35.0f);
		pies->addChild(timer);
	}

	auto inside = ClippingNode::create(letter(kWhite));
	inside->setAlphaThreshold(0.5f);
	// Four columns and three rows around the middle of the stencil; i = 7 is column 3 of row 1, at
	// (60, 0).
	for (int i = 0; i < 12; ++i) {
		auto dot = ball();
		dot->setPosition(static_cast<float>(i % 4) * 40.0f - 60.0f,
		                 static_cast<float>(i / 4) * 40.0f - 40.0f);
		dot->setScale(0.4f);
		inside->addChild(dot);
	}
	nextCell()->addChild(inside);

	auto holes = Node::create();
	for (int i = 0; i < 5; ++i)
		show(holes, Sprite::withFrame("dot"), static_cast<float>(i) * 18.0f - 36.0f,
		     static_cast<float>(i) * 12.0f - 24.0f);
	auto outside = ClippingNode::create(holes);
	// Inverted, the dots cut holes instead of windows. The low threshold lets all but the faintest
	// pixels of their soft rims cut too.
	outside->setInverted(true);
	outside->setAlphaThreshold(0.05f);
	outside->addChild(ball());
	auto round = ClippingNode::create(letter(kWhite)); // nested: a ring of what the holes leave
	round->addChild(outside);
	auto nested = nextCell();
	nested->addChild(round);

	auto drawing = DrawNode::create(4.0f);
	drawing->drawPolygon({{-60.0f, -50.0f}, {0.0f, -60.0f}, {20.0f, 0.0f}, {-50.0f, 10.0f}},
	                     Colour(90, 200, 140));
	drawing->drawLine({-60.0f, 50.0f}, {60.0f, -50.0f}, Colour(255, 255, 255, 180));
	drawing->drawDot({40.0f, 40.0f}, 18.0f, Colour(255, 120, 110));
	nextCell()->addChild(drawing);

	auto streak = MotionStreak::create(1.0f, 3.0f, 25.0f, Colour(160, 200, 255),
	                                   TextureCache::get().texture("ball.png"));
	// One second of movement along three quarters of a circle. The position has to change before
	// each update, as the streak is built from where it has been.
	for (int i = 0; i < 60; ++i) {
		const float angle = static_cast<float>(i) * 0.08f;
		streak->setPosition(std::cos(angle) * 55.0f, std::sin(angle) * 55.0f);
		streak->update(1.0f / 60.0f);
	}
	nextCell()->addChild(streak);

	auto sparks = ParticleSystem::withFile("sparks.plist");
	auto fire = nextCell();
	sparks->setPosition(0.0f, -40.0f);
	fire->addChild(sparks);
	// No spark lives longer than 1.6 seconds, so after 2 the fountain has its full shape.
	run(*sparks, 2.0f);

	auto snow = ParticleSystem::snow(); // over the whole picture
	scene->addChild(snow);
	// Snow fills the sky from its start, so a step without any time is enough before drawing.
	snow->update(0.0f);

	canvas.draw(*scene, Colour(24, 34, 74));
	canvas.save("gallery");
	// Red, green and blue are packed into one number, so (255, 120, 110) becomes 16742510. A blank
	// or flat picture would fall far short of 2000 different ones.
	std::set<int> colours;
	for (int x = 0; x < kColumns * kCell; ++x)
		for (int y = 0; y < kRows * kCell; ++y) {
			const Colour colour = canvas.at(x, y);
			colours.insert(colour.r << 16 | colour.g << 8 | colour.b);
		}
	EXPECT_GT(colours.size(), 2000u);
	EXPECT_TRUE(files.log.empty());
	// Sprites that share a texture can share a call, so a change that breaks this up shows here
	// even if the picture looks the same.
	EXPECT_LE(canvas.renderer().drawCallsOfLastFrame(), 25);
}
