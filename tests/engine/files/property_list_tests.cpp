/*
 * Checks the property list reader on whole documents, given as text or read from a file. Sound
 * input is looked up through chained keys and indices, where a question that doesn't fit gets a
 * fallback. Broken input has to give an empty result as a whole, not the part that could be read.
 */
#include "engine/files/Files.h"
#include "engine/files/PropertyList.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using engine::parsePropertyList;
using engine::PropertyValue;

namespace {

std::string plist(const std::string& content) {
	return "<plist version=\"1.0\">" + content + "</plist>";
}

// Puts that many arrays inside one another: nested(2) is <array><array></array></array> within the
// plist tags. 64 levels are read and 65 refused; with 200000, a reader that called itself for each
// level without a limit could run out of stack.
std::string nested(int depth) {
	std::string text;
	for (int i = 0; i < depth; ++i)
		text += "<array>";
	for (int i = 0; i < depth; ++i)
		text += "</array>";
	return plist(text);
}

} // namespace

TEST(PropertyList, ReadsEveryKind) {
	const auto list = parsePropertyList(R"(<?xml version="1.0" encoding="UTF-8"?>
		<!DOCTYPE plist>
		<plist version="1.0"><dict>
			<!-- a note -->
			<key>speed</key><real> -1.5e1 </real>
			<key>count</key><integer>+3</integer>
			<key>additive</key><true/>
			<key>name</key><string>snow &amp; ice</string>
			<key>empty</key><string/>
			<key>list</key><array><integer>1</integer><dict><key>a</key><false/></dict></array>
		</dict></plist>)");
	ASSERT_TRUE(list);
	EXPECT_EQ((*list)["speed"].asNumber(), -15.0);
	EXPECT_EQ((*list)["count"].asNumber(), 3.0);
	EXPECT_TRUE((*list)["additive"].asBool());
	EXPECT_EQ((*list)["name"].asString(), "snow & ice");
	// An empty string is still a value, unlike a key that is missing.
	EXPECT_FALSE((*list)["empty"].isEmpty());
	ASSERT_EQ((*list)["list"].asList().size(), 2u);
	// The fallback is true, so false can only come from the <false/> in the text.
	EXPECT_FALSE((*list)["list"].asList()[1]["a"].asBool(true));

	// Questions that don't fit have answers all the same.
	EXPECT_EQ((*list)["name"].asNumber(7.0), 7.0);
	EXPECT_EQ((*list)["speed"]["deeper"]["still"].asString(), "");
	EXPECT_TRUE((*list)["none"].asDictionary().empty());
}

TEST(PropertyList, RefusesWhatIsNone) {
	const std::string broken[] = {
		"",
		"no list",
		"<html/>",
		"<plist/>",
		"<plist><dict>",
		plist("text"),
		plist("<dict><key>a</key></dict>"),
		plist("<dict><string>a</string><key>b</key></dict>"),
		plist("<dict><key>a</key><colour>red</colour></dict>"),
		plist("<real>fast</real>"),
		plist("<real>1.5.2</real>"),
		plist("<real>nan</real>"),
		plist("<integer></integer>"),
		plist("<real>1e999</real>"),
		nested(65),
		nested(200000),
		std::string(1000, '\0'),
	};
	for (const std::string& text : broken)
		EXPECT_FALSE(parsePropertyList(text)) << text.substr(0, 80);
	EXPECT_TRUE(parsePropertyList(nested(64)));
}

TEST(PropertyList, ReadsNoHugeFile) {
	Stage stage;
	const std::string path = stage.writableFolder() + "sheet.plist";
	// Spaces behind the end don't change the list, so only the length tells the two files apart:
	// about a thousand bytes are read, about two million refused.
	engine::Files::get().write(path, plist("<true/>") + std::string(1000, ' '));
	EXPECT_TRUE(engine::readPropertyList(path).asBool());
	engine::Files::get().write(path, plist("<true/>") + std::string(2'000'000, ' '));
	std::string why;
	EXPECT_TRUE(engine::readPropertyList(path, &why).isEmpty());
	EXPECT_EQ(why, "it is too large");
}
