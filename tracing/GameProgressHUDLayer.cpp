/*
 * Builds a column of three numbered star buttons over a tinted background and reports taps on
 * them. Laying out makes a holder for each number and wraps it in a menu item; a tap comes back to
 * the layer, which reads the number from the holder and hands it to the delegate.
 */
#include "tracing/GameProgressHUDLayer.h"

#include "engine/core/Log.h"
#include "engine/render/ProgressTimer.h"
#include "engine/scene/Actions.h"
#include "engine/ui/Menu.h"

using namespace engine;

namespace {

constexpr int kMenuZ = 522;
constexpr float kButtonGap = 50.0f;
constexpr float kFillSeconds = 2.0f;
// Indexed by the button's number, so it needs an entry for each button that the loop below makes.
constexpr float kButtonScales[] = {0.2f, 1.0f, 0.6f};

} // namespace

void GameProgressHUDButtonHolder::createCurrentButtonHolder(int buttonNumber) {
	setVisible(true);
	setButtonTag(buttonNumber);
	setFrame("star_filled.png");
	// Read after the frame is set, because the pie and the number are centred in the star.
	const Size size = contentSize();

	const auto pie = ProgressTimer::create(Sprite::withFrame("grid_white_moon.png"));
	pie->setScale(0.2f);
	pie->setMidpoint({0.5f, 0.5f});
	pie->setPosition(size.centre());
	// The second step takes no time, so the pie empties at once and fills anew from zero.
	pie->runAction(repeatForever(sequence({progressTo(kFillSeconds, 100.0f), progressTo(0.0f, 0.0f)})));
	addChild(pie);

	const Ref<Label> number = Label::create(std::to_string(buttonNumber), "Arial", size.height * 0.25f);
	number->setTextColour(kBlack);
	number->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	number->setBox(size.width, size.height);
	number->setPosition(size.centre());
	addChild(number);
}

void GameProgressHUDLayer::createHUDAndlayoutComponenetsForGameProgressHUD() {
	const Size size = contentSize();
	const Ref<Sprite> background = Sprite::withFile("dravel_resources/background.png");
	// Without the picture the buttons still appear, just with nothing behind them.
	if (background->hasPicture()) {
		background->setTexture(background->texture(), {0.0f, 0.0f, size.width, size.height});
		background->setPosition(size.centre());
		background->runAction(tintTo(3.0f, {244, 0, 0}));
		addChild(background, 0);
	}

	std::vector<Ref<MenuItem>> items;
	for (int number = 0; number < 3; ++number) {
		auto holder = makeRef<GameProgressHUDButtonHolder>();
		holder->createCurrentButtonHolder(number);
		// The same holder serves as the normal and the pressed picture, so
		// btnProgressLevelClicked() can get the number from normalImage().
		const auto item = SpriteMenuItem::create(
			holder, holder, [this](MenuItem* sender) { btnProgressLevelClicked(sender); });
		item->setTag(number);
		holder->setScale(kButtonScales[number]);
		items.push_back(item);
	}
	const Ref<Menu> menu = Menu::create(items);
	menu->setPosition(size.centre());
	menu->alignVertically(kButtonGap);
	menu->setAnchor(0.5f, 0.5f);
	addChild(menu, kMenuZ);
}

void GameProgressHUDLayer::btnProgressLevelClicked(MenuItem* sender) {
	// Both casts rely on the layout above, which makes SpriteMenuItems with a holder as their
	// picture. An item of another kind must not use this callback.
	const auto* holder =
		static_cast<GameProgressHUDButtonHolder*>(static_cast<SpriteMenuItem*>(sender)->normalImage());
	log("Clicked Buton level tag %d ", holder->getButtonTag());
	// Without a delegate a tap is just logged.
	if (progressHudDelegate)
		progressHudDelegate->btnProgressLevelMenuSelectedByUser(holder->getButtonTag());
}
