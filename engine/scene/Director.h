#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Geometry.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"

namespace engine {

class Renderer;

enum class Transition {
	Fade,             // through the backdrop's colour
	PageTurnForward,  // the leaving scene turns over like a page, to the left
	PageTurnBackward, // the arriving scene's page turns back from the left
	SplitRows,        // the leaving scene slides away in rows, to both sides
};

/// Runs the game: knows the window, runs one scene, replaces it, and moves everything on by the seconds that
/// the host hands in. Drawing is apart from time, so that a game runs as well without a window.
class Director {
public:
	static Director& get();

	// The window. The frame is the host's, in pixels; everything else is in design units.
	/// The screen that the game is laid out for. It is shown as large as it is until `setPictureSize`.
	void setFrameSize(Size pixels);
	Size frameSize() const { return frameSize_; }
	/// How large the frame is shown, which changes nothing but how fine the picture is.
	void setPictureSize(Size pixels);
	Size pictureSize() const { return pictureSize_; }
	/// The design area fills the whole frame and is cropped on one axis where their shapes differ.
	void setDesignResolution(Size units);
	Size windowSize() const { return designSize_; }
	/// The part of the design area that the frame shows.
	Rect visibleRect() const;
	/// Pixels of an image that make one design unit.
	void setContentScaleFactor(float pixelsPerUnit) { contentScaleFactor_ = pixelsPerUnit; }
	float contentScaleFactor() const { return contentScaleFactor_; }
	/// A point of the frame, in pixels from its top-left corner, as a point of world space.
	Vec2 frameToWorld(Vec2 framePoint) const;
	Vec2 worldToFrame(Vec2 worldPoint) const;

	// Scenes.
	/// What shows where a scene draws nothing, and between two scenes that fade.
	void setBackdrop(Colour colour) { backdrop_ = colour; }
	/// Runs a scene from this moment on. One that runs already, or a transition, gives way at once.
	void runScene(Ref<Scene> scene);
	/// Replaces the running scene. The arriving scene runs from the first moment of the transition, the
	/// leaving one stands still, and no touch reaches either until it is over. A second call while a
	/// transition runs is refused, as is a null scene: false.
	bool replaceScene(Ref<Scene> scene, Transition transition, float seconds);
	bool isInTransition() const { return leavingScene_ || transitionLeft_ > 0.0f; }
	Scene* runningScene() const { return scene_.get(); }

	// Time.
	/// Moves the game on: scheduled calls, actions, the transition, the sounds. Does nothing while paused.
	void step(float seconds);
	/// Stops and restarts time and, with it, the sounds: for a game in the background.
	void pause();
	void resume();
	bool isPaused() const { return paused_; }
	/// Asks the host to close the game; it does so after the current step.
	void end() { ended_ = true; }
	bool hasEnded() const { return ended_; }
	/// Lets the running scenes go, so that the graphics can be taken down after them.
	void shutDown();

	/// Draws a whole frame, from `Renderer::beginFrame` to `endFrame`: the
	/// running scene, and the transition where there is one.
	void draw(Renderer& renderer);

private:
	Director() = default;
	void stepTransition(float seconds);
	void endTransition();
	void drawTransition(Renderer& renderer, const Rect& visible);

	Size frameSize_{800.0f, 450.0f};
	Size pictureSize_{800.0f, 450.0f};
	Size designSize_{800.0f, 450.0f};
	float contentScaleFactor_ = 1.0f;
	Colour backdrop_ = kBlack;
	Ref<Scene> scene_;
	Ref<Scene> leavingScene_;
	Ref<Texture> leavingPicture_;        // drawn once, since the scene stands still
	std::vector<Ref<Scene>> goneScenes_; // freed when none of their callbacks can be under way
	Transition transition_ = Transition::Fade;
	float transitionSeconds_ = 0.0f;
	float transitionLeft_ = 0.0f;
	bool stepping_ = false;
	bool paused_ = false;
	bool ended_ = false;
};

} // namespace engine
