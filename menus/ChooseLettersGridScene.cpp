/*
 * Shows a greeting near the upper edge and a close button in the lower right corner that ends the
 * app. init adds each of them only if its pictures or font can be had; otherwise tellMissing
 * prints a note and the scene is built without it.
 */
#include "menus/ChooseLettersGridScene.h"

#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "engine/ui/Menu.h"

#include <cstdio>

using namespace engine;

namespace {

constexpr const char* kFont = "fonts/Marker Felt.ttf";

void tellMissing(const char* files) {
	std::printf("Error while loading: %s\n", files);
	std::printf("Depending on how you compiled you might have to add 'Resources/' in front of filenames in "
	            "ChooseLettersGridSceneScene\n");
}

} // namespace

Ref<ChooseLettersGridScene> ChooseLettersGridScene::createScene() {
	auto scene = makeRef<ChooseLettersGridScene>();
	return scene->init() ? scene : nullptr;
}

bool ChooseLettersGridScene::init() {
	if (!Scene::init())
		return false;
	const Rect visible = Director::get().visibleRect();

	const Ref<Menu> menu = Menu::create();
	const Ref<MenuItem> close =
		SpriteMenuItem::create(Sprite::withFile("CloseNormal.png"), Sprite::withFile("CloseSelected.png"),
	                           [this](MenuItem* sender) { menuCloseCallback(sender); });
	// A button without a size could be neither seen nor hit, so it stays out of the menu.
	if (close->contentSize().isEmpty()) {
		tellMissing("'CloseNormal.png' and 'CloseSelected.png'");
	} else {
		const Vec2 half = close->contentSize().centre();
		close->setPosition(visible.maxX() - half.x, visible.minY() + half.y);
		menu->addChild(close);
	}
	menu->setPosition(0.0f, 0.0f);
	addChild(menu, 1);

	// A missing font is no failure: init still returns true, so createScene hands out the scene,
	// just without a greeting.
	if (!Files::get().exists(kFont)) {
		tellMissing("'fonts/Marker Felt.ttf'");
		return true;
	}
	const Ref<Label> greeting = Label::create("Hello World", kFont, 24.0f);
	greeting->setPosition(visible.centre().x, visible.maxY() - greeting->contentSize().height);
	addChild(greeting, 1);
	return true;
}

void ChooseLettersGridScene::menuCloseCallback(MenuItem* /*sender*/) {
	Director::get().end();
}
