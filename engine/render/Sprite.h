#pragma once

#include "engine/render/SpriteFrame.h"
#include "engine/scene/Node.h"

#include <string>

namespace engine {

/// A picture: a whole image file, or a frame of a loaded sprite sheet. Its anchor is its
/// centre. A picture that can't be had is told in the log and leaves a gap: an empty
/// sprite of size 0, which everything else may treat as usual.
class Sprite : public Node {
public:
	Sprite();
	static Ref<Sprite> create() { return makeRef<Sprite>(); }
	static Ref<Sprite> withFile(const std::string& fileName);
	static Ref<Sprite> withFrame(const std::string& frameName);
	static Ref<Sprite> withFrame(const Ref<SpriteFrame>& frame);

	// Each of these also gives the sprite the picture's size.
	void setFile(const std::string& fileName);
	void setFrame(const std::string& frameName);
	void setFrame(const Ref<SpriteFrame>& frame);
	/// A part of the texture, in design units from its top-left corner.
	void setTexture(const Ref<Texture>& texture, const Rect& part);
	/// Another picture, the sprite's size and place kept.
	void replaceTexture(const Ref<Texture>& texture);

	bool hasPicture() const { return texture_.get() != nullptr; }
	Texture* texture() const { return texture_.get(); }
	/// Null when the picture comes from a texture of its own.
	const Ref<SpriteFrame>& frame() const { return frame_; }
	/// The part of the texture that shows, in shares of it from its top-left corner.
	const Rect& texels() const { return texels_; }
	/// Where that part lies in the sprite's own space, as long as the sprite isn't flipped.
	Rect inkRect() const;
	/// The sprite's colour over its picture's tint.
	Colour paint() const;

	void setFlippedX(bool flipped) { flippedX_ = flipped; }

	/// A picture always fills the sprite's content size. With an inset, in units, its corners keep their
	/// shape then, and only edges and middle stretch; 0 stretches the whole picture.
	void setNineSlice(float inset) { nineSliceInset_ = inset; }

protected:
	void draw(Renderer& renderer, const Transform& toWorld, float opacity) override;

private:
	void show(const Ref<Texture>& texture, const Rect& pixels);
	void drawNineSlice(Renderer& renderer, const Transform& toWorld, float opacity);

	Ref<SpriteFrame> frame_;
	Ref<Texture> texture_;
	Rect texels_;
	Rect ink_; // where the texture's part lies in the picture, and how large that is, in units
	Size pictureSize_;
	Colour tint_;
	float nineSliceInset_ = 0.0f;
	bool flippedX_ = false;
};

} // namespace engine
