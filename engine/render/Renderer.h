#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Geometry.h"
#include "engine/render/Texture.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

enum class Blend { Normal, Additive };

/// A corner of something drawn. Colours are multiplied by opacity.
struct Vertex {
	Vec2 position;
	Vec2 texel; // share of the texture, (0, 0) its top-left corner
	std::uint8_t r, g, b, a;

	static Vertex painted(Vec2 position, Vec2 texel, Colour colour, float opacity) {
		const float strength = opacity * static_cast<float>(colour.a) / 255.0f;
		const auto channel = [strength](int value) {
			return static_cast<std::uint8_t>(static_cast<float>(value) * strength + 0.5f);
		};
		return {position, texel, channel(colour.r), channel(colour.g), channel(colour.b), channel(255)};
	}
};

/// Turns what nodes hand it into as few OpenGL ES 2 calls as their order allows. What shows the same texture,
/// or none, goes out in one call, whatever lies beside it. Only what touches something drawn in between waits
/// for its turn, and what is clipped otherwise; blends don't matter.
class Renderer {
public:
	/// Needs a current OpenGL ES 2 context, for as long as it lives.
	Renderer();
	~Renderer();
	Renderer(const Renderer&) = delete;
	Renderer& operator=(const Renderer&) = delete;

	/// Builds the graphics anew in the current context, after a phone has taken
	/// the last one away. Textures follow by themselves.
	void forgetGraphics();

	/// Where a picture's lower-left corner lies in the window, in
	/// pixels; what lies around the picture is black.
	void setFrameCorner(int left, int bottom);

	/// Starts a picture of `frame` pixels that shows `visible` of world space.
	void beginFrame(Size frame, const Rect& visible, Colour background = kBlack);
	void endFrame();

	/// Four corners: lower left, lower right, upper left, upper right. A
	/// null texture fills with the colour alone.
	void drawQuad(Texture* texture, const std::array<Vertex, 4>& corners);
	/// An upright rectangle of node space with a part of a texture, in shares of it, under the node's
	/// transform. Its `texels` begin at the part's top-left corner; a negative size mirrors.
	void drawRect(Texture* texture, const Rect& rect, const Rect& texels, const Transform& toWorld,
	              Colour colour, float opacity, Blend blend = Blend::Normal);
	/// Triangles, three corners each.
	void drawTriangles(Texture* texture, const std::vector<Vertex>& corners);

	// Clipping. Pushes nest: what is drawn shows only inside all of them.
	/// To an upright rectangle of world space.
	void pushClip(const Rect& worldRect);
	/// To a rectangle of node space, turned as its node is.
	void pushClip(const Rect& rect, const Transform& toWorld);
	void popClip();
	/// Until `endFade`, all that is drawn fades out towards the left and the right edge of a rectangle of
	/// world space, over so many units each. An edge of 0 units stays firm. Fades don't nest.
	void beginFade(const Rect& worldRect, float left, float right);
	void endFade();
	/// To what is drawn until `useStencil`, where it is more opaque than `alphaThreshold`; or to where it
	/// isn't. A stencil inside of what is drawn there clips nothing, and its own shape counts as drawn.
	void beginStencil(float alphaThreshold, bool inverted);
	void useStencil();
	void endStencil();

	// Drawing into a texture, for transitions: everything between goes there instead of the screen. The
	// texture is as large as the frame and shows the same part of world space. Captures don't nest.
	void beginCapture();
	Ref<Texture> endCapture();

	int drawCallsOfLastFrame() const { return drawCallsOfLastFrame_; }
	/// The finished picture, 4 bytes a pixel, top row first.
	std::vector<std::uint8_t> readPixels();

private:
	struct Insides;
	std::unique_ptr<Insides> insides_;
	int drawCallsOfLastFrame_ = 0;
};

} // namespace engine
