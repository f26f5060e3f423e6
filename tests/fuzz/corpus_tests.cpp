// Reads the kept files of every format: sound ones, and damaged ones that once did harm.

#include "tests/fuzz/Formats.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

class CorpusTest : public testing::TestWithParam<Format> {
protected:
	static void SetUpTestSuite() { prepareToRead(); }
};

TEST_P(CorpusTest, IsReadWithoutHarm) {
	int files = 0;
	for (const auto& entry :
	     std::filesystem::directory_iterator(std::string(CORPUS_FOLDER) + "/" + GetParam().name)) {
		SCOPED_TRACE(entry.path().filename().string());
		std::ifstream file(entry.path(), std::ios::binary);
		const std::string content(std::istreambuf_iterator<char>(file), {});
		GetParam().read(content);
		GetParam().read(content.substr(0, content.size() / 2)); // as a full disk leaves it
		++files;
	}
	EXPECT_GT(files, 0);
}

INSTANTIATE_TEST_SUITE_P(Formats, CorpusTest, testing::ValuesIn(formats),
                         [](const auto& info) { return std::string(info.param.name); });
