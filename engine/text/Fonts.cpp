#include "engine/text/Fonts.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include <algorithm>
#include <cctype>
#include <cstdint>

namespace engine {

namespace {

constexpr char kFontFolder[] = "fonts";
constexpr char kUsualFont[] = "arial"; // steps in for missing fonts and characters

/// "fonts/Marker Felt.ttf" and "Marker Felt" both give "marker felt".
std::string plainName(std::string_view font) {
	font.remove_prefix(font.rfind('/') + 1); // npos + 1 is 0
	std::string name(font.substr(0, font.rfind('.')));
	std::transform(name.begin(), name.end(), name.begin(),
	               [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
	return name;
}

bool isFontFile(const std::string& path) {
	return path.ends_with(".ttf") || path.ends_with(".otf") || path.ends_with(".TTF") ||
	       path.ends_with(".OTF");
}

std::uint32_t bigEndian(const std::string& data, std::size_t at, int bytes) {
	std::uint32_t value = 0;
	for (int i = 0; i < bytes; ++i)
		value = value << 8 | static_cast<std::uint8_t>(data[at + static_cast<std::size_t>(i)]);
	return value;
}

/// A font file begins with a list of its tables, which tells where each of them lies. One that was cut off
/// still counts as a font for the layout, which then shows gaps in place of letters.
bool isWhole(const std::string& font) {
	constexpr std::size_t kHeader = 12; // bytes
	constexpr std::size_t kEntry = 16;
	if (font.size() < kHeader)
		return false;
	const std::size_t tables = bigEndian(font, 4, 2);
	if (font.size() < kHeader + tables * kEntry)
		return false;
	for (std::size_t at = kHeader; at < kHeader + tables * kEntry; at += kEntry)
		if (std::uint64_t{bigEndian(font, at + 8, 4)} + bigEndian(font, at + 12, 4) > font.size())
			return false;
	return true;
}

/// The name by which the layout knows a font file; empty when it is no font, or a damaged one.
std::string familyOfFile(const std::string& path) {
	if (!isWhole(Files::get().read(path).value_or("")))
		return {};
	int faces = 0;
	FcPattern* pattern = FcFreeTypeQuery(reinterpret_cast<const FcChar8*>(path.c_str()), 0, nullptr, &faces);
	if (!pattern)
		return {};
	FcChar8* family = nullptr;
	std::string name;
	if (FcPatternGetString(pattern, FC_FAMILY, 0, &family) == FcResultMatch)
		name = reinterpret_cast<const char*>(family);
	FcPatternDestroy(pattern);
	return name;
}

PangoContext* newContext(FcConfig* config) {
	PangoFontMap* map = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
	pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(map), config);
	PangoContext* context = pango_font_map_create_context(map);
	g_object_unref(map);

	// Letters keep their shape and distance at every size, and the machine's language has no say.
	cairo_font_options_t* options = cairo_font_options_create();
	cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
	cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
	cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
	pango_cairo_context_set_font_options(context, options);
	cairo_font_options_destroy(options);
	pango_context_set_round_glyph_positions(context, FALSE);
	pango_context_set_language(context, pango_language_from_string("en"));
	return context;
}

} // namespace

Fonts& Fonts::get() {
	// Never destroyed, since labels may outlive everything else.
	static Fonts& fonts = *new Fonts;
	return fonts;
}

Fonts::Fonts() {
	// An empty configuration names no folder of the system. Made the current one,
	// it also keeps Pango from reading the system's.
	FcConfig* config = FcConfigCreate();
	for (const std::string& path : Files::get().list(kFontFolder)) {
		if (!isFontFile(path))
			continue;
		const std::string family = familyOfFile(path);
		if (family.empty() ||
		    !FcConfigAppFontAddFile(config, reinterpret_cast<const FcChar8*>(path.c_str()))) {
			log("Font \"%s\" is damaged: other fonts stand in for it", path.c_str());
			reported_.insert(plainName(path));
			continue;
		}
		families_[plainName(path)] = family;
	}
	FcConfigSetCurrent(config);
	if (families_.empty()) {
		log("There are no fonts in the folder \"%s\": no text shows", kFontFolder);
	} else {
		const auto usual = families_.find(kUsualFont);
		usualFamily_ = (usual != families_.end() ? usual : families_.begin())->second;
		context_ = newContext(config);
	}
	FcConfigDestroy(config);
}

const std::string& Fonts::familiesOf(const std::string& font) {
	const auto [entry, isFirst] = found_.try_emplace(font);
	if (!isFirst)
		return entry->second;
	const auto family = families_.find(plainName(font));
	if (family == families_.end() && reported_.insert(plainName(font)).second)
		log("Font \"%s\" is missing: \"%s\" stands in for it", font.c_str(), usualFamily_.c_str());
	entry->second = family == families_.end() ? usualFamily_ : family->second + "," + usualFamily_;
	return entry->second;
}

} // namespace engine
