#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Geometry.h"

#include <string>

namespace engine {

/// `Left` is where a line begins: the right side for scripts that run that way.
enum class HorizontalAlignment { Left, Centre };
enum class VerticalAlignment { Top, Centre };

/// All that a text's look depends on besides the text itself. A colour without opacity leaves its effect out.
struct TextStyle {
	std::string font;
	float fontSize = 0.0f;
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

	bool hasOutline() const { return outline.a > 0 && outlineWidth > 0.0f; }
	bool hasShadow() const { return shadow.a > 0; }
	bool hasGlow() const { return glow.a > 0; }
	bool isPlain() const { return !hasOutline() && !hasShadow() && !hasGlow(); }
	bool operator==(const TextStyle&) const = default;
};

} // namespace engine
