/*
 * Draws labels in many scripts, effects and sizes, and checks their measures, their fonts and what
 * is logged. Each test makes its own stage first, as the scene, the fonts and the log it uses
 * depend on it. Sizes are mostly compared with those of another label, since the exact numbers
 * depend on the font. Tests that spoil a font put their files into the writable folder and make
 * that the resource folder.
 */
#include "engine/files/Files.h"
#include "engine/render/DrawNode.h"
#include "engine/scene/Layer.h"
#include "engine/text/Label.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;

namespace {

constexpr char kFont[] = "fonts/arial.ttf";
constexpr Colour kEvening{24, 44, 92};

Ref<Label> labelAt(Node* parent, const std::string& text, Vec2 position, float fontSize = 24.0f) {
	auto label = Label::create(text, kFont, fontSize);
	label->setPosition(position);
	// The parent keeps the label, so callers may set effects on the returned reference and let it
	// go.
	parent->addChild(label);
	return label;
}

Ref<Scene> eveningScene() {
	auto scene = Scene::create();
	scene->addChild(ColourLayer::create(kEvening));
	Director::get().runScene(scene);
	return scene;
}

} // namespace

/// Ten scripts and every effect, to look at: `labels.png` of the screenshots folder.
TEST(Labels, Gallery) {
	Stage stage;
	const Ref<Scene> scene = eveningScene();
	const std::vector<std::string> scripts = {
		"မြန်မာ ကြောင်", "தமிழ் எழுத்து", "العربية كتاب", "עברית שלום",
		"ภาษาไทย",     "བོད་སྐད་ རྒྱ",    "हिन्दी क्षत्रिय", "አማርኛ",
		"日本語 かな", "한국어",      "Русский",      "සිංහල ක්‍රම"};
	// Four to a row: label 5 goes to column 1 of row 1, at (305, 367).
	for (std::size_t i = 0; i < scripts.size(); ++i)
		labelAt(scene.get(), scripts[i], {110.0f + 195.0f * (i % 4), 415.0f - 48.0f * (i / 4)});

	labelAt(scene.get(), "Outline", {90.0f, 265.0f}, 34.0f)->setOutline({20, 20, 255, 255}, 3.0f);
	labelAt(scene.get(), "Shadow", {250.0f, 265.0f}, 34.0f)->setShadow(kBlack, {3.0f, -3.0f}, 0.0f);
	labelAt(scene.get(), "Soft", {400.0f, 265.0f}, 34.0f)->setShadow(kBlack, {3.0f, -3.0f}, 4.0f);
	labelAt(scene.get(), "Glow", {540.0f, 265.0f}, 34.0f)->setGlow({255, 200, 60});
	labelAt(scene.get(), "Underline", {700.0f, 265.0f}, 34.0f)->setUnderline(true);
	labelAt(scene.get(), "အကြောင်း", {90.0f, 205.0f}, 30.0f)
		->setOutline({20, 20, 255, 100}, 10.0f); // soft, as it is so wide
	labelAt(scene.get(), "Tinted", {250.0f, 205.0f}, 30.0f)->setColour({255, 140, 120});
	const auto turned = labelAt(scene.get(), "Turned", {400.0f, 205.0f}, 30.0f);
	turned->setRotation(-12.0f);
	turned->setTextColour({255, 220, 120});
	labelAt(scene.get(), "Faded", {540.0f, 205.0f}, 30.0f)->setOpacity(110);
	labelAt(scene.get(), "ငှက်", {700.0f, 200.0f}, 60.0f)->setOutline(kBlack, 2.0f);

	const std::string poem = "A child of four finds the way alone";
	for (const bool isCentred : {false, true}) {
		// The frame reaches 80 and 55 units from this centre, just the 160 × 110 of the label's
		// box, so text that leaves its box shows.
		const Vec2 centre(isCentred ? 400.0f : 150.0f, 85.0f);
		auto frame = DrawNode::create();
		frame->drawPolygon(
			{centre + Vec2(-80, -55), centre + Vec2(80, -55), centre + Vec2(80, 55), centre + Vec2(-80, 55)},
			{255, 255, 255, 30});
		scene->addChild(frame);
		const auto label = labelAt(scene.get(), poem, centre, 20.0f);
		label->setBox(160.0f, 110.0f);
		if (isCentred)
			label->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	}
	const auto arabic = labelAt(scene.get(), "يجد الطفل الطريق وحده", {690.0f, 85.0f}, 20.0f);
	arabic->setBox(120.0f, 110.0f);

	EXPECT_GT(stage.screenshot("labels"), 500);
	// The message is built only if the check fails, so front() isn't called on an empty log.
	EXPECT_TRUE(stage.log.empty()) << stage.log.front();
}

TEST(Labels, FindFontsByFileAndByName) {
	Stage stage;
	// The width of one text at one size serves as the mark of a font: equal widths mean that the
	// same font was used.
	const auto widthIn = [](const std::string& font) {
		return Label::create("Tracing", font, 40.0f)->contentSize().width;
	};
	const float usual = widthIn("fonts/arial.ttf");
	EXPECT_EQ(widthIn("Arial"), usual);
	EXPECT_NE(widthIn("fonts/Marker Felt.ttf"), usual);
	EXPECT_TRUE(stage.log.empty());

	EXPECT_EQ(widthIn("fonts/Comic.ttf"), usual);
	EXPECT_EQ(widthIn("fonts/Comic.ttf"), usual);
	EXPECT_EQ(stage.log.size(), 1u) << "a missing font is told once";
	EXPECT_TRUE(stage.hasLogged("fonts/Comic.ttf"));
}

TEST(Labels, AreAsLargeAsTheirTextOrTheirBox) {
	Stage stage;
	const auto label = Label::create("A child of four finds the way", kFont, 20.0f);
	const Size line = label->contentSize();
	EXPECT_GT(line.width, 200.0f);
	EXPECT_GT(line.height, 20.0f);

	label->setOutline(kBlack, 5.0f);
	EXPECT_EQ(label->contentSize(), line) << "effects don't count";
	// A side of 0 is left free: the text wraps at the given width and the height follows from the
	// lines.
	label->setBox(line.width * 0.6f, 0.0f);
	EXPECT_FLOAT_EQ(label->contentSize().width, line.width * 0.6f);
	EXPECT_FLOAT_EQ(label->contentSize().height, line.height * 2.0f) << "two lines";
	// Here the height is fixed, and 15 counts although the line is more than 20 high. Without a
	// width the text stays on one line.
	label->setBox(0.0f, 15.0f);
	EXPECT_EQ(label->contentSize(), Size(line.width, 15.0f));
	label->setBox(0.0f, 0.0f);
	label->setText("A child");
	EXPECT_LT(label->contentSize().width, line.width * 0.5f);
	label->setFontSize(40.0f);
	// One line again, at twice the first font size, so twice as high.
	EXPECT_FLOAT_EQ(label->contentSize().height, line.height * 2.0f);
}

/// Texts of all scripts fit into the same places, also where their fonts ask for room to stack letters.
TEST(Labels, AreEquallyHighInAllScripts) {
	Stage stage;
	const Size latin = Label::create("A", kFont, 40.0f)->contentSize();
	for (const char* letter : {"က", "ཀ", "ക", "க", "あ", "ก", "ث", "ש", "अ", "አ", "ㅏ"}) {
		const auto label = Label::create(letter, kFont, 40.0f);
		EXPECT_NEAR(label->contentSize().height, latin.height, 0.5f) << letter;
		// The drawn part has to reach below 0.4 and above 0.6 of the Latin height, so a letter
		// pushed up or down out of its line fails even if the label's size is right.
		const Rect ink = label->inkRect();
		EXPECT_LT(ink.minY(), latin.height * 0.4f) << letter << " stands above its line";
		EXPECT_GT(ink.maxY(), latin.height * 0.6f) << letter << " hangs below its line";
	}
}

/// Language packs come from outside; whatever they hold has to give a picture.
TEST(Labels, TakeAnyTextAndSize) {
	const std::string lines(3000, '\n');
	const std::string wide(3000, 'W');
	struct Case {
		std::string text;
		float fontSize;
	};
	// The length 3 keeps the zero byte and what follows it, where a plain literal would end. A
	// size that is no number needs its own care, as comparing it with any limit gives false. The
	// long row of W has no space to break at.
	const Case cases[] = {{"", 20.0f},
	                      {"\xff\xfe broken \xe1\x80", 20.0f},
	                      {std::string("a\0b", 3), 20.0f},
	                      {"\xf4\x8f\xbf\xbd no font has this", 20.0f},
	                      {"nothing", 0.0f},
	                      {"less", -5.0f},
	                      {"no number", std::nanf("")},
	                      {"huge", 1e9f},
	                      {lines, 20.0f},
	                      {wide, 20.0f}};
	Stage stage;
	const Ref<Scene> scene = eveningScene();
	for (const Case& c : cases) {
		const auto label = labelAt(scene.get(), c.text, {400.0f, 225.0f}, c.fontSize);
		label->setGlow({255, 200, 60});
		// Also fails for a height that is no number, as that isn't at least 0.
		EXPECT_GE(label->contentSize().height, 0.0f);
	}
	EXPECT_GT(stage.screenshot("odd_labels"), 1);
}

TEST(Labels, TellOfEachDamagedFontInOneLine) {
	Stage stage;
	// Both fonts must be read before the resource folder changes, as afterwards only the copies
	// are found.
	const std::string usual = Files::get().read("fonts/arial.ttf").value();
	const std::string other = Files::get().read("fonts/burmese.ttf").value();
	Files::get().write(stage.writableFolder() + "fonts/arial.ttf", usual);
	// The last tenth is missing, while the other font stays whole and can stand in for it.
	Files::get().write(stage.writableFolder() + "fonts/burmese.ttf", other.substr(0, other.size() * 9 / 10));
	Files::get().setResourceFolder(stage.writableFolder());
	// The damaged font is asked for by file and by name, and both have to lead to the same single
	// line in the log.
	for (const char* font : {"fonts/burmese.ttf", "Burmese", "fonts/arial.ttf"})
		EXPECT_GT(Label::create("Letters", font, 20.0f)->contentSize().width, 0.0f) << font;
	ASSERT_EQ(stage.log.size(), 1u);
	EXPECT_TRUE(stage.hasLogged("burmese.ttf")) << stage.log.front();
}

TEST(Labels, LeaveAGapWithoutFonts) {
	Stage stage;
	// The only font in the new folder can't be read, so there is nothing to fall back on and the
	// label has no size.
	Files::get().write(stage.writableFolder() + "fonts/arial.ttf", "no font");
	Files::get().setResourceFolder(stage.writableFolder());
	const auto label = Label::create("Tracing", kFont, 40.0f);
	EXPECT_EQ(label->contentSize(), Size());
	EXPECT_EQ(stage.log.size(), 2u) << "the broken font, and that there is none";
	eveningScene()->addChild(label);
	stage.screenshot("no_fonts");
}

TEST(Labels, AreSharpInAWindowThatHasGrown) {
	Stage stage;
	const Size small = Director::get().pictureSize();
	const Size large = small * 1.5f;
	const Ref<Scene> scene = eveningScene();
	Director::get().setPictureSize(large);
	stage.draw(); // opens a window that has room for both sizes
	// Made while the picture is large, but first drawn when it is small. If the label kept the
	// letters of that first drawing, they would be stretched by 1.5 in the last one and the
	// pictures would differ.
	labelAt(scene.get(), "a", {400.0f, 225.0f}, 80.0f);
	Director::get().setPictureSize(small);
	stage.draw();
	Director::get().setPictureSize(large);
	const std::vector<std::uint8_t> grown = stage.draw();

	// The same background and label are made anew at the large size, so only the label's past can
	// make a difference.
	scene->removeAllChildren();
	scene->addChild(ColourLayer::create(kEvening));
	labelAt(scene.get(), "a", {400.0f, 225.0f}, 80.0f);
	EXPECT_TRUE(stage.draw() == grown) << "it looks as one that was large from the start";
}
