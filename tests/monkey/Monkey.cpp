#include "tests/monkey/Monkey.h"

#include "app/LocalizationManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/ui/MenuItem.h"
#include "engine/ui/Widget.h"
#include "menus/GameHomeAutomatedScene.h"
#include "menus/GameLevelSelectScene.h"
#include "tests/monkey/HiddenScreens.h"
#include "tracing/LetterTracingScene.h"
#include "widgets/PopupLayer.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float kFrame = 1.0f / 60.0f; // seconds
constexpr float kTransition = 1.1f;    // seconds
constexpr int kNo = 2;                 // the tag of the popup's button that keeps the game open

template <typename T>
void collect(Node* root, std::vector<T*>& found) {
	if (T* node = dynamic_cast<T*>(root))
		found.push_back(node);
	for (const Ref<Node>& child : root->children())
		collect(child.get(), found);
}

/// All nodes of a kind on the running screen.
template <typename T>
std::vector<T*> all() {
	std::vector<T*> found;
	if (Scene* scene = Director::get().runningScene())
		collect(scene, found);
	return found;
}

template <typename T>
bool shows() {
	Scene* scene = Director::get().runningScene();
	const auto isOne = [](const Ref<Node>& node) { return dynamic_cast<T*>(node.get()) != nullptr; };
	return scene && (isOne(scene) || std::ranges::any_of(scene->children(), isOne));
}

Vec2 middleOf(const Node* node) {
	return node->toWorldSpace(node->contentSize().centre());
}

bool isWithinReach(const Node* node) {
	return node->isVisibleInTree() && Director::get().visibleRect().contains(middleOf(node));
}

std::string nameOfScreen() {
	return shows<GameHomeAutomatedScene>() ? "home"
	       : shows<GameLevelSelectScene>() ? "letter grid"
	       : shows<LetterTracingScene>()   ? "tracing"
	                                       : Director::get().runningScene()->name();
}

const HiddenScreen* currentHiddenScreen() {
	const auto found = std::ranges::find(hiddenScreens, nameOfScreen(), &HiddenScreen::name);
	return found == hiddenScreens.end() ? nullptr : &*found;
}

/// The letter that a finger can trace at this moment; null when there is none.
TracingLetterSpriteHolder* letterToTrace() {
	for (TracingLetterSpriteHolder* letter : all<TracingLetterSpriteHolder>()) {
		const TracingLetterLevel level = letter->getTracingLevel();
		if ((level == TracingLevelGuided || level == TracingLevelBlind) && letter->isVisible() &&
		    letter->hasStrokes() && !letter->isLetterTracingFinished())
			return letter;
	}
	return nullptr;
}

/// The popup's "No", or else a button by itself in an upper corner: to the left from a letter, to the right
/// from a grid, the other way round where one writes from right to left.
MenuItem* buttonTowardsHome() {
	if (const std::vector<PopupLayer*> popups = all<PopupLayer>(); !popups.empty())
		return static_cast<MenuItem*>(popups.front()->getMenuButton()->childWithTag(kNo));
	std::vector<MenuItem*> buttons = all<MenuItem>();
	std::erase_if(buttons, [](const MenuItem* button) {
		return button->parent()->children().size() != 1 || !isWithinReach(button);
	});
	const LanguageModal* language =
		LocalizationManager::getInstance()->getCurrentSelectedLangaugeValueModal();
	const bool isMirrored = !currentHiddenScreen() && language && !language->isLeftToRight;
	const Rect visible = Director::get().visibleRect();
	const Vec2 corner(shows<LetterTracingScene>() != isMirrored ? visible.minX() : visible.maxX(),
	                  visible.maxY());
	const auto nearest = std::ranges::min_element(
		buttons, {}, [corner](const Node* button) { return middleOf(button).distanceTo(corner); });
	return nearest == buttons.end() ? nullptr : *nearest;
}

/// Lines that speak of something missing, damaged or failed, but for the server that one hidden screen looks
/// for in vain.
bool isComplaint(const std::string& line) {
	if (line.starts_with("The assets' ") && line.find("can't be fetched") != std::string::npos)
		return false;
	constexpr const char* kWords[] = {"missing",    "damaged", "can't", "no strokes",
	                                  "No Memeber", "rror",    "ailed"};
	return std::ranges::any_of(kWords,
	                           [&line](const char* word) { return line.find(word) != std::string::npos; });
}

} // namespace

Monkey::Monkey(Stage& stage, Application& application, unsigned seed, bool looks)
	: stage_(stage), application_(application), random_(seed), looks_(looks) {}

void Monkey::play() {
	lookAround();
	if (Director::get().hasEnded())
		return startAgain();
	if (letterToTrace() ? happens(50) : shows<LetterTracingScene>() && happens(20))
		return traceLetter();

	const int choice = pick(1, 100);
	if (choice <= 35)
		tapSomethingToPress();
	else if (choice <= 50)
		touch({{pickPoint()}});
	else if (choice <= 65)
		touch({swipe()});
	else if (choice <= 75)
		touch({swipe(), {pickPoint()}, swipe(), Path(static_cast<std::size_t>(pick(1, 100)), pickPoint())});
	else if (choice <= 90)
		rest(pick(0.0f, 3.0f));
	else if (choice <= 96)
		beInterrupted();
	else
		openHiddenScreen();
}

/// Sometimes a little outside of the screen, where a finger on its edge may be.
Vec2 Monkey::pickPoint() {
	const Rect visible = Director::get().visibleRect();
	return {pick(visible.minX() - 5.0f, visible.maxX() + 5.0f),
	        pick(visible.minY() - 5.0f, visible.maxY() + 5.0f)};
}

// Time.

/// One frame, now and then one that was long in coming.
void Monkey::step() {
	const float frame = happens(1) ? pick(0.0f, 0.25f) : kFrame;
	if (!Director::get().isPaused())
		seconds_ += static_cast<double>(frame);
	Director::get().step(frame);
	if (!looks_ || seconds_ < nextPicture_)
		return;
	stage_.draw();
	nextPicture_ = seconds_ + static_cast<double>(pick(0.0f, 10.0f));
}

void Monkey::rest(float seconds) {
	for (const double end = seconds_ + static_cast<double>(seconds); seconds_ < end;)
		step();
}

void Monkey::beInterrupted() {
	if (happens(50))
		EventDispatcher::get().touchBegan(0, pickPoint());
	application_.enterBackground();
	touch({{pickPoint()}});
	application_.enterForeground();
	EventDispatcher::get().touchEnded(0, pickPoint());
}

// Hands.

/// All fingers come down at once and leave when their paths end. Now and then the system takes one away.
void Monkey::touch(const std::vector<Path>& fingers) {
	EventDispatcher& touches = EventDispatcher::get();
	std::size_t end = 0;
	for (const Path& path : fingers)
		end = std::max(end, path.size());
	for (std::size_t moment = 0; moment <= end; ++moment) {
		for (std::size_t i = 0; i < fingers.size(); ++i) {
			const int finger = static_cast<int>(i);
			const Path& path = fingers[i];
			if (path.empty() || moment > path.size())
				continue;
			if (moment == 0)
				touches.touchBegan(finger, path.front());
			else if (moment < path.size())
				touches.touchMoved(finger, path[moment]);
			else if (happens(5))
				touches.touchCancelled(finger);
			else
				touches.touchEnded(finger, path.back());
		}
		step();
	}
}

Monkey::Path Monkey::swipe() {
	const Vec2 from = pickPoint();
	const Vec2 to = pickPoint();
	const int steps = pick(2, 40);
	Path path;
	for (int i = 0; i <= steps; ++i)
		path.push_back(from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
	return path;
}

void Monkey::tapSomethingToPress() {
	std::vector<Node*> things;
	for (MenuItem* item : all<MenuItem>())
		things.push_back(item);
	for (Widget* widget : all<Widget>())
		things.push_back(widget);
	std::erase_if(things, [](const Node* thing) { return !isWithinReach(thing); });
	if (things.empty())
		return step();
	const Vec2 point =
		middleOf(things[static_cast<std::size_t>(pick(0, static_cast<int>(things.size()) - 1))]);
	for (int taps = happens(20) ? 3 : 1; taps > 0; --taps)
		touch({{point}});
}

/// Waits until the letter can be traced, follows its strokes, and stays for the show.
void Monkey::traceLetter() {
	constexpr int kPatience = 200; // strokes and moments of waiting
	for (int i = 0; i < kPatience && shows<LetterTracingScene>() && !happens(1); ++i) {
		TracingLetterSpriteHolder* letter = letterToTrace();
		if (letter)
			touch({pathAlong(*letter, *letter->getCurrentTracingLineObj())});
		else
			rest(0.1f);
	}
}

/// A child's finger skips dots and strays a little.
Monkey::Path Monkey::pathAlong(const TracingLetterSpriteHolder& letter, const CurrentTracingLine& line) {
	Path path;
	const auto& dots = line.traceDots;
	for (std::size_t i = static_cast<std::size_t>(line.currentDotIndex); i < dots.size();
	     i += static_cast<std::size_t>(pick(1, 5)))
		path.push_back(letter.toWorldSpace(dots[i]->point) + Vec2(pick(-8.0f, 8.0f), pick(-8.0f, 8.0f)));
	return path;
}

// From screen to screen.

/// Takes note of the screen and of what was logged and heard since the last look.
void Monkey::lookAround() {
	if (const Scene* screen = Director::get().runningScene(); screen != lastScreen_) {
		lastScreen_ = screen;
		++met_[nameOfScreen()];
	}
	if (stage_.countOfSound("sucess_letter_tracing.mp3") > 0)
		++met_["a letter's show"];
	std::ranges::copy_if(stage_.takeLog(), std::inserter(complaints_, complaints_.end()), isComplaint);
	stage_.sounds.clear();
}

void Monkey::openHiddenScreen() {
	if (Director::get().isInTransition())
		return;
	const HiddenScreen& screen =
		hiddenScreens[static_cast<std::size_t>(pick(0, static_cast<int>(hiddenScreens.size()) - 1))];
	const Ref<Scene> scene = screen.create();
	scene->setName(screen.name);
	Director::get().replaceScene(scene, static_cast<Transition>(pick(0, 3)), pick(0.0f, 1.0f));
}

void Monkey::startAgain() {
	Director::get().shutDown();
	application_.launch();
	++met_["start"];
}

bool Monkey::goHome() {
	application_.enterForeground();
	for (int tries = 0; tries < 10; ++tries) {
		if (Director::get().hasEnded())
			startAgain();
		rest(kTransition);
		lookAround();
		if (shows<GameHomeAutomatedScene>() && !shows<PopupLayer>())
			return true;
		const HiddenScreen* hidden = currentHiddenScreen();
		if (hidden && !hidden->hasHomeButton)
			Director::get().replaceScene(GameHomeAutomatedScene::createScene(), Transition::Fade, 1.0f);
		else if (const MenuItem* button = buttonTowardsHome())
			touch({{middleOf(button)}});
	}
	return false;
}
