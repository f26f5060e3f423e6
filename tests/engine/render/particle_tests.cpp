// Particles and streaks: where they are, how long they live, what they cost.

#include "tests/engine/render/Canvas.h"

#include "engine/render/MotionStreak.h"
#include "engine/render/ParticleSystem.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Sixty particles a second for half a second make 30, below the limit of 50. Size and colour don't
// change over their life, so a pixel tells only whether a particle is there.
const std::string kStillParticles = R"(<plist version="1.0"><dict>
	<key>maxParticles</key><integer>50</integer>
	<key>emissionRate</key><real>60</real>
	<key>duration</key><real>0.5</real>
	<key>life</key><real>1</real>
	<key>startSize</key><real>4</real>
	<key>endSize</key><real>4</real>
	<key>startColour</key><string>#00FF00FF</string>
	<key>endColour</key><string>#00FF00FF</string>
	FOLLOWS
</dict></plist>)";

std::string stillParticles(bool followNode) {
	std::string file = kStillParticles;
	// Only the copy is changed. The word has 7 letters and must stay in the text above, since
	// replace throws if find doesn't meet it.
	return file.replace(file.find("FOLLOWS"), 7, followNode ? "<key>followsNode</key><true/>" : "");
}

// Steps of a sixtieth, rounded to a whole number of them: 0.1 seconds are 6 updates.
void run(Node& node, float seconds) {
	for (int step = 0; step < std::lround(seconds * 60.0f); ++step)
		node.update(1.0f / 60.0f);
}

} // namespace

TEST(Particles, StayBehindUnlessTheyFollowTheirNode) {
	TestFiles files;
	Canvas canvas;
	files.write("stay.plist", stillParticles(false));
	files.write("follow.plist", stillParticles(true));
	for (const bool follows : {false, true}) {
		auto system = ParticleSystem::withFile(follows ? "follow.plist" : "stay.plist");
		auto parent = Node::create();
		parent->addChild(system);
		system->setPosition(8.0f, 8.0f);
		run(*system, 0.1f);
		// The node moves after the last update, so the picture shows the particles born at (8, 8)
		// either still there or carried along to (24, 24).
		system->setPosition(24.0f, 24.0f);
		canvas.draw(*parent);
		EXPECT_EQ(canvas.at(8, 8).g > 100, !follows);
		EXPECT_EQ(canvas.at(24, 24).g > 100, follows);
		EXPECT_EQ(canvas.renderer().drawCallsOfLastFrame(), 1);

		// Hiding the parent must hide the particles too, without even an empty draw call.
		parent->setVisible(false);
		canvas.draw(*parent);
		EXPECT_EQ(canvas.renderer().drawCallsOfLastFrame(), 0);
	}
}

TEST(Particles, GrowWithTheirNode) {
	TestFiles files;
	Canvas canvas;
	files.write("still.plist", stillParticles(false));
	auto system = ParticleSystem::withFile("still.plist");
	system->setPosition(16.0f, 16.0f);
	run(*system, 0.2f);
	canvas.draw(*system);
	// A particle of 4 units around 16 ends at 18. Scaled by 4 it covers 8 to 24 and so reaches
	// this pixel, with no update in between.
	EXPECT_EQ(canvas.at(20, 16), kBlack);
	system->setScale(4.0f);
	canvas.draw(*system);
	EXPECT_GT(canvas.at(20, 16).g, 100);
}

TEST(Particles, EndWithTheirSource) {
	TestFiles files;
	files.write("still.plist", stillParticles(false));
	auto system = ParticleSystem::withFile("still.plist");
	run(*system, 0.4f);
	// The source runs for 0.5 seconds and each particle lives for 1. So there are 24 after 0.4
	// seconds, give or take one for rounding; some are left at 1.2, and the last are gone by 1.5,
	// before the check at 1.7.
	EXPECT_NEAR(system->particleCount(), 24, 1);
	run(*system, 0.8f);
	EXPECT_GT(system->particleCount(), 0);
	run(*system, 0.5f);
	EXPECT_EQ(system->particleCount(), 0);

	auto stopped = ParticleSystem::withFile("still.plist");
	run(*stopped, 0.1f);
	// Stopping ends only the births. The oldest particle is 0.2 seconds old at the end, so none
	// may have died either.
	stopped->stop();
	const int living = stopped->particleCount();
	run(*stopped, 0.1f);
	EXPECT_EQ(stopped->particleCount(), living);
}

TEST(Particles, OfABurstShareTheirPlaceAndColour) {
	TestFiles files;
	Canvas canvas;
	files.write("burst.plist", R"(<plist version="1.0"><dict>
		<key>emissionRate</key><real>60</real> <key>burst</key><integer>10</integer>
		<key>sourceVarianceX</key><real>12</real> <key>sourceVarianceY</key><real>12</real>
		<key>startSize</key><real>4</real> <key>endSize</key><real>4</real>
		<key>startColour</key><array><string>#FF0000FF</string><string>#00FF00FF</string></array>
		<key>endColour</key><string>#00000000</string>
	</dict></plist>)");
	auto system = ParticleSystem::withFile("burst.plist");
	system->setPosition(16.0f, 16.0f);
	run(*system, 0.1f);
	// After 0.1 seconds only 6 particles are due, too few for a burst of 10. After 0.2 seconds 12
	// are due, which releases one burst.
	EXPECT_EQ(system->particleCount(), 0);
	run(*system, 0.1f);
	EXPECT_EQ(system->particleCount(), 10);

	canvas.draw(*system);
	int pixels = 0;
	for (int x = 0; x < 32; ++x)
		for (int y = 0; y < 32; ++y) {
			const Colour colour = canvas.at(x, y);
			pixels += colour.r > 0 || colour.g > 0;
			// Every particle takes its colour from the burst, so red and green may not both occur
			// in a pixel.
			EXPECT_TRUE(colour.r == 0 || colour.g == 0);
		}
	EXPECT_GT(pixels, 0);
	// A square of 4 units that lies between whole pixels touches at most 5 in each direction, so
	// 25 in all. Particles spread by the variance of 12 would cover more.
	EXPECT_LE(pixels, 25);
}

TEST(Particles, AreSlowedDownByTheAir) {
	TestFiles files;
	Canvas canvas;
	files.write("slow.plist", R"(<plist version="1.0"><dict>
		<key>emissionRate</key><real>60</real> <key>life</key><real>2</real>
		<key>speed</key><real>60</real> <key>drag</key><real>5</real>
		<key>startSize</key><real>4</real> <key>endSize</key><real>4</real>
	</dict></plist>)");
	auto system = ParticleSystem::withFile("slow.plist");
	system->setPosition(4.0f, 16.0f);
	run(*system, 1.0f);
	canvas.draw(*system);
	// A speed of 60 with a drag of 5 fades out after 60 / 5 = 12 units. From x = 4 the centre
	// comes close to 16 and the edge close to 18, so 15 is lit and 19 is not.
	EXPECT_GT(canvas.at(15, 16).r, 0) << "12 units are as far as they get";
	EXPECT_EQ(canvas.at(19, 16), kBlack);
}

TEST(Particles, OfSnowFillTheSkyFromTheStart) {
	Canvas canvas(200, 100);
	auto snow = ParticleSystem::snow();
	snow->setStartSize(20.0f);
	snow->setEndSize(20.0f);
	// A single step leaves no time to fall, so flakes at height 30 must have been there from the
	// beginning. Their size of 20 makes a row of pixels likely to meet enough of them.
	snow->update(1.0f / 60.0f);
	canvas.draw(*snow);
	int nearTheGround = 0;
	for (int x = 0; x < 200; ++x)
		nearTheGround += canvas.at(x, 30).r > 0;
	EXPECT_GT(nearTheGround, 20);
}

TEST(Particles, OfADamagedFileAreMissing) {
	TestFiles files;
	files.write("damaged.plist", "<plist><dict>");
	files.write("greedy.plist", R"(<plist version="1.0"><dict><key>maxParticles</key><real>1e12</real>
		<key>emissionRate</key><real>1e12</real><key>life</key><real>-5</real></dict></plist>)");
	for (const char* name : {"damaged.plist", "missing.plist"}) {
		// Emptied for each file, so that the one line counted below belongs to this name. Updating
		// such a system has to do no harm.
		files.log.clear();
		auto system = ParticleSystem::withFile(name);
		run(*system, 0.5f);
		EXPECT_EQ(system->particleCount(), 0) << name;
		EXPECT_EQ(files.log.size(), 1u) << name;
	}
	auto greedy = ParticleSystem::withFile("greedy.plist");
	run(*greedy, 0.1f);
	// A count and a rate of 1e12 must end in a bounded number of particles, not in an attempt to
	// hold them all.
	EXPECT_LE(greedy->particleCount(), 2000);
}

TEST(MotionStreak, FollowsItsNodeAndFades) {
	Canvas canvas;
	auto streak = MotionStreak::create(0.5f, 2.0f, 6.0f, kWhite, nullptr);
	// These 25 steps take about 0.42 seconds, less than the 0.5 a point lasts. So x = 8, passed 20
	// steps before the end, is faded but visible. The width of 6 covers y from 13 to 19, which
	// leaves 22 black.
	for (float x = 4.0f; x <= 28.0f; x += 1.0f) {
		streak->setPosition(x, 16.0f);
		streak->update(1.0f / 60.0f);
	}
	canvas.draw(*streak);
	EXPECT_GT(canvas.at(26, 16).r, canvas.at(8, 16).r);
	EXPECT_GT(canvas.at(8, 16).r, 0);
	EXPECT_EQ(canvas.at(16, 22), kBlack);
	// Without movement nothing new is added, and 0.6 seconds outlast the 0.5 of every point.
	run(*streak, 0.6f);
	canvas.draw(*streak);
	EXPECT_EQ(canvas.at(20, 16), kBlack);
}
