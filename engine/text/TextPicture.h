#pragma once

#include "engine/render/Texture.h"
#include "engine/text/TextStyle.h"

#include <pango/pango.h>

#include <memory>
#include <string>

namespace engine {

/// A text set in its style: measured at once, drawn when it is first
/// shown. Labels that look the same share one.
class TextPicture : public RefCounted {
public:
	/// One that exists already and is as sharp as the picture can show it, or a fresh one. The latest ones
	/// stay ready for the next label.
	static Ref<TextPicture> of(const std::string& text, const TextStyle& style);

	/// Whether it is as sharp as the picture, which may have grown, can show it.
	bool isSharp() const;
	/// In design units, without what effects add around the text.
	Size size() const { return size_; }
	/// What letters and effects cover, from the lower-left corner of the text's box. The texture lies there.
	Rect inkRect() const;
	/// Null when nothing of the text is to be seen. Text without effects
	/// gives a mask, to be painted in its colour.
	Texture* texture();

private:
	struct ReleaseLayout {
		void operator()(PangoLayout* layout) const { g_object_unref(layout); }
	};

	TextPicture(const std::string& text, const TextStyle& style);
	void draw();
	Rect inkInLayout() const;
	Rect inBox(const Rect& place) const;

	std::string text_;
	TextStyle style_;
	float sharpness_;                                    // pixels a unit
	std::unique_ptr<PangoLayout, ReleaseLayout> layout_; // until the texture is drawn
	Vec2 layoutOrigin_; // of the layout in the box, from its top-left corner, y down
	Size size_;
	Rect inkRect_; // once there is a texture
	Ref<Texture> texture_;
};

} // namespace engine
