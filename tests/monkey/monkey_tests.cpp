// However long a small child is left alone with the game, it is alive in the end, and has not grown.
// MONKEY_MINUTES sets how long each monkey plays, in the game's time, and MONKEY_SEED what it does:
//
//     MONKEY_MINUTES=60 MONKEY_SEED=7 build/tests/monkey/monkey_tests

#include "engine/core/Log.h"
#include "engine/core/Pool.h"
#include "engine/core/Random.h"
#include "tests/monkey/Monkey.h"

#include <gtest/gtest.h>

#include <malloc.h>

#include <cstdio>
#include <cstdlib>

using namespace engine;

namespace {

/// Bytes. The engine keeps what it needed when most things moved at once, which may come late.
constexpr double kMostGrowth = 2 << 20;

struct Device {
	const char* name;
	Size frame; // pixels
	PlatformKind platform;

	friend std::ostream& operator<<(std::ostream& text, const Device& device) { return text << device.name; }
};

double numberFrom(const char* variable, double fallback) {
	const char* text = std::getenv(variable);
	return text ? std::strtod(text, nullptr) : fallback;
}

double allocatedBytes() {
	const struct mallinfo2 info = mallinfo2();
	return static_cast<double>(info.uordblks + info.hblkhd - bytesInPool());
}

class MonkeyTest : public testing::TestWithParam<Device> {
protected:
	MonkeyTest() {
		std::printf("MONKEY_SEED=%u\n", seed);
		randomEngine().seed(seed);
		std::srand(seed);
		setLogToStandardError(false);
		Platform::get().openUrl = [](const std::string&) { return true; };
		application.launch();
	}

	void play(Monkey& monkey, double minutes) {
		for (const double end = monkey.seconds() + minutes * 60.0; monkey.seconds() < end;)
			monkey.play();
		ASSERT_TRUE(monkey.goHome()) << "after " << monkey.seconds() << " s";
		stage.run(5.0f); // what the home screen still has in hand then has passed
	}

	const unsigned seed = static_cast<unsigned>(numberFrom("MONKEY_SEED", 1));
	Stage stage{GetParam().frame, GetParam().platform};
	Application application;
};

} // namespace

TEST_P(MonkeyTest, LeavesTheGameAliveAndNoLarger) {
	Monkey monkey(stage, application, seed, false);
	play(monkey, 60.0); // then whatever is kept for the next use is there
	const int nodes = Node::count();
	const double bytes = allocatedBytes();

	play(monkey, numberFrom("MONKEY_MINUTES", 60.0));
	EXPECT_EQ(Node::count(), nodes);
	EXPECT_LT(allocatedBytes() - bytes, kMostGrowth);
	EXPECT_EQ(monkey.complaints(), std::set<std::string>{});
	for (const char* name : {"home", "letter grid", "tracing", "a letter's show", "language grid"})
		EXPECT_TRUE(monkey.met().contains(name)) << name;
}

TEST_P(MonkeyTest, SeesAndHearsTheGameThroughout) {
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	ASSERT_TRUE(Audio::get().openDevice());
	Monkey monkey(stage, application, seed, true);
	play(monkey, numberFrom("MONKEY_MINUTES", 5.0));
	EXPECT_EQ(monkey.complaints(), std::set<std::string>{});
	Audio::get().closeDevice();
}

INSTANTIATE_TEST_SUITE_P(Devices, MonkeyTest,
                         testing::Values(Device{"Phone", {1600.0f, 900.0f}, PlatformKind::Android},
                                         Device{"Tablet", {1600.0f, 1200.0f}, PlatformKind::IPad},
                                         Device{"Desktop", {1280.0f, 720.0f}, PlatformKind::Desktop}),
                         [](const auto& info) { return std::string(info.param.name); });
