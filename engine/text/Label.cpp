/*
 * Keeps a text with its style and shows it through a picture from TextPicture, which does the
 * layout and the drawing. The setters store their values, drop the picture and mark the size as
 * due. The next call that needs the picture, be it for the size, the ink or the drawing, fetches
 * one, so several setters in a row cost at most one layout.
 */
#include "engine/text/Label.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/text/TextPicture.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

/// Whether any of a rectangle of node space shows in the window.
bool isInView(const Rect& rect, const Transform& toWorld) {
	// The absolute values give the upright box around the turned rectangle: 100 by 20 after a
	// quarter turn (a 0, b 1, c -1, d 0) becomes 20 by 100.
	const Vec2 middle = toWorld.apply(rect.centre());
	const float width = std::abs(toWorld.a) * rect.size.width + std::abs(toWorld.c) * rect.size.height;
	const float height = std::abs(toWorld.b) * rect.size.width + std::abs(toWorld.d) * rect.size.height;
	const Rect around(middle.x - width * 0.5f, middle.y - height * 0.5f, width, height);
	return around.intersects(Director::get().visibleRect());
}

} // namespace

Label::Label(std::string text, std::string font, float fontSize) : text_(std::move(text)) {
	style_.font = std::move(font);
	style_.fontSize = fontSize;
	setAnchor(0.5f, 0.5f);
	setSizeIsDue();
}

Label::~Label() = default;

void Label::setText(const std::string& text) {
	if (text == text_)
		return;
	text_ = text;
	refresh();
}

void Label::setFontSize(float fontSize) {
	style_.fontSize = fontSize;
	refresh();
}

void Label::setTextColour(Colour colour) {
	style_.text = colour;
	refresh();
}

void Label::setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical) {
	style_.horizontal = horizontal;
	style_.vertical = vertical;
	refresh();
}

void Label::setBox(float width, float height) {
	style_.box = Size(std::max(width, 0.0f), std::max(height, 0.0f));
	refresh();
}

void Label::setOutline(Colour colour, float width) {
	style_.outline = colour;
	style_.outlineWidth = width;
	refresh();
}

void Label::setShadow(Colour colour, Vec2 offset, float blur) {
	style_.shadow = colour;
	style_.shadowOffset = offset;
	style_.shadowBlur = std::max(blur, 0.0f);
	refresh();
}

void Label::setGlow(Colour colour) {
	style_.glow = colour;
	refresh();
}

void Label::setUnderline(bool underlined) {
	style_.underlined = underlined;
	refresh();
}

Rect Label::inkRect() const {
	return picture().inkRect();
}

void Label::copyTextFrom(const Label& other) {
	text_ = other.text_;
	style_ = other.style_;
	refresh();
}

void Label::refresh() {
	picture_ = nullptr;
	setSizeIsDue();
}

TextPicture& Label::picture() const {
	if (!picture_ || !picture_->isSharp())
		picture_ = TextPicture::of(text_, style_);
	return *picture_;
}

void Label::measure() const {
	setMeasuredSize(picture().size());
}

void Label::draw(Renderer& renderer, const Transform& toWorld, float opacity) {
	TextPicture& text = picture();
	// A grid of letters has many pages; each text is drawn when its page comes into view.
	const float margin = style_.fontSize; // for what reaches beyond the text's size
	const Rect reach(-margin, -margin, text.size().width + 2.0f * margin, text.size().height + 2.0f * margin);
	if (!isInView(reach, toWorld))
		return;
	// This has to come before `inkRect` below: the first call draws the text, and only then is the
	// rectangle the one that the texture covers, rounded to whole pixels.
	Texture* texture = text.texture();
	if (!texture)
		return;
	// A mask holds only coverage, so the letters' colour comes in here. A coloured picture already
	// contains it, and only the tint is left to apply.
	const bool isMask = texture->kind() == Texture::Kind::Mask;
	renderer.drawRect(texture, text.inkRect(), Rect(0.0f, 0.0f, 1.0f, 1.0f), toWorld,
	                  isMask ? style_.text * colour() : colour(), opacity);
}

} // namespace engine
