/*
 * Keeps a part of a texture together with where that part lies in the full picture, and draws it
 * stretched to the node's content size. Every setter goes through `show`, which resets the frame,
 * tint and ink; what a frame knows better is filled in after it. Drawing then maps the ink to the
 * content size, either as one rectangle or as nine pieces.
 */
#include "engine/render/Sprite.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

namespace engine {

Sprite::Sprite() {
	setAnchor(0.5f, 0.5f);
}

Ref<Sprite> Sprite::withFile(const std::string& fileName) {
	auto sprite = create();
	sprite->setFile(fileName);
	return sprite;
}

Ref<Sprite> Sprite::withFrame(const std::string& frameName) {
	auto sprite = create();
	sprite->setFrame(frameName);
	return sprite;
}

Ref<Sprite> Sprite::withFrame(const Ref<SpriteFrame>& frame) {
	auto sprite = create();
	sprite->setFrame(frame);
	return sprite;
}

void Sprite::setFile(const std::string& fileName) {
	const Ref<Texture> texture = TextureCache::get().texture(fileName);
	setTexture(texture, texture ? Rect({}, texture->size()) : Rect());
}

void Sprite::setFrame(const std::string& frameName) {
	setFrame(SpriteFrameCache::get().frame(frameName));
}

// `show` has to come first, as it clears the frame and puts plain values into tint, ink and
// picture size, which the lines after it replace.
void Sprite::setFrame(const Ref<SpriteFrame>& frame) {
	if (!frame) {
		setTexture(nullptr, Rect());
		return;
	}
	show(frame->texture, frame->pixels);
	frame_ = frame;
	tint_ = frame->tint;
	ink_ = Rect(frame->inkOrigin, frame->inkSize);
	pictureSize_ = frame->size;
	setContentSize(frame->size);
}

// Units become pixels here and `show` turns them back: at a scale factor of 2, a part 10 units
// wide is 20 pixels and gives a picture size of 10.
void Sprite::setTexture(const Ref<Texture>& texture, const Rect& part) {
	const float pixelsPerUnit = Director::get().contentScaleFactor();
	show(texture, Rect(part.origin * pixelsPerUnit, part.size * pixelsPerUnit));
	setContentSize(part.size);
}

// Leaves the content size alone, so `inkRect` stretches the new picture to the old size.
void Sprite::replaceTexture(const Ref<Texture>& texture) {
	if (!texture) {
		show(nullptr, Rect());
		return;
	}
	show(texture, Rect(0.0f, 0.0f, static_cast<float>(texture->pixelWidth()),
	                   static_cast<float>(texture->pixelHeight())));
}

void Sprite::show(const Ref<Texture>& texture, const Rect& pixels) {
	frame_ = nullptr;
	texture_ = texture;
	tint_ = kWhite;
	pictureSize_ = pixels.size / Director::get().contentScaleFactor();
	ink_ = Rect({}, pictureSize_);
	if (!texture)
		return;
	const auto width = static_cast<float>(texture->pixelWidth());
	const auto height = static_cast<float>(texture->pixelHeight());
	// Shares of the texture: 64 pixels from x = 32 in a texture 256 wide give 0.125 and a width of
	// 0.25.
	texels_ = Rect(pixels.minX() / width, pixels.minY() / height, pixels.size.width / width,
	               pixels.size.height / height);
}

// Scales the ink with the sprite: ink from 10 to 90 in a picture 100 wide lies from 20 to 180 once
// the content is 200 wide. An empty picture size would divide by zero, so it returns the ink
// unscaled.
Rect Sprite::inkRect() const {
	const Size size = contentSize();
	if (size == pictureSize_ || pictureSize_.isEmpty())
		return ink_;
	const float x = size.width / pictureSize_.width;
	const float y = size.height / pictureSize_.height;
	return Rect(ink_.minX() * x, ink_.minY() * y, ink_.size.width * x, ink_.size.height * y);
}

Colour Sprite::paint() const {
	return tint_ == kWhite ? colour() : tint_ * colour();
}

void Sprite::draw(Renderer& renderer, const Transform& toWorld, float opacity) {
	if (!texture_)
		return;
	// The mirroring maps x to width - x in the node's own space, so it has to stand to the right
	// of `toWorld`.
	const Transform place =
		flippedX_ ? toWorld * Transform{-1.0f, 0.0f, 0.0f, 1.0f, contentSize().width, 0.0f} : toWorld;
	if (nineSliceInset_ > 0.0f)
		drawNineSlice(renderer, place, opacity);
	else
		renderer.drawRect(texture_.get(), inkRect(), texels_, place, paint(), opacity);
}

void Sprite::drawNineSlice(Renderer& renderer, const Transform& toWorld, float opacity) {
	const Size size = contentSize();
	if (size.isEmpty() || ink_.size.isEmpty())
		return;
	// At most half the picture, so that the cuts through the texture never cross.
	const float inset = std::min({nineSliceInset_, pictureSize_.width / 2.0f, pictureSize_.height / 2.0f});
	// Shrinks where two don't fit.
	const float corner = std::min({inset, size.width / 2.0f, size.height / 2.0f});
	const float right = pictureSize_.width - ink_.maxX();
	const float top = pictureSize_.height - ink_.maxY();
	const float texelsX = texels_.size.width / ink_.size.width;
	const float texelsY = texels_.size.height / ink_.size.height;

	// Cuts from left to right and from bottom to top; the empty margins around the ink keep their
	// size. A picture 40 wide with ink from 1 to 39 and an inset of 10, shown 100 wide, is cut at
	// 1, 10, 90 and 99, and its texture where the picture has 1, 10, 30 and 39.
	const float x[] = {ink_.minX(), corner, size.width - corner, size.width - right};
	const float y[] = {ink_.minY(), corner, size.height - corner, size.height - top};
	const float u[] = {texels_.minX(), texels_.minX() + (inset - ink_.minX()) * texelsX,
	                   texels_.maxX() - (inset - right) * texelsX, texels_.maxX()};
	// Runs from large to small, as texels count down from the top while y counts up from the
	// bottom.
	const float v[] = {texels_.maxY(), texels_.maxY() - (inset - ink_.minY()) * texelsY,
	                   texels_.minY() + (inset - top) * texelsY, texels_.minY()};
	for (int row = 0; row < 3; ++row)
		for (int column = 0; column < 3; ++column)
			renderer.drawRect(texture_.get(),
			                  Rect(x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]),
			                  Rect(u[column], v[row + 1], u[column + 1] - u[column], v[row] - v[row + 1]),
			                  toWorld, paint(), opacity);
}

} // namespace engine
