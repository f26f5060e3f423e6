#include <gtest/gtest.h>

#include <spawn.h>
#include <sys/wait.h>

#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

namespace {

/// Whether one test passes in a run of this program for itself.
bool passes(const std::string& test, std::vector<char*> arguments) {
	std::string filter = "--gtest_filter=" + test;
	std::string brief = "--gtest_brief=1";
	arguments.insert(arguments.end(), {filter.data(), brief.data(), nullptr});
	pid_t process = 0;
	int status = -1;
	return posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments.data(), environ) == 0 &&
	       waitpid(process, &status, 0) == process && status == 0;
}

/// The game's services live as long as their process, so each test gets one of its own. ctest asks for one
/// test at a time; where a run has several, it starts them one after the other.
class OneProcessATest : public testing::EmptyTestEventListener {
public:
	explicit OneProcessATest(std::vector<char*> arguments) : arguments_(std::move(arguments)) {}

private:
	void OnTestIterationStart(const testing::UnitTest& program, int /*iteration*/) override {
		if (program.test_to_run_count() < 2)
			return;
		int failures = 0;
		for (int i = 0; i < program.total_test_suite_count(); ++i) {
			const testing::TestSuite& suite = *program.GetTestSuite(i);
			for (int k = 0; k < suite.total_test_count(); ++k) {
				const testing::TestInfo& test = *suite.GetTestInfo(k);
				if (!test.should_run())
					continue;
				const std::string name = std::string(suite.name()) + "." + test.name();
				const bool passed = passes(name, arguments_);
				failures += passed ? 0 : 1;
				std::printf("%s %s\n", passed ? "passed" : "FAILED", name.c_str());
				std::fflush(stdout);
			}
		}
		std::printf("%d of %d tests failed\n", failures, program.test_to_run_count());
		std::exit(failures == 0 ? EXIT_SUCCESS : EXIT_FAILURE);
	}

	std::vector<char*> arguments_;
};

} // namespace

int main(int argumentCount, char** arguments) {
	const std::vector<char*> given(arguments, arguments + argumentCount);
	testing::InitGoogleTest(&argumentCount, arguments);
	testing::UnitTest::GetInstance()->listeners().Append(new OneProcessATest(given));
	return RUN_ALL_TESTS();
}
