/*
 * Holds the strokes of the writing systems against two tables and a few geometric rules. readTable
 * loads the rows, pointsOf turns a letter into trace and path points for each stroke, and the
 * tests compare counts, ends, spacing and samples. Strokes count from 0 in the code and from 1 in
 * the tables. The last tests turn to lookup: which keys a system holds, where its borrowed letters
 * come from, and which letter answers a key it doesn't know.
 */
#include "letters/WritingSystem.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>

using engine::Vec2;
using letters::Letter;
using letters::LetterPoints;
using letters::WritingSystem;

namespace {

using Row = std::vector<std::string>;

// A file that can't be opened yields no lines; the check at the end makes that a failure instead
// of a test that passes over nothing.
std::vector<Row> readTable(const std::string& fileName) {
	std::ifstream file(LETTERS_TEST_FOLDER "/" + fileName);
	std::vector<Row> rows;
	for (std::string line; std::getline(file, line);) {
		std::istringstream cells(line);
		Row row;
		for (std::string cell; std::getline(cells, cell, '\t');)
			row.push_back(cell);
		rows.push_back(row);
	}
	EXPECT_FALSE(rows.empty()) << fileName;
	return rows;
}

// stof stops at the comma by itself, so in "12.5,30" the first call reads 12.5 and the second,
// started after the comma, 30.
Vec2 readPoint(const std::string& text) {
	const std::size_t comma = text.find(',');
	return {std::stof(text), std::stof(text.substr(comma + 1))};
}

// Gives null for an unknown name, which the last test takes to mean that no letter answers. The
// result is a copied pointer, so it doesn't depend on the local list.
const WritingSystem* systemNamed(const std::string& name) {
	const auto all = letters::allWritingSystems();
	const auto found = std::ranges::find(all, name, &WritingSystem::name);
	return found == all.end() ? nullptr : *found;
}

std::string describe(const WritingSystem& system, const Letter& letter, std::size_t stroke) {
	return std::string(system.name) + " \"" + std::string(letter.key) + "\" stroke " +
	       std::to_string(stroke + 1);
}

// Needs at least two points. A few odd gaps don't move the median; of an even number of gaps it is
// the upper middle one.
float medianGap(const std::vector<Vec2>& points) {
	std::vector<float> gaps;
	for (std::size_t i = 1; i < points.size(); ++i)
		gaps.push_back(points[i].distanceTo(points[i - 1]));
	std::ranges::nth_element(gaps, gaps.begin() + static_cast<std::ptrdiff_t>(gaps.size() / 2));
	return gaps[gaps.size() / 2];
}

/// The few strokes whose trace points lie less than 3 units apart.
float expectedGap(const WritingSystem& system, const Letter& letter, std::size_t stroke) {
	// A borrowed letter has the gaps of its original, so it is looked up under the lender's name.
	const std::string name = describe(letter.lender ? *letter.lender : system, letter.original(), stroke);
	if (name.starts_with("english \"Q\""))
		return 2.0f;
	static const std::map<std::string, float> kGaps = {{"english \"c_K\" stroke 1", 2.89f},
	                                                   {"tamil \"ம\" stroke 4", 2.93f},
	                                                   {"malayalam \"ഷ\" stroke 5", 2.88f}};
	const auto gap = kGaps.find(name);
	return gap == kGaps.end() ? 3.0f : gap->second;
}

} // namespace

// expected.tsv: writing system, letter key, stroke number, trace points, path points, first and last trace
// point.
TEST(Letters, HaveTheExpectedStrokesInTheExpectedOrder) {
	std::map<std::string, std::vector<Row>> expected;
	for (const Row& row : readTable("expected.tsv"))
		expected[row[0]].push_back(row);

	for (const WritingSystem* system : letters::allWritingSystems()) {
		const std::vector<Row>& rows = expected[std::string(system->name)];
		std::size_t next = 0;
		for (const Letter& letter : system->letters) {
			// Borrowed letters have no rows under the borrowing system, so they mustn't advance
			// the count.
			if (letter.lender)
				continue;
			const LetterPoints points = letters::pointsOf(letter);
			ASSERT_EQ(points.tracePoints.size(), points.pathPoints.size());
			for (std::size_t i = 0; i < points.tracePoints.size(); ++i) {
				SCOPED_TRACE(describe(*system, letter, i));
				// next walks the system's rows in step with its strokes, so one missing or extra
				// stroke would shift the rows after it. The asserts on key and number therefore
				// stop the test at the first mismatch, and the count after the loop finds rows
				// that were left over.
				ASSERT_LT(next, rows.size());
				const Row& row = rows[next++];
				const std::vector<Vec2>& trace = points.tracePoints[i];
				ASSERT_EQ(letter.key, row[1]);
				ASSERT_EQ(std::to_string(i + 1), row[2]);
				EXPECT_EQ(std::to_string(trace.size()), row[3]);
				EXPECT_EQ(std::to_string(points.pathPoints[i].size()), row[4]);
				EXPECT_EQ(trace.front(), readPoint(row[5]));
				EXPECT_EQ(trace.back(), readPoint(row[6]));
			}
		}
		EXPECT_EQ(next, rows.size()) << system->name << " misses letters or strokes";
	}
}

TEST(Letters, TracePointsLieThreeUnitsApart) {
	for (const WritingSystem* system : letters::allWritingSystems()) {
		for (const Letter& letter : system->letters) {
			const LetterPoints points = letters::pointsOf(letter);
			for (std::size_t i = 0; i < points.tracePoints.size(); ++i) {
				SCOPED_TRACE(describe(*system, letter, i));
				const std::vector<Vec2>& trace = points.tracePoints[i];
				for (std::size_t k = 1; k < trace.size(); ++k)
					ASSERT_LE(trace[k].distanceTo(trace[k - 1]), 3.05f);
				if (trace.size() >= 24) { // a shorter stroke may be one tight bend
					EXPECT_NEAR(medianGap(trace), expectedGap(*system, letter, i), 0.05f);
				}
			}
		}
	}
}

// samples.tsv: writing system, letter key, stroke number, then its trace points.
TEST(Letters, CurvesRunThroughTheSamples) {
	for (const Row& row : readTable("samples.tsv")) {
		SCOPED_TRACE(row[0] + " " + row[1] + " " + row[2]);
		// The first three cells name the stroke, so a row of 13 cells holds 10 points. at() throws
		// for a stroke the letter doesn't have.
		const LetterPoints points = letters::pointsOf(*systemNamed(row[0])->find(row[1]));
		const std::vector<Vec2>& trace = points.tracePoints.at(std::stoul(row[2]) - 1);
		ASSERT_EQ(trace.size(), row.size() - 3);
		for (std::size_t i = 0; i < trace.size(); ++i)
			EXPECT_LE(trace[i].distanceTo(readPoint(row[i + 3])), 0.05f) << "point " << i;
	}
}

TEST(Letters, CountAPointGivenTwiceAsOne) {
	using letters::corner, letters::stroke;
	// The repeated point carries the corner mark only the second time, and the mark must still
	// count.
	const Letter plain{"", {stroke(), {0, 0}, {60, 30, corner}, {90, 0}}};
	const Letter repeating{"", {stroke(), {0, 0}, {0, 0}, {60, 30}, {60, 30, corner}, {90, 0}, {90, 0}}};
	EXPECT_EQ(letters::pointsOf(repeating).tracePoints, letters::pointsOf(plain).tracePoints);
}

TEST(Letters, PathPointsAreEveryFifthTracePoint) {
	const LetterPoints points = letters::pointsOf(*letters::burmese.find("my_အော"));
	// These are points 0, 5, 10 and so on of the trace, 15 units apart where it has its usual gap
	// of 3.
	for (std::size_t i = 0; i < points.tracePoints.size(); ++i)
		for (std::size_t k = 0; k < points.pathPoints[i].size(); ++k)
			EXPECT_EQ(points.pathPoints[i][k], points.tracePoints[i][k * 5]);
}

TEST(Letters, PathPointsOfTheCapitalQLieFifteenUnitsApart) {
	const LetterPoints points = letters::pointsOf(*letters::english.find("Q"));
	// Q's trace points lie 2 units apart, so every fifth one would give 10. The second and third
	// path points differ by 14.3 across and 4.48 down, which makes 15.
	EXPECT_LE(points.pathPoints[0][1].distanceTo({94.55f, 278.69f}), 0.05f);
	EXPECT_LE(points.pathPoints[0][2].distanceTo({80.25f, 274.21f}), 0.05f);
	EXPECT_LE(points.pathPoints[3].back().distanceTo({111.48f, 280.62f}), 0.05f);
	EXPECT_LE(points.pathPoints[4].back().distanceTo({194.86f, 9.38f}), 0.05f);
}

TEST(Letters, OnlyPlainLettersAndNumeralsAreEnglish) {
	for (const char* key : {"A", "Z", "a", "z", "1", "9", "10"})
		EXPECT_TRUE(letters::isEnglishLetter(key)) << key;
	// In ASCII the bracket follows Z and the grave accent precedes a, so they catch a range that
	// is one too wide; á takes two bytes in UTF-8.
	for (const char* key : {"", "0", "11", "c_a", "AB", "A ", "[", "`", "á"})
		EXPECT_FALSE(letters::isEnglishLetter(key)) << key;
}

// find answers an unknown key with another letter, so the keys are compared to show that a loan
// leads to the letter it names.
TEST(Letters, BorrowedLettersExistWhereTheyComeFrom) {
	for (const WritingSystem* system : letters::allWritingSystems())
		for (const Letter& letter : system->letters)
			EXPECT_EQ(letter.original().key, letter.lender ? letter.lenderKey : letter.key) << system->name;
}

struct ClassFacts {
	const char* system;
	std::size_t keys;
	const char* answerSystem; // of the letter that answers an unknown key
	const char* answerKey;
	bool answersZ; // whether "Z" gives the English capital
};

TEST(Letters, ClassesHoldTheirKeysAndAnswerUnknownOnes) {
	const ClassFacts facts[] = {
		{"english", 114, "english", "c_z", true},
		{"burmese", 62, "english", "1", false},
		{"german", 70, "english", "A", true},
		{"danish", 6, "danish", "da_s_ø", true},
		{"norwegian", 6, "danish", "da_s_ø", true},
		{"swedish", 6, "swedish", "sv_s_ö", true},
		{"finnish", 6, "finnish", "fi_s_ö", true},
		{"polish", 18, "polish", "pl_s_ż", true},
		{"romanian", 10, "romanian", "ro_s_ț", true},
		{"vietnamese", 68, "vietnamese", "s_ư", false},
		{"spanish", 6, "english", "A", true},
		{"french", 3, "english", "A", true},
		{"italian", 0, "", "", false},
		{"hungarian", 36, "hungarian", "hu_s_zs", true},
		{"slovak", 40, "slovak", "s_sk_ž", true},
		{"tamil", 40, "tamil", "அ", false},
		{"hindi", 60, "hindi", "अ", false},
		{"bangla", 66, "english", "9", false},
		{"punjabi", 50, "punjabi", "pa_੯", true},
		{"gujarati", 69, "gujarati", "૯", false},
		{"kannada", 69, "kannada", "೭", false},
		{"telugu", 74, "english", "9", false},
		{"malayalam", 72, "malayalam", "ഴ", false},
		{"sinhala", 67, "sinhala", "අ", false},
		{"thai", 90, "thai", "๙", false},
		{"tibetan", 54, "tibetan", "bo_༩", false},
		{"baybayin", 17, "baybayin", "ᜌ", false},
		{"japanese", 92, "japanese", "ja_ka_ヲ", false},
		{"korean", 40, "korean", "ᄒ", false},
		{"arabic", 39, "english", "A", false},
		{"hebrew", 75, "hebrew", "he_ת", false},
		{"amharic", 43, "amharic", "am_፲", false},
		{"greek", 59, "english", "10", false},
		{"russian", 43, "", "", false},
		{"drawing", 6, "drawing", "sheep", false},
	};
	for (const WritingSystem* system : letters::allWritingSystems()) {
		SCOPED_TRACE(system->name);
		const auto fact = std::ranges::find(facts, system->name, &ClassFacts::system);
		ASSERT_NE(fact, std::end(facts));
		EXPECT_EQ(system->letters.size(), fact->keys);

		const WritingSystem* answering = systemNamed(fact->answerSystem);
		// These are near misses with a space at the end, and a byte that is never valid in UTF-8.
		for (const char* key : {"", "no such letter", "A ", "c_Z ", "\xff"}) {
			const Letter* answer = system->find(key);
			// Letters are compared by the address of their originals, because an answer may be
			// borrowed: norwegian answers with a letter of danish.
			const Letter* expected = answering ? &answering->find(fact->answerKey)->original() : nullptr;
			EXPECT_EQ(answer ? &answer->original() : nullptr, expected) << key;
		}
		const Letter* z = system->find("Z");
		// The null check is for systems that answer nothing; they count as false.
		EXPECT_EQ(z && &z->original() == letters::english.find("Z"), fact->answersZ);
	}
}
