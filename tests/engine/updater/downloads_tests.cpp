#include "engine/updater/Downloads.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>
#include <netdb.h>

#include <atomic>
#include <chrono>
#include <thread>

using engine::Downloads;

namespace {

constexpr std::chrono::seconds kNameServerDelay(3);
std::atomic<bool> isAsked = false;

} // namespace

/// Stands in for the system's name server, which answers late. The other tests name their server by number.
extern "C" int getaddrinfo(const char*, const char*, const addrinfo*, addrinfo**) {
	isAsked = true;
	std::this_thread::sleep_for(kNameServerDelay);
	return EAI_AGAIN;
}

TEST(Downloads, EndWithoutWaitingForTheNameServer) {
	Stage stage;
	const auto begin = std::chrono::steady_clock::now();
	{
		Downloads downloads(10);
		downloads.begin("https://assets.invalid/a.txt", stage.writableFolder() + "a.txt", 100);
		while (!isAsked)
			downloads.step();
	}
	EXPECT_LT(std::chrono::steady_clock::now() - begin, kNameServerDelay / 2);
}
