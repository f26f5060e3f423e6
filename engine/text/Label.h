#pragma once

#include "engine/scene/Node.h"
#include "engine/text/TextStyle.h"

#include <string>

namespace engine {

class TextPicture;

/// Text in any script. The font is a file of the game's font folder ("fonts/arial.ttf") or a name ("Arial"),
/// which stands for the file of that name; characters that it lacks come from the game's other fonts. Without
/// a box the label is as large as its text, whose lines are equally high in all scripts; in a box the text
/// wraps and is aligned. Outline, shadow and glow reach beyond that size. Its anchor is its centre.
class Label : public Node {
public:
	Label(std::string text, std::string font, float fontSize);
	~Label() override;
	static Ref<Label> create(const std::string& text, const std::string& font, float fontSize) {
		return makeRef<Label>(text, font, fontSize);
	}

	const std::string& text() const { return text_; }
	void setText(const std::string& text);
	float fontSize() const { return style_.fontSize; }
	void setFontSize(float fontSize);
	/// The letters' colour; `setColour` tints the whole label, outline included.
	void setTextColour(Colour colour);
	Colour textColour() const { return style_.text; }
	void setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical = VerticalAlignment::Top);
	/// 0 leaves that side to the text. Text wraps at the width; what is higher than the box shows beyond it.
	void setBox(float width, float height);
	/// One that is much wider than the letters are strong softens towards its edge.
	void setOutline(Colour colour, float width);
	void setShadow(Colour colour, Vec2 offset, float blur);
	void setGlow(Colour colour);
	void setUnderline(bool underlined);

	/// What the letters and their effects cover, in the label's own space. Marks above and below letters
	/// reach beyond the label's size.
	Rect inkRect() const;

	/// Text, font and look of another label; its place and size stay its own.
	void copyTextFrom(const Label& other);

protected:
	void measure() const override;
	void draw(Renderer& renderer, const Transform& toWorld, float opacity) override;

private:
	TextPicture& picture() const;
	void refresh();

	std::string text_;
	TextStyle style_;
	mutable Ref<TextPicture> picture_; // shared with equal labels; null until it is needed
};

} // namespace engine
