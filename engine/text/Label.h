#pragma once

#include "engine/render/Texture.h"
#include "engine/scene/Node.h"

#include <string>

namespace engine {

enum class HorizontalAlignment { Left, Centre, Right };
enum class VerticalAlignment { Top, Centre, Bottom };

/// Text in any script. The font is a file of the search folders ("fonts/arial.ttf") or a name ("Arial"), which stands
/// for the file of that name; characters that it lacks come from the game's other fonts. Without a box the label is as
/// large as its text; in a box the text wraps and is aligned. Its anchor is its centre.
class Label : public Node {
public:
	Label(std::string text, std::string font, float fontSize);
	static Ref<Label> create(const std::string& text, const std::string& font, float fontSize) {
		return makeRef<Label>(text, font, fontSize);
	}

	const std::string& text() const { return text_; }
	void setText(const std::string& text);
	float fontSize() const { return fontSize_; }
	void setFontSize(float fontSize);
	/// The letters' colour; `setColour` tints the whole label, outline included.
	void setTextColour(Colour colour);
	Colour textColour() const { return style_.text; }
	void setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical = VerticalAlignment::Top);
	/// 0 leaves that side to the text. Text wraps at the width; what is higher than the box shows beyond it.
	void setBox(float width, float height);
	void setOutline(Colour colour, float width);
	void setShadow(Colour colour, Vec2 offset, float blur);
	void setGlow(Colour colour);
	void setUnderline(bool underlined);

protected:
	void measure() const override;
	void draw(Renderer& renderer, const Transform& toWorld, float opacity) override;

private:
	struct Style {
		Colour text = kWhite;
		Colour outline{0, 0, 0, 0};
		float outlineWidth = 0.0f;
		Colour shadow{0, 0, 0, 0};
		Vec2 shadowOffset;
		float shadowBlur = 0.0f;
		Colour glow{0, 0, 0, 0};
		bool underlined = false;
		HorizontalAlignment horizontal = HorizontalAlignment::Left;
		VerticalAlignment vertical = VerticalAlignment::Top;
		Size box;
	};

	std::string text_;
	std::string font_;
	float fontSize_;
	Style style_;
};

} // namespace engine
