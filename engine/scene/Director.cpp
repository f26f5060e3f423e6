/*
 * Keeps the running scene and, while a transition lasts, the one that is leaving. `step` moves the
 * timelines on, then the transition, then the sounds; `draw` moves no time and shows what it
 * finds. Scenes put aside by `runScene` wait in `goneScenes_` until the timelines have run, since
 * the call may come from one of their callbacks. Touches are off from `replaceScene` until
 * `endTransition`.
 */
#include "engine/scene/Director.h"

#include "engine/audio/Audio.h"
#include "engine/files/Settings.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Renderer.h"
#include "engine/scene/NodeTimeline.h"
#include "engine/scene/TransitionPictures.h"

namespace engine {

namespace {

constexpr float kLongestStep = 0.1f; // seconds; after a stall the game goes on from where it was

} // namespace

Director& Director::get() {
	// Never destroyed; `shutDown` lets go of what it holds while everything else still stands.
	static Director& director = *new Director;
	return director;
}

// An empty size is ignored, as the frame's sides are divided by later. The picture size is reset
// too, so `setPictureSize` has to come after this.
void Director::setFrameSize(Size pixels) {
	if (!pixels.isEmpty())
		frameSize_ = pictureSize_ = pixels;
}

void Director::setPictureSize(Size pixels) {
	if (!pixels.isEmpty())
		pictureSize_ = pixels;
}

void Director::setDesignResolution(Size units) {
	if (!units.isEmpty())
		designSize_ = units;
}

Rect Director::visibleRect() const {
	// The larger ratio makes the design area cover the frame. A frame of 800 by 600 with a design
	// of 800 by 450 gives 4/3 pixels a unit: 600 by 450 units show, beginning at (100, 0).
	const float pixelsPerUnit =
		std::max(frameSize_.width / designSize_.width, frameSize_.height / designSize_.height);
	const Size visible = frameSize_ / pixelsPerUnit;
	return {designSize_.centre() - visible.centre(), visible};
}

Vec2 Director::frameToWorld(Vec2 framePoint) const {
	const Rect visible = visibleRect();
	// Frame y runs down and world y up, hence the subtraction from the top edge. In the example of
	// `visibleRect`, the frame's (0, 0) becomes (100, 450).
	return {visible.minX() + framePoint.x / frameSize_.width * visible.size.width,
	        visible.maxY() - framePoint.y / frameSize_.height * visible.size.height};
}

Vec2 Director::worldToFrame(Vec2 worldPoint) const {
	const Rect visible = visibleRect();
	return {(worldPoint.x - visible.minX()) / visible.size.width * frameSize_.width,
	        (visible.maxY() - worldPoint.y) / visible.size.height * frameSize_.height};
}

void Director::runScene(Ref<Scene> scene) {
	if (!scene || scene == scene_ || scene->hasLeft())
		return;
	// Held on to before `endTransition` drops it.
	if (leavingScene_)
		goneScenes_.push_back(leavingScene_);
	endTransition();
	EventDispatcher::get().cancelAllTouches();
	// The new scene is in place before the old one leaves, so code run by `leave` already finds it
	// as the running scene.
	if (const Ref<Scene> previous = std::exchange(scene_, std::move(scene))) {
		goneScenes_.push_back(previous);
		previous->leave();
	}
	scene_->onEnter();
}

bool Director::replaceScene(Ref<Scene> scene, Transition transition, float seconds) {
	if (!scene || scene == scene_ || scene->hasLeft() || isInTransition())
		return false;
	transition_ = transition;
	transitionSeconds_ = transitionLeft_ = std::max(seconds, 0.0f);
	leavingScene_ = std::exchange(scene_, std::move(scene));
	EventDispatcher::get().setTouchesEnabled(false);
	if (leavingScene_)
		leavingScene_->leave();
	scene_->onEnter();
	return true;
}

void Director::step(float seconds) {
	// A callback that calls `step` again is turned away; otherwise the timelines would run from
	// within themselves.
	if (paused_ || stepping_)
		return;
	stepping_ = true;
	seconds = std::clamp(seconds, 0.0f, kLongestStep);
	// Read before the timelines run, so that a transition begun by one of their callbacks doesn't
	// lose this step's seconds.
	const bool wasInTransition = isInTransition();
	NodeTimeline::stepAll(seconds);
	if (wasInTransition)
		stepTransition(seconds);
	goneScenes_.clear();
	Audio::get().step(seconds);
	stepping_ = false;
}

void Director::stepTransition(float seconds) {
	transitionLeft_ -= seconds;
	if (transitionLeft_ <= kTimeTolerance)
		endTransition();
}

void Director::endTransition() {
	TextureCache::get().restUnseen(); // what neither the last screen nor this one has shown
	transitionLeft_ = 0.0f;
	leavingPicture_ = nullptr;
	leavingScene_ = nullptr;
	EventDispatcher::get().setTouchesEnabled(true);
}

void Director::pause() {
	if (paused_)
		return;
	paused_ = true;
	EventDispatcher::get().cancelAllTouches();
	Audio::get().pause();
	Settings::get().flush();
}

void Director::resume() {
	if (!paused_)
		return;
	paused_ = false;
	Audio::get().resume();
}

void Director::shutDown() {
	EventDispatcher::get().cancelAllTouches();
	endTransition();
	// `scene_` is null while the scene leaves; `last` keeps it alive until that is done.
	if (const Ref<Scene> last = std::exchange(scene_, nullptr))
		last->leave();
	goneScenes_.clear();
	ended_ = false;
}

void Director::draw(Renderer& renderer) {
	const Rect visible = visibleRect();
	renderer.beginFrame(pictureSize_, visible, backdrop_);
	if (isInTransition())
		drawTransition(renderer, visible);
	else if (scene_)
		scene_->visit(renderer, Transform(), 1.0f);
	renderer.endFrame();
}

void Director::drawTransition(Renderer& renderer, const Rect& visible) {
	// Without a duration the share is 1, the end of the transition, and nothing is divided by 0.
	const float share = transitionSeconds_ > 0.0f ? 1.0f - transitionLeft_ / transitionSeconds_ : 1.0f;
	const auto show = [&](const Ref<Scene>& scene) {
		if (scene)
			scene->visit(renderer, Transform(), 1.0f);
	};
	const auto capture = [&](const Ref<Scene>& scene) {
		renderer.beginCapture();
		show(scene);
		return renderer.endCapture();
	};

	if (transition_ == Transition::Fade) {
		show(share < 0.5f ? leavingScene_ : scene_);
		// 0 at both ends and 1 halfway, where the scenes change places unseen; a share of 0.25
		// gives 0.5.
		const float cover = 1.0f - std::abs(share * 2.0f - 1.0f);
		renderer.drawRect(nullptr, visible, Rect(), Transform(), backdrop_, cover);
		return;
	}
	if (transition_ == Transition::PageTurnBackward) {
		// The arriving scene is running, so its picture is taken anew for each frame. The page is
		// given the share backwards, from 1 to 0.
		const Ref<Texture> arriving = capture(scene_);
		show(leavingScene_);
		drawTurningPage(renderer, arriving.get(), visible, 1.0f - share);
		return;
	}
	// A name of 0 means that the picture went with the graphics. It has neither file nor pixels to
	// be uploaded from, so the scene is captured again.
	if (!leavingPicture_ || leavingPicture_->glName() == 0)
		leavingPicture_ = capture(leavingScene_);
	show(scene_);
	if (transition_ == Transition::PageTurnForward)
		drawTurningPage(renderer, leavingPicture_.get(), visible, share);
	else
		drawPartingRows(renderer, leavingPicture_.get(), visible, share);
}

} // namespace engine
