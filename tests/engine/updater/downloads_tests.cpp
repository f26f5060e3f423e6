#include "engine/updater/Downloads.h"
#include "tests/support/HttpServer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>
#include <netdb.h>

#include <atomic>
#include <chrono>
#include <filesystem>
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

/// Even a few bytes would be missed by the settings.
TEST(Downloads, LeaveNothingOnAFullDisk) {
	Stage stage;
	HttpServer server;
	const std::string path = stage.writableFolder() + "a.txt";
	for (const std::size_t size : {10, 300'000}) { // the first is written when the file is closed
		server.put("a.txt", {std::string(size, 'a')});
		std::filesystem::create_symlink("/dev/full", path);
		Downloads downloads(10);
		downloads.begin(server.url() + "a.txt", path, size);
		std::vector<Downloads::Ended> ended;
		while ((ended = downloads.step()).empty())
			downloads.wait();
		EXPECT_FALSE(ended.front().arrived);
		EXPECT_EQ(ended.front().problem, "the disk is full");
		EXPECT_FALSE(std::filesystem::is_symlink(path));
	}
}
