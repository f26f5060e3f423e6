#include "engine/ui/ListView.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "menus/LanguageGridSelectionScene.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr const char* kLongName = "Letters with quite a long name";

/// Something on the screen that nothing else may cover.
struct Thing {
	const Node* node;
	std::string name;
	Rect place;
};

bool isBelow(const Node* node, const Node* ancestor) {
	while (node && node != ancestor)
		node = node->parent();
	return node;
}

/// Where a text shows: boxes are wider, and hold it at the top of their middle.
Rect placeOfText(const Label& label) {
	const Ref<Label> line = Label::create("", "", 0.0f);
	line->copyTextFrom(label);
	line->setBox(0.0f, 0.0f);
	const Size box = label.contentSize();
	const Size text(std::min(line->contentSize().width, box.width), line->contentSize().height);
	return {(box.width - text.width) * 0.5f, box.height - text.height, text.width, text.height};
}

Rect inWorld(const Node& node, const Rect& place) {
	const Vec2 a = node.toWorldSpace(place.origin);
	const Vec2 b = node.toWorldSpace({place.maxX(), place.maxY()});
	return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

/// Buttons, lists, texts and page dots, without what a list holds.
void collect(Node* node, std::vector<Thing>& things) {
	if (!node->isVisible())
		return;
	node->stopAllActions(); // wobbling would blur the places
	node->setRotation(0.0f);
	const auto add = [&](const std::string& name, const Rect& place) {
		const Rect inTheWorld = inWorld(*node, place);
		if (inTheWorld.intersects(Director::get().visibleRect()))
			things.push_back({node, name, inTheWorld});
	};
	const Rect whole({}, node->contentSize());
	if (dynamic_cast<ListView*>(node)) {
		add("list", whole);
		return;
	}
	if (const auto* label = dynamic_cast<Label*>(node); label && !label->text().empty())
		add(label->text(), placeOfText(*label));
	else if (dynamic_cast<MenuItem*>(node))
		add("button " + std::to_string(node->tag()), whole);
	else if (dynamic_cast<PageControl*>(node))
		for (const Ref<Node>& dot : node->children())
			add("dot", dot->boundingBox());
	for (const Ref<Node>& child : node->children())
		collect(child.get(), things);
}

void expectNoOverlaps(Node* screen) {
	std::vector<Thing> things;
	collect(screen, things);
	EXPECT_GT(things.size(), 4u);
	const Rect visible = Director::get().visibleRect();
	for (std::size_t i = 0; i < things.size(); ++i) {
		const Rect& place = things[i].place;
		EXPECT_TRUE(visible.contains(place.origin) && visible.contains({place.maxX(), place.maxY()}))
			<< things[i].name << " reaches beyond the screen";
		for (std::size_t j = 0; j < i; ++j)
			EXPECT_TRUE(isBelow(things[i].node, things[j].node) || !place.intersects(things[j].place))
				<< things[i].name << " lies over " << things[j].name;
	}
}

class Layout : public testing::TestWithParam<Device> {
protected:
	Layout() : game(GetParam()) {}

	void check(const std::string& name, const Ref<Scene>& scene) {
		SCOPED_TRACE(name);
		Director::get().runScene(scene);
		game.stage.run(0.5f);
		EXPECT_GT(game.stage.screenshot("menus/" + name + "_" + GetParam().name), kFewColours);
		expectNoOverlaps(scene.get());
	}

	Game game;
};

} // namespace

TEST_P(Layout, NothingLiesOverAnythingElse) {
	LocalizationManager* languages = LocalizationManager::getInstance();
	check("home", GameHomeAutomatedScene::createScene());
	check("letters", GameLevelSelectScene::createScene());
	languages->languages.front()->isLeftToRight = false;
	check("home_rtl", GameHomeAutomatedScene::createScene());
	check("letters_rtl", GameLevelSelectScene::createScene());

	addLanguages({{"en", "English", "English"},
	              {"ta", "Tamil", "தமிழ்"},
	              {"hi", "Hindi", "हिन्दी"},
	              {"id", "Indonesian", "Bahasa Indonesia"},
	              {"ja", "Japanese", "日本語"}});
	check("home_many", GameHomeAutomatedScene::createScene());
	check("languages", LanguageGridSelectionScene::createScene());
}

TEST_P(Layout, LongNamesFit) {
	const std::string pack = std::string("{\"language_categories\":{\"a\":\"") + kLongName +
	                         "\",\"b\":\"B\"},\"a\":[{\"letter\":\"B\"}],\"b\":[]}";
	LocalizationManager* languages = LocalizationManager::getInstance();
	const std::string code = languages->getCurrentTracingLanguageKey();
	Files::get().write(game.stage.writableFolder() + code + ".json", pack);
	languages->updateJsonDocuemtForSelectedLangauge(code);
	languages->setCurrentLanguageSelectedCategory("a");
	check("home_long", GameHomeAutomatedScene::createScene());
	check("letters_long", GameLevelSelectScene::createScene());
}

INSTANTIATE_TEST_SUITE_P(Devices, Layout, testing::Values(kPhone, kTablet, kSmallWindow),
                         [](const auto& device) { return std::string(device.param.name); });
