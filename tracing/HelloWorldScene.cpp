/*
 * Tries out two effects on top of a bare title scene. eraseFeature() nests two clipping nodes so
 * that sprites added to holeNode cut holes into a picture. addLetter() builds a faint letter, a
 * marker that circles its path with a streak behind it, and smoke dots that a finger clears in
 * order. touchesMoved() serves both: it cuts a hole, then checks the dots, and does neither until
 * eraseFeature() has run. The plain pointers refer to nodes that the scene tree owns.
 */
#include "tracing/HelloWorldScene.h"

#include "engine/files/Files.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "tracing/RandomColour.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <numbers>

using namespace engine;

namespace {

constexpr const char* kTitleFont = "fonts/Marker Felt.ttf";
constexpr const char* kLetterImage = "res/aaah.png";
constexpr float kAlphaThreshold = 0.05f;
constexpr float kHoleScale = 5.0f;
constexpr float kLapSeconds = 3.0f;              // of the marker along its path
constexpr float kStreakInterval = 1.0f / 240.0f; // seconds
constexpr float kStreakDistance = 4.0f;          // units behind the marker
constexpr float kDotReach = 5.0f;                // units from a finger to a dot that it clears

} // namespace

Ref<Scene> HelloWorld::createScene() {
	return create();
}

Ref<HelloWorld> HelloWorld::create() {
	auto scene = makeRef<HelloWorld>();
	// Null comes from a failed Scene::init() alone; a missing font still gives a scene.
	return scene->init() ? scene : nullptr;
}

bool HelloWorld::init() {
	if (!Scene::init())
		return false;
	if (!Files::get().exists(kTitleFont)) {
		std::printf("Error while loading: %s\n", "'fonts/Marker Felt.ttf'");
		std::printf(
			"Depending on how you compiled you might have to add 'Resources/' in front of filenames in "
			"HelloWorldScene\n");
		// A missing font costs the title, not the scene, so this still reports success.
		return true;
	}
	const Ref<Label> title = Label::create("Hello World", kTitleFont, 24.0f);
	const Rect visible = Director::get().visibleRect();
	title->setPosition(visible.centre().x, visible.maxY() - title->contentSize().height);
	addChild(title, 1);
	return true;
}

void HelloWorld::eraseFeature() {
	const Ref<Sprite> picture = Sprite::withFile(kLetterImage);
	picture->setAnchor(0.0f, 0.0f);

	// The outer clipper limits the drawing to the picture's shape. The inner one is inverted: it
	// shows the picture except where holeNode draws, so with no holes yet the picture is whole.
	eraseClipper = ClippingNode::create(picture);
	// touchesMoved() tests the finger against this size, so it has to match the picture as scaled.
	eraseClipper->setContentSize({picture->contentSize().width * picture->scaleX(),
	                              picture->contentSize().height * picture->scaleY()});
	eraseClipper->setAnchor(0.5f, 0.5f);
	eraseClipper->setPosition(contentSize().centre());

	holeNode = Node::create();
	const Ref<ClippingNode> remains = ClippingNode::create(holeNode);
	remains->setInverted(true);
	remains->setAlphaThreshold(kAlphaThreshold);
	const Ref<Sprite> shown = Sprite::withFile(kLetterImage);
	shown->setAnchor(0.0f, 0.0f);
	remains->addChild(shown);
	eraseClipper->addChild(remains);
	addChild(eraseClipper);
}

void HelloWorld::pokeHoleAtPoint(Vec2 point) {
	// There is nothing to cut before eraseFeature() has made the node.
	if (!holeNode)
		return;
	const Ref<Sprite> hole = Sprite::withFile("CloseNormal.png");
	hole->setPosition(point);
	// The divisor is 2 to the power of 31, so a random value of 1073741824, half of that, turns
	// the hole by 180 degrees.
	hole->setRotation(360.0f * static_cast<float>(std::rand()) / 2147483648.0f);
	hole->setScale(kHoleScale);
	holeNode->addChild(hole);
}

void HelloWorld::addLetter() {
	const Rect visible = Director::get().visibleRect();
	// The centre of the size, halved, is a quarter of the way in: a visible area of 800 by 600 at
	// the origin gives (200, 150).
	const Vec2 place = visible.origin + visible.size.centre() * 0.5f;
	const float side = 200.0f * Director::get().contentScaleFactor();
	const Ref<Node> container = Node::create();
	container->setPosition(place);
	container->setContentSize({side, side});
	addChild(container);

	const Ref<Sprite> stencil = Sprite::withFile(kLetterImage);
	stencil->setPosition(place);
	stencil->setAnchor(0.0f, 0.0f);
	const Ref<DrawNode> dots = DrawNode::create(2.0f);
	// addSmokeDots() adds its dots to this node, and addMarker() adds to the faint letter below,
	// so both have to exist before the calls at the end.
	dotDrawNode = dots.get();
	const Ref<ClippingNode> clipper = ClippingNode::create(stencil);
	clipper->setAlphaThreshold(kAlphaThreshold);
	letterClipper = clipper.get();
	addChild(clipper);
	clipper->addChild(dots);

	const Ref<Sprite> faint = Sprite::withFile(kLetterImage);
	faint->setPosition(0.0f, 0.0f);
	faint->setAnchor(0.0f, 0.0f);
	faint->setOpacity(10);
	faintLetterSprite = faint.get();
	container->addChild(faint, 6);

	strokePointArrays = {{{61.6667f, 113.0f},
	                      {77.0f, 108.0f},
	                      {91.0f, 115.0f},
	                      {94.0f, 127.0f},
	                      {86.0f, 139.0f},
	                      {75.0f, 145.0f},
	                      {61.0f, 140.0f},
	                      {57.0f, 127.0f}}};
	// Cleared first, so that another call doesn't append the strokes to the old path. The strokes
	// are joined end to end into one path.
	motionPath.clear();
	for (const Points& stroke : strokePointArrays)
		motionPath.insert(motionPath.end(), stroke.begin(), stroke.end());
	addMarker(motionPath);
	addSmokeDots(container.get());
}

void HelloWorld::addMarker(Points path) {
	const Ref<Sprite> marker = Sprite::withFile("CloseNormal.png");
	// Needs at least one point, and reads it before the path is moved into the action on the next
	// line.
	marker->setPosition(path.front());
	marker->runAction(repeatForever(cardinalSplineTo(kLapSeconds, std::move(path), 0.0f)));
	faintLetterSprite->addChild(marker, 0);

	const Ref<MotionStreak> streak = MotionStreak::create(
		1.0f, 3.0f, 25.0f, {160, 160, 160}, TextureCache::get().texture("res/particle-fire.png"));
	motionStreak = streak.get();
	faintLetterSprite->addChild(streak, marker->zOrder() - 1);
	// The marker owns this schedule, so a Ref to the marker in it would keep the marker alive
	// through itself.
	marker->scheduleEvery(
		"motion1scheduler", kStreakInterval, [marker = marker.get(), streak = streak.get()](float) {
			// Puts the streak four units behind the marker: a rotation of 0 gives -90 degrees and
			// the offset (0, -4), a rotation of 90 gives -180 degrees and (-4, 0).
			const float angle = -(marker->rotation() + 90.0f) * std::numbers::pi_v<float> / 180.0f;
			streak->setPosition(marker->position() +
		                        Vec2(std::cos(angle), std::sin(angle)) * kStreakDistance);
		});
}

void HelloWorld::addSmokeDots(Node* container) {
	smokeDots.clear();
	for (const Vec2 point : motionPath) {
		const Ref<Sprite> dot = Sprite::withFile("res/particle-smoke.png");
		// In world space, because touchesMoved() compares a touch's location with the dot's
		// position directly.
		dot->setPosition(container->toWorldSpace(point));
		dot->runAction(scaleTo(3.0f, 0.2f));
		dotDrawNode->addChild(dot);
		smokeDots.push_back(dot);
	}
}

void HelloWorld::touchesMoved(const std::vector<Touch>& touches, const TouchEvent& /*event*/) {
	if (touches.empty() || !eraseClipper)
		return;
	const Vec2 point = eraseClipper->toNodeSpace(touches.front().location);
	// A first finger outside the picture ends the call here, before the dots are looked at.
	if (!Rect({0.0f, 0.0f}, eraseClipper->contentSize()).contains(point))
		return;
	pokeHoleAtPoint(point);
	for (const Touch& touch : touches) {
		// The dots go strictly in path order: a finger on dot 3 does nothing while dot 2 is still
		// due. Several fingers in one event can clear several dots, one after the other.
		if (nextDotIndex >= static_cast<int>(smokeDots.size()))
			return;
		Sprite* dot = smokeDots[static_cast<std::size_t>(nextDotIndex)].get();
		if (touch.location.distanceTo(dot->position()) > kDotReach)
			continue;
		dot->setOpacity(0);
		++nextDotIndex;
	}
}

ColourF HelloWorld::getRandomColorForCorrectLetter() {
	return randomFaintLetterColour();
}

void HelloWorld::menuCloseCallback(MenuItem* /*sender*/) {
	Director::get().end();
}
