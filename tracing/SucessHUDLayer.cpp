#include "tracing/SucessHUDLayer.h"

#include "app/GameManager.h"
#include "app/GameSoundManager.h"
#include "app/LocalizationManager.h"
#include "app/Scenery.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "tracing/LetterTracingScene.h"
#include "tracing/LettersManagerSingleton.h"
#include "tracing/ScreenPlaces.h"
#include "tracing/TracingLetterSpriteHolder.h"

#include <cmath>

using namespace engine;

namespace {

constexpr float kSlideSeconds = 0.1f;
constexpr float kTransitionSeconds = 1.0f;
constexpr int kMenuZOrder = 522;
constexpr float kEdgeGap = 3.0f; // units from the screen's edge to the bottom menu and all texts
constexpr float kSideMenuGap = 50.0f;
constexpr float kPenReach = 10.0f;  // units that a letter's ink may reach beyond its picture's edge
constexpr float kCaptionGap = 4.0f; // units between the letter and a text beside it
constexpr float kReplayScale = 1.3f;
constexpr float kSideMenuTopGap = 6.0f; // units between the side menu and the button in the corner above it
// The round room within the replay button's arrow, in shares of the picture's size.
constexpr float kReplayRoom = 0.52f;
constexpr Vec2 kReplayRoomCentre{0.5f, 0.51f};
constexpr float kBottomMenuGap = 20.0f;
constexpr float kNeighbourGap = 60.0f; // at least, or the two letters read as one word
constexpr int kSideBackgroundOpacity = 20;
constexpr int kBottomBackgroundOpacity = 50;
constexpr float kArrowSwing = 20.0f; // units that the next letter's arrow moves to and fro

/// The game's background as a faint pane as large as the layer. It shows the very part that lies behind it,
/// so that no edge is seen.
Ref<Sprite> addPane(Layer* layer, int opacity) {
	Ref<Sprite> pane = scenery::background();
	if (pane) {
		const Vec2 lowerLeft = pane->toNodeSpace(layer->toWorldSpace({}));
		const Size part = layer->contentSize() / pane->scaleX();
		const float top = pane->contentSize().height - lowerLeft.y - part.height;
		pane->setTexture(pane->texture(), {{lowerLeft.x, top}, part});
		pane->setScale(1.0f);
		pane->setAnchor(0.5f, 0.5f);
	} else {
		pane = Sprite::create();
	}
	pane->setContentSize(layer->contentSize());
	pane->setPosition(layer->contentSize().centre());
	pane->setOpacity(opacity);
	layer->addChild(pane, 0);
	return pane;
}

Ref<Label> whiteText(const std::string& text, float fontSize) {
	const Ref<Label> label = Label::create(text, "Arial", fontSize);
	label->setTextColour(kWhite);
	label->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	return label;
}

/// Centres what is seen of a text, marks included, and shrinks it if it has to.
void fitIntoCircle(Label* label, Vec2 centre, float diameter) {
	const Rect ink = label->inkRect();
	const float scale = std::min(diameter / std::hypot(ink.size.width, ink.size.height), 1.0f);
	label->setScale(scale);
	label->setPosition(centre - (ink.centre() - label->contentSize().centre()) * scale);
}

/// The middle of the side menu's buttons: in line with the one above them, or on a narrow screen a little
/// further out, where the widest letter leaves them whole.
float sideMenuMiddle() {
	const float halfButton = 0.5f * kReplayScale * Sprite::withFrame("btn_replay.png")->contentSize().width;
	return std::max(cornerButton(false).centre().x, widestLetterEdge() + kPenReach + halfButton);
}

// Everything has a place of its own, and leaves it only when the letter's strokes reach there.

using Letter = TracingLetterSpriteHolder;

/// What one step changes.
struct Way {
	Vec2 move;           // units
	float shrink = 0.0f; // share of the thing's size
};
constexpr Vec2 kDown{0.0f, -1.0f};
constexpr float kShrink = 0.015f;

/// Takes the fewest steps, in one of these ways, that bring the thing's ink into the room and clear of the
/// letter. False, and it stays where it is, when no way leads there.
bool makeRoom(Node* thing, const Rect& ink, const Rect& room, const Letter& letter,
              std::initializer_list<Way> ways) {
	constexpr int kMostSteps = 60;
	const Vec2 place = thing->position();
	const float scale = thing->scaleX();
	for (int steps = 0; steps <= kMostSteps; ++steps)
		for (const Way& way : ways) {
			thing->setPosition(place + way.move * static_cast<float>(steps));
			thing->setScale(scale * (1.0f - way.shrink * static_cast<float>(steps)));
			const Vec2 low = thing->toWorldSpace(ink.origin);
			const Vec2 high = thing->toWorldSpace({ink.maxX(), ink.maxY()});
			if (room.contains(low) && room.contains(high) && !letter.reachesInto(Rect::between(low, high)))
				return true;
		}
	thing->setPosition(place);
	thing->setScale(scale);
	return false;
}

/// The screen without its rim, and without so much at either side.
Rect roomOnScreen(float sides = kEdgeGap) {
	const Rect visible = Director::get().visibleRect();
	return {visible.minX() + sides, visible.minY() + kEdgeGap, visible.size.width - 2.0f * sides,
	        visible.size.height - 2.0f * kEdgeGap};
}

/// Hangs a caption below a button's picture, `drop` picture heights under its lower edge, or further down
/// when its marks need the room.
void addCaption(Sprite* picture, const std::string& text, float fontSize, float drop) {
	const Ref<Label> caption = whiteText(text, fontSize);
	const Size size = picture->contentSize();
	caption->setAnchor(0.5f, 0.0f);
	caption->setPosition(size.width * 0.5f, std::min(-size.height * drop, -caption->inkRect().maxY()));
	picture->addChild(caption);
}

/// All texts that are seen in the side menu shrink, and move outwards if that is the shorter way.
void moveCaptionsClear(Node* node, const Letter& letter) {
	if (!node->isVisible())
		return;
	if (const auto* text = dynamic_cast<Label*>(node)) {
		const Rect ink = text->inkRect();
		const Rect withGap(ink.minX() - kCaptionGap, ink.minY(), ink.size.width + kCaptionGap,
		                   ink.size.height);
		makeRoom(node, withGap, roomOnScreen(), letter,
		         {{{}, kShrink}, {{0.5f, 0.0f}, kShrink}, {{1.0f, 0.0f}, kShrink}});
	}
	for (const Ref<Node>& child : node->children())
		moveCaptionsClear(child.get(), letter);
}

// The side menu's buttons. Their texts grow with the menu's width.

/// Says the letter; its reading stands below.
Ref<MenuItem> speakerItem(const std::string& reading, float menuWidth, MenuItem::Callback callback) {
	const Ref<Sprite> speaker = Sprite::withFrame("btn_sound_on.png");
	addCaption(speaker.get(), reading, 0.25f * menuWidth, 0.5f);
	return SpriteMenuItem::create(speaker, Sprite::withFrame("btn_sound_on_pres.png"), std::move(callback));
}

Ref<MenuItem> blindModeItem(float menuWidth, MenuItem::Callback callback) {
	const Ref<Sprite> on = Sprite::withFrame("btn_blind_mode_on.png");
	addCaption(on.get(), "Blind Mode - ON", 0.13f * menuWidth, 0.5f);
	const Ref<Sprite> off = Sprite::withFrame("btn_blind_mode_off.png");
	addCaption(off.get(), "Blind Mode - OFF", 0.13f * menuWidth, 1.0f);
	const Ref<Sprite> offPressed = Sprite::withFrame("btn_blind_mode_off.png");
	off->runAction(tintBy(1.0f, 123, 123, 123));
	offPressed->runAction(tintBy(1.0f, 123, 123, 123));
	const auto item =
		ToggleMenuItem::create({SpriteMenuItem::create(on, Sprite::withFrame("btn_blind_mode_on.png"), {}),
	                            SpriteMenuItem::create(off, offPressed, {})},
	                           std::move(callback));
	item->setSelectedIndex(GameManager::getInstance()->isBlindModeEnabled() ? 0 : 1);
	return item;
}

/// Starts the letter anew, which stands within the arrow.
Ref<MenuItem> replayItem(const std::string& letter, float menuWidth, MenuItem::Callback callback) {
	const Ref<Sprite> again = Sprite::withFrame("btn_replay.png");
	const Size size = again->contentSize();
	again->setScale(kReplayScale);
	const Ref<Label> label = whiteText(letter, 0.2f * menuWidth);
	fitIntoCircle(label.get(), {kReplayRoomCentre.x * size.width, kReplayRoomCentre.y * size.height},
	              kReplayRoom * size.width);
	again->addChild(label);
	return SpriteMenuItem::create(again, Sprite::withFrame("btn_replay.png"), std::move(callback));
}

void openTracingScreen(Transition transition) {
	Director::get().replaceScene(LetterTracingScene::createScene(), transition, kTransitionSeconds);
}

void openNeighbour(int step, Transition transition) {
	LettersManagerSingleton* letters = LettersManagerSingleton::getInstance();
	if (letters->selectLetter(letters->getCurrentLetterPosition() + step))
		openTracingScreen(transition);
}

struct NeighbourMenu {
	std::string letter;
	MenuItem::Callback callback;
	bool onTheLeft;
	bool arrowSwings;
};

/// Places a row of an arrow and a letter in the bottom menu. On a low screen it is smaller and lower, as most
/// letters leave it room there; on a narrow one it keeps to its half, so that the two rows are clear of each
/// other.
void placeInBottomMenu(Menu* row, bool onTheLeft, Size menu, Size button, float rowWidth) {
	const float half = 0.5f * (menu.width - kNeighbourGap);
	const float scale = std::min({(lowestInk() - 2.0f * kEdgeGap) / button.height, half / rowWidth, 1.0f});
	const float inset = std::min(3.0f * button.width, half - 0.5f * rowWidth * scale);
	const float y = std::min(0.5f * menu.height, lowestInk() - kEdgeGap - 0.5f * button.height * scale);
	row->setAnchor(0.0f, 0.0f); // it shrinks about its place
	row->setScale(scale);
	row->setPosition(onTheLeft ? inset : menu.width - inset, y);
}

/// Below the letter, or on a low screen beside it, as far as the side menu leaves room.
void moveRowClear(Menu* row, const Rect& wayOfArrow, Vec2 outwards, const Letter& letter) {
	const float sideMenu = Director::get().visibleRect().maxX() - widestLetterEdge();
	makeRoom(row, wayOfArrow, roomOnScreen(), letter, {{kDown}}) ||
		makeRoom(row, wayOfArrow, roomOnScreen(sideMenu), letter, {{outwards}}) ||
		makeRoom(row, wayOfArrow, roomOnScreen(), letter, {{kDown, kShrink}});
}

/// Between the letter and the screen's edge.
void moveTextClear(LabelMenuItem* text, const Letter& letter) {
	const Rect ink = text->label()->inkRect();
	makeRoom(text, ink, roomOnScreen(), letter, {{kDown}, {-kDown}}) ||
		makeRoom(text, ink, roomOnScreen(), letter,
	             {{{}, kShrink}, {kDown * 0.25f, kShrink}, {kDown * 0.5f, kShrink}});
}

/// An arrow and the neighbour's letter, the arrow outermost.
Menu* addNeighbourMenu(Sprite* background, const NeighbourMenu& neighbour, const Letter& letter) {
	const Ref<Sprite> arrowPicture = Sprite::withFrame("btn_back_home.png");
	const Ref<Sprite> pressed = Sprite::withFrame("btn_back_home_press.png");
	arrowPicture->setFlippedX(!neighbour.onTheLeft);
	pressed->setFlippedX(!neighbour.onTheLeft);
	const Ref<MenuItem> arrow = SpriteMenuItem::create(arrowPicture, pressed, neighbour.callback);
	const Size area = background->contentSize();
	const Ref<LabelMenuItem> text =
		LabelMenuItem::create(whiteText(neighbour.letter, area.height * 0.5f), neighbour.callback);

	const Ref<Menu> menu = neighbour.onTheLeft ? Menu::create({arrow, text}) : Menu::create({text, arrow});
	const Size button = arrowPicture->contentSize();
	placeInBottomMenu(menu.get(), neighbour.onTheLeft, area, button,
	                  button.width + kBottomMenuGap + text->contentSize().width);
	menu->alignHorizontally(kBottomMenuGap);
	background->addChild(menu, kMenuZOrder);

	const Vec2 outwards{neighbour.onTheLeft ? -1.0f : 1.0f, 0.0f};
	const float swing = neighbour.arrowSwings ? kArrowSwing : 0.0f;
	Rect wayOfArrow = arrow->boundingBox();
	wayOfArrow.origin.x -= neighbour.onTheLeft ? swing : 0.0f;
	wayOfArrow.size.width += swing;
	moveRowClear(menu.get(), wayOfArrow, outwards, letter);
	moveTextClear(text.get(), letter);

	if (neighbour.arrowSwings)
		arrow->runAction(
			repeatForever(sequence({moveBy(1.0f, outwards * swing), moveBy(1.0f, outwards * -swing)})));
	return menu.get();
}

} // namespace

Ref<SucessHUDLayer> SucessHUDLayer::create(const TracingLetterSpriteHolder& letter) {
	auto layer = makeRef<SucessHUDLayer>(letter);
	return layer->init() ? layer : nullptr;
}

void SucessHUDLayer::toggleControlMenuItems(bool hide, DirectionToHide direction) {
	stopAllActions();
	menuItemsHidden = hide;
	for (Menu* menu : menus)
		menu->setEnabled(!hide);
	const float visibleWidth = Director::get().visibleRect().size.width;
	Vec2 target;
	if (direction == HideVertically)
		target = {position().x, hide ? -std::trunc(contentSize().height) : 0.0f};
	else if (direction == HideHorizontally)
		target = {std::trunc(hide ? visibleWidth + 2.0f * contentSize().width : visibleWidth), position().y};
	runAction(moveTo(kSlideSeconds, target));
}

void SucessHUDLayer::layoutButtonComponenetsForSideMenu() {
	const LetterModal* letter = GameManager::getInstance()->getSelectedLetterModal();
	const float width = contentSize().width;
	const Ref<MenuItem> pronounce =
		speakerItem(letter ? letter->pronounciation : "", width,
	                [this](MenuItem* sender) { btnPrononunceLetterCallBack(sender); });
	const Ref<MenuItem> blindMode =
		blindModeItem(width, [this](MenuItem* sender) { btnToggleBlindModeCallBack(sender); });
	const Ref<MenuItem> replay = replayItem(letter ? letter->letter : "", width, [this](MenuItem* sender) {
		btnReplayCurrentLetterCallBack(sender);
	});

	const Ref<Menu> menu = Menu::create({pronounce, blindMode, replay});
	menu->alignVertically(kSideMenuGap);
	addPane(this, kSideBackgroundOpacity)->addChild(menu, kMenuZOrder);
	menus.push_back(menu.get());
	const Vec2 below = toNodeSpace({sideMenuMiddle(), cornerButton(false).minY() - kSideMenuTopGap});
	menu->setPosition(below.x,
	                  std::min(0.5f * contentSize().height, below.y - pronounce->boundingBox().maxY()));
	moveCaptionsClear(menu.get(), letterOnScreen);
}

void SucessHUDLayer::layoutComponenetsForBottomLettersMenu() {
	const Ref<Sprite> background = addPane(this, kBottomBackgroundOpacity);
	const LanguageModal* language =
		LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	if (!language || language->isLeftToRight)
		layoutMenuForLeftToRight(background.get());
	else
		layoutMenuForRightToLeft(background.get());
}

void SucessHUDLayer::layoutMenuForLeftToRight(Sprite* background) {
	addNeighbour(background, false, true);
	addNeighbour(background, true, false);
}

void SucessHUDLayer::layoutMenuForRightToLeft(Sprite* background) {
	addNeighbour(background, true, true);
	addNeighbour(background, false, false);
}

void SucessHUDLayer::addNeighbour(Sprite* background, bool isNext, bool onTheLeft) {
	LettersManagerSingleton* letters = LettersManagerSingleton::getInstance();
	if (isNext ? !letters->hasNextLetter() : !letters->hasPreviousLetter())
		return;
	const std::string letter =
		isNext ? letters->getLetterTracingPageNextLetter() : letters->getLetterTracingPagePreviousLetter();
	const auto open = [this, isNext](MenuItem* sender) {
		isNext ? btnRightCallBack(sender) : btnLeftCallBack(sender);
	};
	menus.push_back(addNeighbourMenu(background, {letter, open, onTheLeft, isNext}, letterOnScreen));
}

void SucessHUDLayer::btnPrononunceLetterCallBack(MenuItem* /*sender*/) {
	const LetterModal* letter = GameManager::getInstance()->getSelectedLetterModal();
	if (letter && !letter->sound.empty())
		GameSoundManager::getInstance()->playLetterSound(letter->sound);
}

void SucessHUDLayer::btnToggleBlindModeCallBack(MenuItem* /*sender*/) {
	GameManager::getInstance()->toggleBlindMode();
	openTracingScreen(Transition::Fade);
}

void SucessHUDLayer::btnReplayCurrentLetterCallBack(MenuItem* /*sender*/) {
	// A stored level that the category doesn't have leaves the letter that is on the screen.
	LettersManagerSingleton::getInstance()->selectLetter(GameManager::getInstance()->getUserCurrentLevel());
	openTracingScreen(Transition::SplitRows);
}

void SucessHUDLayer::btnLeftCallBack(MenuItem* /*sender*/) {
	openNeighbour(-1, Transition::PageTurnBackward);
}

void SucessHUDLayer::btnRightCallBack(MenuItem* /*sender*/) {
	openNeighbour(1, Transition::PageTurnForward);
}

void SucessHUDLayer::updateScore(int /*score*/) {
	if (scoreLabel)
		scoreLabel->setText("555");
}
