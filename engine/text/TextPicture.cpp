/*
 * Lays out a text with Pango, draws it with Cairo and hands the pixels to a texture. `of` first
 * looks for an equal picture among those used last. Making a picture only lays the text out, which
 * is enough for its size; the first call of `texture` draws it and lets go of the layout. Until
 * then the ink's rectangle is worked out from the layout, afterwards it is the one that the
 * drawing stored. Layout and canvas count y downwards, the text's box upwards, and `inBox`
 * converts between them.
 */
#include "engine/text/TextPicture.h"

#include "engine/scene/Director.h"
#include "engine/text/Blur.h"
#include "engine/text/Fonts.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>
#include <list>

namespace engine {

namespace {

constexpr std::size_t kPicturesKept = 64; // by the cache, besides those that labels hold
constexpr float kSmallestFont = 0.5f;     // units; smaller text is none
constexpr float kLargestFont = 2000.0f;
constexpr float kLargestSide = 4096.0f;    // pixels of a texture
constexpr float kWidestFirmOutline = 0.2f; // font sizes
constexpr float kGlowWidth = 0.12f;        // around the letters, as a share of the font size
constexpr float kUnitsPerPango = 1.0f / PANGO_SCALE;

using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;
using Pen = std::unique_ptr<cairo_t, decltype(&cairo_destroy)>;

int toPango(float units) {
	return static_cast<int>(std::lround(units * PANGO_SCALE));
}

/// Blanks beside a line break would push a centred line aside.
std::string withoutBlanksAtBreaks(const std::string& text) {
	std::string result;
	for (const char c : text) {
		// With a break between "one  " and " two", the two blanks before it are erased here and
		// the one after it is skipped below, which leaves "one" and "two".
		if (c == '\n')
			result.erase(result.find_last_not_of(' ') + 1); // npos + 1 is 0
		if (c != ' ' || !result.ends_with('\n'))
			result += c;
	}
	return result;
}

/// Pango takes only sound UTF-8.
void setText(PangoLayout* layout, const std::string& text) {
	char* sound = g_utf8_make_valid(text.data(), static_cast<gssize>(text.size()));
	pango_layout_set_text(layout, sound, -1);
	g_free(sound);
}

void setFont(PangoLayout* layout, const TextStyle& style) {
	PangoFontDescription* font = pango_font_description_new();
	pango_font_description_set_family(font, Fonts::get().familiesOf(style.font).c_str());
	pango_font_description_set_absolute_size(font, toPango(std::min(style.fontSize, kLargestFont)));
	pango_layout_set_font_description(layout, font);
	pango_font_description_free(font);
}

PangoLayout* newLayout(const std::string& text, const TextStyle& style) {
	PangoLayout* layout = pango_layout_new(Fonts::get().context());
	setFont(layout, style);
	const bool isCentred = style.horizontal == HorizontalAlignment::Centre;
	setText(layout, isCentred ? withoutBlanksAtBreaks(text) : text);
	pango_layout_set_alignment(layout, isCentred ? PANGO_ALIGN_CENTER : PANGO_ALIGN_LEFT);
	pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
	// Without a width Pango breaks lines only where the text does, and centres them within the
	// longest one.
	if (style.box.width > 0.0f)
		pango_layout_set_width(layout, toPango(style.box.width));

	if (style.underlined) {
		PangoAttrList* attributes = pango_attr_list_new();
		pango_attr_list_insert(attributes, pango_attr_underline_new(PANGO_UNDERLINE_SINGLE));
		pango_layout_set_attributes(layout, attributes);
		pango_attr_list_unref(attributes);
	}
	return layout;
}

void setColour(cairo_t* pen, Colour colour) {
	cairo_set_source_rgba(pen, colour.r / 255.0, colour.g / 255.0, colour.b / 255.0, colour.a / 255.0);
}

/// A very wide outline would run together to a lump; it softens towards its edge instead.
bool isOutlineSoft(const TextStyle& style) {
	// At font size 20 the limit is 4: a width of 3 stays firm, 5 goes soft.
	return style.hasOutline() && style.outlineWidth > style.fontSize * kWidestFirmOutline;
}

/// How far the letters with their firm outline, if any, reach around the letters alone.
float firmReach(const TextStyle& style) {
	return style.hasOutline() && !isOutlineSoft(style) ? style.outlineWidth : 0.0f;
}

float glowReach(const TextStyle& style) {
	return firmReach(style) + style.fontSize * kGlowWidth;
}

/// The letters, made thicker by `reach` units all around.
void drawLetters(cairo_t* pen, PangoLayout* layout, float reach) {
	cairo_new_path(pen);
	pango_cairo_layout_path(pen, layout);
	// A stroke lies half on each side of the contour, hence twice the reach. The path is preserved
	// because the fill below still needs it.
	if (reach > 0.0f) {
		cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
		cairo_set_line_width(pen, 2.0 * reach);
		cairo_stroke_preserve(pen);
	}
	cairo_fill(pen);
}

/// A canvas whose origin is the layout's, in units.
Pen penOn(cairo_surface_t* surface, const Rect& area, float pixelsPerUnit) {
	Pen pen(cairo_create(surface), &cairo_destroy);
	// Scaling comes first, so that the shift counts in units: with the left edge at 3 and 2 pixels
	// a unit, 3 lands on pixel 0 and 5 on pixel 4.
	cairo_scale(pen.get(), pixelsPerUnit, pixelsPerUnit);
	cairo_translate(pen.get(), -area.minX(), -area.minY());
	return pen;
}

/// Draws the letters' soft silhouette in one colour.
void drawSoftly(cairo_surface_t* canvas, PangoLayout* layout, const Rect& area, float pixelsPerUnit,
                Colour colour, Vec2 offset, float reach, float blur) {
	const int width = cairo_image_surface_get_width(canvas);
	const int height = cairo_image_surface_get_height(canvas);
	const Surface silhouette(cairo_image_surface_create(CAIRO_FORMAT_A8, width, height),
	                         &cairo_surface_destroy);
	{
		const Pen pen = penOn(silhouette.get(), area, pixelsPerUnit);
		// The offset counts y upwards, the canvas downwards: (2, -3) moves the silhouette 2 to the
		// right and 3 down.
		cairo_translate(pen.get(), offset.x, -offset.y);
		drawLetters(pen.get(), layout, reach);
	}
	// The blur changes the bytes behind Cairo's back, so pending drawing must be flushed to them
	// first and Cairo told of the change afterwards.
	cairo_surface_flush(silhouette.get());
	// A blur of 3 units at 2 pixels a unit is a radius of 6, done as three passes of 2. Below 1.5
	// pixels the reach rounds to 0 and the edge stays hard.
	blurMask(cairo_image_surface_get_data(silhouette.get()), width, height,
	         cairo_image_surface_get_stride(silhouette.get()), blur * pixelsPerUnit);
	cairo_surface_mark_dirty(silhouette.get());

	const Pen pen(cairo_create(canvas), &cairo_destroy);
	setColour(pen.get(), colour);
	cairo_mask_surface(pen.get(), silhouette.get(), 0.0, 0.0);
}

void drawInColours(cairo_surface_t* canvas, PangoLayout* layout, const Rect& area, float pixelsPerUnit,
                   const TextStyle& style) {
	if (style.hasShadow())
		drawSoftly(canvas, layout, area, pixelsPerUnit, style.shadow, style.shadowOffset, 0.0f,
		           style.shadowBlur);
	// Half the reach thickens the letters and half blurs them, so the glow fades out at the full
	// reach. At font size 50 with a firm outline of 5 that is 5 + 6 = 11: the edge lies at 5.5 and
	// runs out between 0 and 11.
	if (style.hasGlow())
		drawSoftly(canvas, layout, area, pixelsPerUnit, style.glow, {}, glowReach(style) * 0.5f,
		           glowReach(style) * 0.5f);
	if (isOutlineSoft(style))
		drawSoftly(canvas, layout, area, pixelsPerUnit, style.outline, {}, style.outlineWidth * 0.5f,
		           style.outlineWidth * 0.5f);
	const Pen pen = penOn(canvas, area, pixelsPerUnit);
	if (firmReach(style) > 0.0f) {
		setColour(pen.get(), style.outline);
		drawLetters(pen.get(), layout, style.outlineWidth);
	}
	setColour(pen.get(), style.text);
	drawLetters(pen.get(), layout, 0.0f);
}

/// The canvas' pixels, row after row without gaps; colours in the order red, green, blue, opacity.
std::vector<std::uint8_t> pixelsOf(cairo_surface_t* canvas) {
	cairo_surface_flush(canvas);
	const bool isMask = cairo_image_surface_get_format(canvas) == CAIRO_FORMAT_A8;
	const int width = cairo_image_surface_get_width(canvas);
	const int height = cairo_image_surface_get_height(canvas);
	const std::uint8_t* row = cairo_image_surface_get_data(canvas);
	std::vector<std::uint8_t> pixels;
	pixels.reserve(static_cast<std::size_t>(width) * height * (isMask ? 1 : 4));
	for (int y = 0; y < height; ++y, row += cairo_image_surface_get_stride(canvas)) {
		if (isMask) {
			pixels.insert(pixels.end(), row, row + width);
			continue;
		}
		for (int x = 0; x < width; ++x) {
			// Cairo keeps a pixel as one number with opacity in the top byte, so shifts work in
			// either byte order: 0x80402010 gives 0x40, 0x20, 0x10, 0x80. The colours stay
			// multiplied by the opacity.
			const std::uint32_t pixel = reinterpret_cast<const std::uint32_t*>(row)[x];
			for (const int shift : {16, 8, 0, 24})
				pixels.push_back(static_cast<std::uint8_t>(pixel >> shift));
		}
	}
	return pixels;
}

/// As sharp as the picture can show it, and never coarser than images are.
float bestSharpness() {
	const Director& director = Director::get();
	return std::max(director.contentScaleFactor(),
	                director.pictureSize().width / director.visibleRect().size.width);
}

} // namespace

Ref<TextPicture> TextPicture::of(const std::string& text, const TextStyle& style) {
	// The latest ones, the very latest in front. Never destroyed, as the graphics go before it.
	static std::list<Ref<TextPicture>>& latest = *new std::list<Ref<TextPicture>>;
	TextStyle look = style;
	if (look.isPlain())
		look.text = kWhite; // a mask serves every colour
	// Sharpness is part of the match: once it changes, older pictures are no longer found and drop
	// off the end as new ones come in.
	const float sharpness = bestSharpness();
	const auto known = std::find_if(latest.begin(), latest.end(), [&](const Ref<TextPicture>& picture) {
		return picture->text_ == text && picture->style_ == look && picture->sharpness_ == sharpness;
	});
	if (known != latest.end()) {
		latest.splice(latest.begin(), latest, known);
		return latest.front();
	}
	latest.push_front(Ref<TextPicture>::adopt(new TextPicture(text, look)));
	if (latest.size() > kPicturesKept)
		latest.pop_back();
	return latest.front();
}

TextPicture::TextPicture(const std::string& text, const TextStyle& style)
	: text_(text), style_(style), sharpness_(bestSharpness()), size_(style.box) {
	// The negated comparison also turns away a font size that is not a number. Without a layout
	// the size stays that of the box, and nothing is drawn.
	if (!(style.fontSize >= kSmallestFont) || Fonts::get().isEmpty())
		return;
	layout_.reset(newLayout(text, style));
	PangoRectangle logical;
	pango_layout_get_extents(layout_.get(), nullptr, &logical);
	const Size textSize(static_cast<float>(logical.width) * kUnitsPerPango,
	                    static_cast<float>(logical.height) * kUnitsPerPango);
	if (size_.width <= 0.0f)
		size_.width = textSize.width;
	if (size_.height <= 0.0f)
		size_.height = textSize.height;
	// Text 60 high in a box of 100 starts 20 down; text 140 high starts at -20 and sticks out
	// equally above and below.
	if (style.vertical == VerticalAlignment::Centre)
		layoutOrigin_.y = (size_.height - textSize.height) * 0.5f;
}

bool TextPicture::isSharp() const {
	return sharpness_ == bestSharpness();
}

Rect TextPicture::inkRect() const {
	return layout_ ? inBox(inkInLayout()) : inkRect_;
}

Texture* TextPicture::texture() {
	if (layout_) {
		draw();
		layout_ = nullptr;
	}
	return texture_.get();
}

/// From a place in the layout, y downwards, to one in the text's box.
Rect TextPicture::inBox(const Rect& place) const {
	// In a box 100 high with the layout 20 down, a place from y 10 to 40 gets its lower edge at
	// 100 - 20 - 40 = 40 and its upper one at 70.
	return {layoutOrigin_.x + place.minX(), size_.height - layoutOrigin_.y - place.maxY(), place.size.width,
	        place.size.height};
}

/// Everything that letters and effects cover, from the layout's top-left corner, y downwards.
Rect TextPicture::inkInLayout() const {
	PangoRectangle ink;
	pango_layout_get_extents(layout_.get(), &ink, nullptr);
	if (ink.width <= 0 || ink.height <= 0)
		return {};
	float left = style_.hasOutline() ? style_.outlineWidth : 0.0f;
	if (style_.hasGlow())
		left = std::max(left, glowReach(style_));
	float right = left, top = left, bottom = left;
	// A shadow widens the sides unequally. With offset (4, -6), blur 5 and no outline or glow the
	// reach is 10, which makes 6 on the left, 14 on the right, 4 above and 16 below.
	if (style_.hasShadow()) {
		const float reach = firmReach(style_) + style_.shadowBlur * 2.0f;
		left = std::max(left, reach - style_.shadowOffset.x);
		right = std::max(right, reach + style_.shadowOffset.x);
		top = std::max(top, reach + style_.shadowOffset.y);
		bottom = std::max(bottom, reach - style_.shadowOffset.y);
	}
	const Rect letters(static_cast<float>(ink.x) * kUnitsPerPango, static_cast<float>(ink.y) * kUnitsPerPango,
	                   static_cast<float>(ink.width) * kUnitsPerPango,
	                   static_cast<float>(ink.height) * kUnitsPerPango);
	return {letters.minX() - left, letters.minY() - top, letters.size.width + left + right,
	        letters.size.height + top + bottom};
}

void TextPicture::draw() {
	Rect area = inkInLayout();
	if (area.size.isEmpty())
		return;
	const float longest = std::max(area.size.width, area.size.height);
	// Very large text is drawn coarser to fit a texture: 3000 units at 2 pixels each would take
	// 6000, so it gets 4092 / 3000, about 1.36. The 4 pixels set aside cover the rounding and the
	// empty border.
	const float pixelsPerUnit = std::min(sharpness_, (kLargestSide - 4.0f) / longest);
	const float pixel = 1.0f / pixelsPerUnit;

	// Whole pixels, and an empty one all around so that the edge stays smooth when the label is turned.
	const float left = std::floor(area.minX() * pixelsPerUnit) - 1.0f;
	const float top = std::floor(area.minY() * pixelsPerUnit) - 1.0f;
	// Ink from -0.3 to 10.2 at 2 pixels a unit runs from -0.6 to 20.4, so left is -2, the right
	// end 22 and the width 24.
	const int width = static_cast<int>(std::ceil(area.maxX() * pixelsPerUnit) + 1.0f - left);
	const int height = static_cast<int>(std::ceil(area.maxY() * pixelsPerUnit) + 1.0f - top);
	// The area becomes exactly what the canvas covers. The pen's origin and the rectangle stored
	// below both rest on it; with the unrounded one the texture would be stretched slightly.
	area = Rect(left * pixel, top * pixel, static_cast<float>(width) * pixel,
	            static_cast<float>(height) * pixel);

	const bool isMask = style_.isPlain();
	const Surface canvas(
		cairo_image_surface_create(isMask ? CAIRO_FORMAT_A8 : CAIRO_FORMAT_ARGB32, width, height),
		&cairo_surface_destroy);
	if (isMask)
		drawLetters(penOn(canvas.get(), area, pixelsPerUnit).get(), layout_.get(), 0.0f);
	else
		drawInColours(canvas.get(), layout_.get(), area, pixelsPerUnit, style_);
	texture_ = Texture::fromPixels(width, height, isMask ? Texture::Kind::Mask : Texture::Kind::Colour,
	                               pixelsOf(canvas.get()));
	inkRect_ = inBox(area);
}

} // namespace engine
