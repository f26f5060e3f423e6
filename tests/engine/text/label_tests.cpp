#include "engine/render/DrawNode.h"
#include "engine/scene/Layer.h"
#include "engine/text/Label.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr char kFont[] = "fonts/arial.ttf";

Ref<Label> labelAt(Node* parent, const std::string& text, Vec2 position, float fontSize = 24.0f) {
	auto label = Label::create(text, kFont, fontSize);
	label->setPosition(position);
	parent->addChild(label);
	return label;
}

Ref<Scene> eveningScene() {
	auto scene = Scene::create();
	scene->addChild(ColourLayer::create({24, 44, 92}));
	Director::get().runScene(scene);
	return scene;
}

} // namespace

/// Ten scripts and every effect, to look at: `labels.png` of the screenshots folder.
TEST(Labels, Gallery) {
	Stage stage;
	const Ref<Scene> scene = eveningScene();
	const std::vector<std::string> scripts = {
		"မြန်မာဘာသာ ကြောင်", "தமிழ் எழுத்து", "العربية كتاب", "עברית שלום", "ภาษาไทย ที่นี่", "བོད་སྐད་ རྒྱ",
		"हिन्दी क्षत्रिय",       "ქართული",       "日本語 ひらがな", "한국어 배우기",  "Русский Ελληνικά", "සිංහල ක්‍රම"};
	for (std::size_t i = 0; i < scripts.size(); ++i)
		labelAt(scene.get(), scripts[i], {110.0f + 195.0f * (i % 4), 415.0f - 48.0f * (i / 4)});

	labelAt(scene.get(), "Outline", {90.0f, 265.0f}, 34.0f)->setOutline({20, 20, 255, 255}, 3.0f);
	labelAt(scene.get(), "Shadow", {250.0f, 265.0f}, 34.0f)->setShadow(kBlack, {3.0f, -3.0f}, 0.0f);
	labelAt(scene.get(), "Soft", {400.0f, 265.0f}, 34.0f)->setShadow(kBlack, {3.0f, -3.0f}, 4.0f);
	labelAt(scene.get(), "Glow", {540.0f, 265.0f}, 34.0f)->setGlow({255, 200, 60});
	labelAt(scene.get(), "Underline", {700.0f, 265.0f}, 34.0f)->setUnderline(true);
	labelAt(scene.get(), "အကြောင်း", {90.0f, 205.0f}, 30.0f)->setOutline({20, 20, 255, 100}, 10.0f);
	labelAt(scene.get(), "Tinted", {250.0f, 205.0f}, 30.0f)->setColour({255, 140, 120});
	const auto turned = labelAt(scene.get(), "Turned", {400.0f, 205.0f}, 30.0f);
	turned->setRotation(-12.0f);
	turned->setTextColour({255, 220, 120});
	labelAt(scene.get(), "Faded", {540.0f, 205.0f}, 30.0f)->setOpacity(110);
	labelAt(scene.get(), "ငှက်", {700.0f, 200.0f}, 60.0f)->setOutline(kBlack, 2.0f);

	const std::string poem = "A child of four finds the way alone";
	const HorizontalAlignment alignments[] = {HorizontalAlignment::Left, HorizontalAlignment::Centre,
	                                          HorizontalAlignment::Right};
	for (int i = 0; i < 3; ++i) {
		const Vec2 centre(115.0f + 190.0f * static_cast<float>(i), 85.0f);
		auto frame = DrawNode::create();
		frame->drawPolygon({centre + Vec2(-80, -55), centre + Vec2(80, -55), centre + Vec2(80, 55), centre + Vec2(-80, 55)},
		                   {255, 255, 255, 30});
		scene->addChild(frame);
		const auto label = labelAt(scene.get(), poem, centre, 20.0f);
		label->setBox(160.0f, 110.0f);
		label->setAlignment(alignments[i], static_cast<VerticalAlignment>(i));
	}
	const auto arabic = labelAt(scene.get(), "يجد الطفل الطريق وحده", {690.0f, 85.0f}, 20.0f);
	arabic->setBox(120.0f, 110.0f);

	EXPECT_GT(stage.screenshot("labels"), 500);
	EXPECT_TRUE(stage.log.empty()) << stage.log.front();
}
