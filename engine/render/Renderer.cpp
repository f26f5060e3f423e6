/*
 * Collects quads in batches and hands them to OpenGL ES as late as possible, so that quads with
 * the same texture share a draw call. What waits is drawn with the state of the moment it is
 * flushed, so clips, fades, stencils and captures flush before they change that state. A frame
 * runs from `beginFrame`, which sets up buffers and blending and clears, to `endFrame`. Upright
 * clips narrow the scissor, turned ones go through the stencil, and a stack remembers how to undo
 * each. A capture sets the screen's clipping aside, draws into a texture of the frame's size and
 * then puts the clipping back.
 */
#include "engine/render/Renderer.h"

#include "engine/render/Batch.h"
#include "engine/render/RenderTargets.h"
#include "engine/render/ShaderProgram.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <utility>

namespace engine {

namespace {

constexpr std::size_t kMostBatches = 32; // that wait for the end of the frame

/// What a texture gives to a quad: its colours, its opacity alone, or nothing at all, as there is none.
enum Ink : std::uint8_t { kPicture, kMask, kPlain };

/// Each quad's two triangles. They are the same for ever, so they are handed over once.
std::vector<std::uint16_t> quadIndices() {
	// Quad 0 gives 0 1 2 2 1 3, quad 1 gives 4 5 6 6 5 7. The indices have 16 bits, so a batch
	// can't hold more than 16384 quads.
	std::vector<std::uint16_t> indices;
	indices.reserve(Batch::kMostQuads * 6);
	for (int quad = 0; quad < Batch::kMostQuads; ++quad)
		for (const int corner : {0, 1, 2, 2, 1, 3})
			indices.push_back(static_cast<std::uint16_t>(quad * 4 + corner));
	return indices;
}

// The added half makes the cast round: 127.5 becomes 128. Nothing is clamped, so the value must
// lie within 0 to 255.
std::uint8_t channel(float value) {
	return static_cast<std::uint8_t>(value + 0.5f);
}

// Counted from the frame's corner, not the window's; `applyScissor` adds the difference.
struct PixelRect {
	int left = 0, bottom = 0, right = 0, top = 0;
};

/// What drawing is cut to at the moment.
struct Clipping {
	struct Push {
		PixelRect scissorBefore;
		// Tells `popClip` whether to end a stencil or to put `scissorBefore` back.
		bool isStencil;
	};
	std::vector<Push> pushes;
	PixelRect scissor;
	int stencilDepth = 0; // pixels inside all stencils carry this number
};

} // namespace

struct Renderer::Insides {
	const ShaderProgram picture{ShaderProgram::Variant::Picture};
	const ShaderProgram stencil{ShaderProgram::Variant::Stencil};
	GLuint cornerBuffer = 0;
	GLuint indexBuffer = 0;

	std::vector<Batch> batches = std::vector<Batch>(kMostBatches); // in drawing order, the waiting ones first
	std::size_t waiting = 0;
	int drawCalls = 0;

	Size frame;
	std::array<int, 2> corner = {};         // of the frame in the window, left and bottom
	std::array<int, 2> cornerOfScreen = {}; // kept while a capture runs
	Rect visible;
	Colour background;
	bool isUpsideDown = false; // a texture's first row is its top one, the screen's its lowest
	// The framebuffer that was bound when the frame began, which needn't be 0; `endCapture`
	// returns to it.
	GLint screen = 0;

	Clipping clipping;
	Clipping clippingOfScreen; // kept while a capture runs
	bool isDrawingStencil = false;
	float alphaThreshold = 0.0f;
	// Left inner edge, left gain, right inner edge, right gain.
	std::array<float, 4> fade = {}; // as the shader program reads it
	// Stencils begun while another one's shape is being drawn. They are counted so that their ends
	// can be told from the outer one's.
	int ignoredStencils = 0;

	RenderTargets targets;
	// Holding it here keeps the pool from giving the same texture out again during the capture.
	Ref<Texture> capture;

	Insides();
	~Insides();

	Corner* addQuad(Texture* texture, const std::array<Vec2, 4>& positions);
	Batch* batchFor(Texture* texture, const std::array<Vec2, 4>& positions);
	void flush();

	void startPicture();
	void applyViewport();
	void applyScissor();
	void applyStencil();
	PixelRect toPixels(const Rect& worldRect) const;
	void addToStencil(int where, GLenum change);
};

Renderer::Insides::Insides() {
	glGenBuffers(1, &cornerBuffer);
	glGenBuffers(1, &indexBuffer);
	const std::vector<std::uint16_t> indices = quadIndices();
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
	glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof indices[0]),
	             indices.data(), GL_STATIC_DRAW);
}

Renderer::Insides::~Insides() {
	glDeleteBuffers(1, &cornerBuffer);
	glDeleteBuffers(1, &indexBuffer);
}

/// The four corners of a quad, still without texels and colours; null when there is nothing to show.
Corner* Renderer::Insides::addQuad(Texture* texture, const std::array<Vec2, 4>& positions) {
	Batch* batch = batchFor(texture, positions);
	if (!batch)
		return nullptr;
	// Carried by each corner rather than set per draw call, so a batch needn't be split where the
	// ink changes.
	const Ink ink = !texture ? kPlain : texture->kind() == Texture::Kind::Mask ? kMask : kPicture;
	const std::size_t first = batch->corners.size();
	batch->corners.resize(first + 4);
	Corner* quad = &batch->corners[first];
	for (std::size_t i = 0; i < 4; ++i) {
		quad[i].position = positions[i];
		quad[i].ink = ink;
	}
	// Points into the batch's vector, so it must be filled in before another quad is added:
	// growing may move the corners.
	return quad;
}

/// The latest batch that the quad may join. It may pass by those that came after it, unless it touches them.
Batch* Renderer::Insides::batchFor(Texture* texture, const std::array<Vec2, 4>& positions) {
	// The last batch has none after it to pass by, so the bounds aren't needed. A textured quad
	// doesn't take this way into a batch still without a texture, as the name has to be checked
	// and the texture entered below.
	if (waiting > 0 && batches[waiting - 1].takes(texture) && (!texture || batches[waiting - 1].texture))
		return &batches[waiting - 1];
	// OpenGL never gives out the name 0 for a texture, so there is no picture to draw.
	if (texture && texture->glName() == 0)
		return nullptr;
	Bounds quad;
	for (const Vec2 position : positions)
		quad.add(position);
	// Say batches A, B and C wait and the quad fits A alone. If it touches neither C nor B, it
	// joins A and saves a draw call. If it touches C, the search ends, since within A it would be
	// drawn beneath C instead of above it.
	for (std::size_t i = waiting; i > 0; --i) {
		Batch& batch = batches[i - 1];
		if (batch.takes(texture)) {
			if (texture)
				batch.texture = texture;
			return &batch;
		}
		if (batch.touches(quad))
			break;
	}
	// Flushing sets `waiting` back to 0, so the new batch takes the first place and the drawing
	// order holds.
	if (waiting == kMostBatches)
		flush();
	Batch& batch = batches[waiting++];
	batch.texture = texture;
	return &batch;
}

void Renderer::Insides::flush() {
	if (waiting == 0)
		return;
	const ShaderProgram& program = isDrawingStencil ? stencil : picture;
	const float up = isUpsideDown ? -1.0f : 1.0f;
	const Vec2 scale{2.0f / visible.size.width, 2.0f / visible.size.height};
	glUseProgram(program.name);
	// Maps the visible rectangle to OpenGL's -1 to 1. With minX 0 and width 800 the scale is
	// 0.0025, so x = 400 gives 1 - 1 = 0. In a capture y is negated, which puts the top of the
	// picture into the texture's first row.
	glUniform4f(program.view, scale.x, scale.y * up, -1.0f - visible.minX() * scale.x,
	            (-1.0f - visible.minY() * scale.y) * up);
	glUniform4fv(program.fade, 1, fade.data());
	if (isDrawingStencil)
		glUniform1f(program.threshold, alphaThreshold);

	for (std::size_t i = 0; i < waiting; ++i) {
		Batch& batch = batches[i];
		// Replaces the content of the one buffer that `beginFrame` bound; the attributes set there
		// go on reading it from its start.
		glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(batch.corners.size() * sizeof(Corner)),
		             batch.corners.data(), GL_STREAM_DRAW);
		if (batch.texture)
			glBindTexture(GL_TEXTURE_2D, batch.texture->glName());
		// Four corners make six indices: 12 corners, 18 indices. The null is an offset into the
		// bound index buffer.
		glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.corners.size() / 4 * 6), GL_UNSIGNED_SHORT,
		               nullptr);
		batch.clear();
		++drawCalls;
	}
	waiting = 0;
}

void Renderer::Insides::applyViewport() {
	glViewport(corner[0], corner[1], static_cast<GLsizei>(frame.width), static_cast<GLsizei>(frame.height));
}

// Begins the screen's picture as well as a capture's. The scissor is widened to the whole frame
// before the clear, because `glClear` is cut by the scissor too.
void Renderer::Insides::startPicture() {
	applyViewport();
	clipping.pushes.clear();
	clipping.stencilDepth = 0;
	clipping.scissor = toPixels(visible);
	applyScissor();
	applyStencil();
	glClearColor(background.r / 255.0f, background.g / 255.0f, background.b / 255.0f, background.a / 255.0f);
	glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::Insides::applyScissor() {
	const PixelRect& scissor = clipping.scissor;
	glScissor(corner[0] + scissor.left, corner[1] + scissor.bottom, scissor.right - scissor.left,
	          scissor.top - scissor.bottom);
}

// Inside a stencil, pixels pass where their number equals the depth, and drawing leaves the number
// alone.
void Renderer::Insides::applyStencil() {
	if (clipping.stencilDepth == 0) {
		glDisable(GL_STENCIL_TEST);
		return;
	}
	glEnable(GL_STENCIL_TEST);
	glStencilFunc(GL_EQUAL, clipping.stencilDepth, 0xff);
	glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

PixelRect Renderer::Insides::toPixels(const Rect& worldRect) const {
	const auto pixel = [](float point, float from, float length, float pixels) {
		// Clamping the share cuts what lies outside to the frame's edge. With 800 visible units on
		// 1600 pixels, 100 becomes 200 and -50 becomes 0.
		return static_cast<int>(std::lround(std::clamp((point - from) / length, 0.0f, 1.0f) * pixels));
	};
	const Size size = visible.size;
	PixelRect rect{pixel(worldRect.minX(), visible.minX(), size.width, frame.width),
	               pixel(worldRect.minY(), visible.minY(), size.height, frame.height),
	               pixel(worldRect.maxX(), visible.minX(), size.width, frame.width),
	               pixel(worldRect.maxY(), visible.minY(), size.height, frame.height)};
	if (isUpsideDown) {
		const int height = static_cast<int>(frame.height);
		// Mirroring swaps the edges' roles: at height 600, bottom 100 and top 250 become bottom
		// 350 and top 500.
		rect = {rect.left, height - rect.top, rect.right, height - rect.bottom};
	}
	return rect;
}

/// From here on, what is drawn changes the stencil's number by one, once, where that number is `where`.
void Renderer::Insides::addToStencil(int where, GLenum change) {
	glEnable(GL_STENCIL_TEST);
	// Once changed, the number no longer equals `where`, so a second shape over the same pixel
	// fails the test and can't count twice.
	glStencilFunc(GL_EQUAL, where, 0xff);
	glStencilOp(GL_KEEP, GL_KEEP, change);
}

Renderer::Renderer() : insides_(std::make_unique<Insides>()) {}

Renderer::~Renderer() {
	insides_.reset();
	Texture::forgetGraphics();
}

void Renderer::forgetGraphics() {
	// First the old insides, then the fresh ones: in a fresh context both would carry the same names.
	insides_.reset();
	Texture::forgetGraphics();
	insides_ = std::make_unique<Insides>();
}

// To be set before `beginFrame`, which places viewport and scissor by it.
void Renderer::setFrameCorner(int left, int bottom) {
	insides_->corner = {left, bottom};
}

void Renderer::beginFrame(Size frame, const Rect& visible, Colour background) {
	Insides& in = *insides_;
	in.frame = frame;
	in.visible = visible;
	in.background = background;
	in.drawCalls = 0;
	glGetIntegerv(GL_FRAMEBUFFER_BINDING, &in.screen);
	// A frame away from the window's corner leaves margins. They are painted black with the
	// scissor off, as it would keep the clear within the frame.
	if (in.corner != std::array<int, 2>()) {
		glDisable(GL_SCISSOR_TEST);
		glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
		glClear(GL_COLOR_BUFFER_BIT);
	}

	glDisable(GL_DEPTH_TEST);
	glDisable(GL_CULL_FACE);
	glEnable(GL_SCISSOR_TEST);
	glEnable(GL_BLEND);
	// Colours come already multiplied by their opacity. That lets one setting serve both blends:
	// additive quads carry alpha 0, so what is below stays whole and their light is added, and no
	// flush is needed between the two.
	glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, in.indexBuffer);
	// Must be bound before the attributes are described, since `glVertexAttribPointer` notes the
	// buffer bound at that moment.
	glBindBuffer(GL_ARRAY_BUFFER, in.cornerBuffer);
	const auto attribute = [](ShaderProgram::Attribute index, int count, GLenum type, bool isShare,
	                          std::size_t offset) {
		glEnableVertexAttribArray(index);
		glVertexAttribPointer(index, count, type, isShare, sizeof(Corner),
		                      reinterpret_cast<const void*>(offset));
	};
	attribute(ShaderProgram::kPosition, 2, GL_FLOAT, false, offsetof(Corner, position));
	attribute(ShaderProgram::kTexel, 2, GL_FLOAT, false, offsetof(Corner, texel));
	// Sent as a share, so the bytes 0 to 255 reach the shader as 0 to 1; the ink below keeps its
	// plain number.
	attribute(ShaderProgram::kColour, 4, GL_UNSIGNED_BYTE, true, offsetof(Corner, r));
	attribute(ShaderProgram::kInk, 1, GL_UNSIGNED_BYTE, false, offsetof(Corner, ink));
	in.startPicture();
}

void Renderer::endFrame() {
	// Comes before the count is read, as flushing is what adds to `drawCalls`.
	insides_->flush();
	insides_->targets.dropUnused();
	drawCallsOfLastFrame_ = insides_->drawCalls;
}

// Colours are copied as they are, so they must already be multiplied by their opacity, as the
// blending expects.
void Renderer::drawQuad(Texture* texture, const std::array<Vertex, 4>& corners) {
	Corner* quad = insides_->addQuad(
		texture, {corners[0].position, corners[1].position, corners[2].position, corners[3].position});
	if (!quad)
		return;
	for (int i = 0; i < 4; ++i) {
		const Vertex& from = corners[i];
		Corner& to = quad[i];
		to.texel = from.texel;
		to.r = from.r;
		to.g = from.g;
		to.b = from.b;
		to.a = from.a;
	}
}

void Renderer::drawRect(Texture* texture, const Rect& rect, const Rect& texels, const Transform& toWorld,
                        Colour colour, float opacity, Blend blend) {
	const float strength = opacity * colour.a / 255.0f;
	if (strength <= 0.0f)
		return;
	const Vec2 origin = toWorld.apply(rect.origin);
	// The sides are the transform's columns times the size. The shift is left out, as `origin`
	// contains it.
	const Vec2 right{toWorld.a * rect.size.width, toWorld.b * rect.size.width};
	const Vec2 up{toWorld.c * rect.size.height, toWorld.d * rect.size.height};
	Corner* quad = insides_->addQuad(texture, {origin, origin + right, origin + up, origin + right + up});
	if (!quad)
		return;
	// Texel rows count downwards, so the quad's lower corners get maxY.
	quad[0].texel = {texels.minX(), texels.maxY()};
	quad[1].texel = {texels.maxX(), texels.maxY()};
	quad[2].texel = {texels.minX(), texels.minY()};
	quad[3].texel = {texels.maxX(), texels.minY()};

	const std::uint8_t r = channel(colour.r * strength);
	const std::uint8_t g = channel(colour.g * strength);
	const std::uint8_t b = channel(colour.b * strength);
	// Light covers nothing of what is below.
	const std::uint8_t a = blend == Blend::Additive ? 0 : channel(255.0f * strength);
	for (int i = 0; i < 4; ++i) {
		quad[i].r = r;
		quad[i].g = g;
		quad[i].b = b;
		quad[i].a = a;
	}
}

// One or two corners left over after the last full triangle are ignored.
void Renderer::drawTriangles(Texture* texture, const std::vector<Vertex>& corners) {
	// A triangle is a quad whose last two corners are one.
	for (std::size_t i = 0; i + 3 <= corners.size(); i += 3)
		drawQuad(texture, {corners[i], corners[i + 1], corners[i + 2], corners[i + 2]});
}

void Renderer::pushClip(const Rect& worldRect) {
	Insides& in = *insides_;
	in.flush();
	PixelRect& scissor = in.clipping.scissor;
	in.clipping.pushes.push_back({scissor, false});
	const PixelRect rect = in.toPixels(worldRect);
	scissor.left = std::max(scissor.left, rect.left);
	scissor.bottom = std::max(scissor.bottom, rect.bottom);
	// Left and bottom are settled first, so that the other edges can't fall below them. A clip of
	// 150 to 200 within 0 to 100 gives left 150 and right 150: an empty width, where a negative
	// one would be an error to `glScissor`.
	scissor.right = std::max(scissor.left, std::min(scissor.right, rect.right));
	scissor.top = std::max(scissor.bottom, std::min(scissor.top, rect.top));
	in.applyScissor();
}

void Renderer::pushClip(const Rect& rect, const Transform& toWorld) {
	// A scissor can't be turned, so anything but shifting and scaling, even a quarter turn, takes
	// the stencil.
	const bool isUpright = toWorld.b == 0.0f && toWorld.c == 0.0f;
	if (isUpright) {
		pushClip(Rect::between(toWorld.apply(rect.origin), toWorld.apply({rect.maxX(), rect.maxY()})));
		return;
	}
	insides_->clipping.pushes.push_back({insides_->clipping.scissor, true});
	beginStencil(0.0f, false);
	drawRect(nullptr, rect, Rect(), toWorld, kWhite, 1.0f);
	useStencil();
}

void Renderer::popClip() {
	Insides& in = *insides_;
	// A pop without a push does nothing.
	if (in.clipping.pushes.empty())
		return;
	const Clipping::Push push = in.clipping.pushes.back();
	in.clipping.pushes.pop_back();
	if (push.isStencil) {
		endStencil();
		return;
	}
	in.flush();
	in.clipping.scissor = push.scissorBefore;
	in.applyScissor();
}

void Renderer::beginFade(const Rect& worldRect, float left, float right) {
	insides_->flush();
	const auto gain = [](float width) { return width > 0.0f ? 1.0f / width : 0.0f; };
	// These are the inner edges, where the fade is over. A rectangle from 0 to 300 with widths 20
	// and 50 gives 20, 0.05, 250 and 0.02. A width of zero gets gain 0 instead of a division by
	// zero.
	insides_->fade = {worldRect.minX() + left, gain(left), worldRect.maxX() - right, gain(right)};
}

void Renderer::endFade() {
	insides_->flush();
	insides_->fade = {};
}

// The order is `beginStencil`, the shape, `useStencil`, the content, `endStencil`. One begun
// during another's shape is merely counted, and its later calls leave the outer one as it is.
void Renderer::beginStencil(float alphaThreshold, bool inverted) {
	Insides& in = *insides_;
	if (in.isDrawingStencil) {
		++in.ignoredStencils;
		return;
	}
	in.flush();
	// The shape lifts pixels from `outside` to `outside` + 1. Pixels that an outer stencil shut
	// out have a lower number and stay out.
	const int outside = in.clipping.stencilDepth++;
	if (outside == 0)
		glClear(GL_STENCIL_BUFFER_BIT); // here, as most pictures need no stencil
	glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
	in.addToStencil(outside, GL_INCR);
	// Lifts the whole picture first; the shape then takes its pixels down again and so becomes the
	// hole.
	if (inverted) {
		drawRect(nullptr, in.visible, Rect(), Transform(), kWhite, 1.0f);
		in.flush();
		in.addToStencil(outside + 1, GL_DECR);
	}
	// Set after the inverted fill has been flushed, so that the fill goes through the picture
	// program and not through the threshold.
	in.isDrawingStencil = true;
	in.alphaThreshold = alphaThreshold;
}

void Renderer::useStencil() {
	Insides& in = *insides_;
	if (in.ignoredStencils > 0)
		return;
	// The shape has to go out while `isDrawingStencil` still holds and the colours are masked, or
	// it would show on the screen.
	in.flush();
	in.isDrawingStencil = false;
	glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
	in.applyStencil();
}

void Renderer::endStencil() {
	Insides& in = *insides_;
	if (in.ignoredStencils > 0) {
		--in.ignoredStencils;
		return;
	}
	in.flush();
	const int inside = in.clipping.stencilDepth--;
	if (inside > 1) { // what the outermost one leaves is cleared when another begins
		glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
		// Takes the inner pixels back to the outer stencil's number, say from 2 to 1. Left at 2,
		// they would fail the outer test and stay blank for the rest of its content.
		in.addToStencil(inside, GL_DECR);
		drawRect(nullptr, in.visible, Rect(), Transform(), kWhite, 1.0f);
		in.flush();
		glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
	}
	in.applyStencil();
}

// There is room for one set of the screen's state, so captures can't be nested. The flush comes
// before the bind, as waiting quads belong to the screen.
void Renderer::beginCapture() {
	Insides& in = *insides_;
	in.flush();
	in.capture = in.targets.bind(static_cast<int>(in.frame.width), static_cast<int>(in.frame.height));
	in.clippingOfScreen = std::move(in.clipping);
	in.cornerOfScreen = std::exchange(in.corner, {});
	// Needed before `startPicture`, whose scissor is worked out with it.
	in.isUpsideDown = true;
	in.startPicture();
}

Ref<Texture> Renderer::endCapture() {
	Insides& in = *insides_;
	// Goes out while the texture is still bound and y still negated.
	in.flush();
	glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(in.screen));
	in.clipping = std::move(in.clippingOfScreen);
	in.corner = in.cornerOfScreen;
	in.isUpsideDown = false;
	// Set one by one rather than through `startPicture`, which would clear what the screen already
	// shows.
	in.applyViewport();
	in.applyScissor();
	in.applyStencil();
	return std::move(in.capture);
}

// Reads what has reached the framebuffer; quads still waiting are not in it, so it belongs after
// `endFrame`.
std::vector<std::uint8_t> Renderer::readPixels() {
	const int width = static_cast<int>(insides_->frame.width);
	const int height = static_cast<int>(insides_->frame.height);
	const std::size_t rowLength = static_cast<std::size_t>(width) * 4;
	std::vector<std::uint8_t> pixels(rowLength * height);
	glPixelStorei(GL_PACK_ALIGNMENT, 1);
	glReadPixels(insides_->corner[0], insides_->corner[1], width, height, GL_RGBA, GL_UNSIGNED_BYTE,
	             pixels.data());
	// OpenGL delivers the lowest row first, so rows are swapped to put the top one first. Of five
	// rows, 0 and 4 change places, then 1 and 3, and the middle one stays.
	for (int low = 0, high = height - 1; low < high; ++low, --high)
		std::swap_ranges(&pixels[low * rowLength], &pixels[low * rowLength] + rowLength,
		                 &pixels[high * rowLength]);
	return pixels;
}

} // namespace engine
