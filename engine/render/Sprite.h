#pragma once

#include "engine/render/SpriteFrame.h"
#include "engine/scene/Node.h"

#include <string>

namespace engine {

/// A picture: a whole image file, or a frame of a loaded sprite sheet. Its anchor is its centre. A picture that can't
/// be had is told in the log and leaves a gap: an empty sprite of size 0, which everything else may treat as usual.
class Sprite : public Node {
public:
	Sprite();
	static Ref<Sprite> create() { return makeRef<Sprite>(); }
	static Ref<Sprite> withFile(const std::string& fileName);
	static Ref<Sprite> withFrame(const std::string& frameName);
	static Ref<Sprite> withFrame(const Ref<SpriteFrame>& frame);
	static Ref<Sprite> withTexture(const Ref<Texture>& texture);

	// Each of these also gives the sprite the picture's size.
	void setFile(const std::string& fileName);
	void setFrame(const std::string& frameName);
	void setFrame(const Ref<SpriteFrame>& frame);
	/// A part of the texture, in design units from its top-left corner.
	void setTexture(const Ref<Texture>& texture, const Rect& part);
	/// Another picture, the sprite's size and place kept.
	void replaceTexture(const Ref<Texture>& texture);

	bool hasPicture() const { return frame_ || texture_; }
	Texture* texture() const { return texture_.get(); }
	const Ref<SpriteFrame>& frame() const { return frame_; }

	bool isFlippedX() const { return flippedX_; }
	void setFlippedX(bool flipped) { flippedX_ = flipped; }

	/// Stretches the picture to the content size: corners keep their shape, edges and middle stretch. `inset` is the
	/// corners' size in units; 0 stretches the whole picture.
	void setNineSlice(float inset);

protected:
	void draw(Renderer& renderer, const Transform& toWorld, float opacity) override;

private:
	Ref<SpriteFrame> frame_;
	Ref<Texture> texture_;
	Rect texturePart_;
	float nineSliceInset_ = -1.0f;
	bool flippedX_ = false;
};

} // namespace engine
