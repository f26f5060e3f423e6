/*
 * Reads sprite sheets and answers for their frames by name. `addSheet` finds or reads a sheet and
 * shows it, which copies its frames into one map where later sheets cover earlier ones. Removing a
 * sheet only hides it and rebuilds that map from the sheets still shown, so the order of `sheets_`
 * decides which frame wins. Hidden sheets keep their frames, and with them the texture, until
 * `forgetRemoved`.
 */
#include "engine/render/SpriteFrame.h"

#include "engine/core/Colour.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/PropertyList.h"
#include "engine/scene/Director.h"

#include <algorithm>
#include <utility>

namespace engine {

/// A sprite sheet that has been read, shown or kept for the next time.
struct SpriteFrameCache::Sheet {
	std::string propertyList; // as the caller names it
	std::string path;         // where it was found, as the same name may mean another file later
	std::string imagePath;
	std::vector<std::pair<std::string, Ref<SpriteFrame>>> frames;
	// A hidden sheet stays in `sheets_`, but its frames are out of the map.
	bool isShown = false;
};

namespace {

constexpr float kRim = 1.0f; // pixels around the ink; sheets keep at least 2 empty ones between frames
constexpr float kLargestPicture = 16384.0f; // pixels a side, beyond which a list is taken for damaged

float number(const PropertyValue& entry, const char* key, double fallback = 0.0) {
	return static_cast<float>(entry[key].asNumber(fallback));
}

/// One frame of a sheet; null when it reaches beyond the sheet's image, or claims a size that no picture has.
Ref<SpriteFrame> readFrame(const PropertyValue& entry, const Ref<Texture>& texture, Colour tint) {
	// Example: ink at (10, 20) of 30 x 40 pixels, with left 5 and top 8 in a full picture of 50 x
	// 60. The rim makes it 32 x 42 from (9, 19). It then begins 4 from the left and 7 from the
	// top, so its lower-left corner is at (4, 60 - 7 - 42) = (4, 11), before the division into
	// units.
	const Rect ink(number(entry, "x"), number(entry, "y"), number(entry, "width"), number(entry, "height"));
	const auto width = static_cast<float>(texture->pixelWidth());
	const auto height = static_cast<float>(texture->pixelHeight());
	const bool isInside =
		ink.minX() >= 0.0f && ink.minY() >= 0.0f && ink.maxX() <= width && ink.maxY() <= height;
	if (ink.size.isEmpty() || !isInside)
		return nullptr;

	// At the image's border the rim is cut off, so the offsets below subtract the rim that is
	// really there, not `kRim`.
	const float left = std::max(ink.minX() - kRim, 0.0f);
	const float top = std::max(ink.minY() - kRim, 0.0f);
	const float right = std::min(ink.maxX() + kRim, width);
	const float bottom = std::min(ink.maxY() + kRim, height);
	const Size full(number(entry, "fullWidth", ink.size.width), number(entry, "fullHeight", ink.size.height));
	const float fromLeft = number(entry, "left") - (ink.minX() - left);
	const float fromTop = number(entry, "top") - (ink.minY() - top);
	if (full.isEmpty() ||
	    std::max({full.width, full.height, std::abs(fromLeft), std::abs(fromTop)}) > kLargestPicture)
		return nullptr;

	const float pixelsPerUnit = Director::get().contentScaleFactor();
	auto frame = makeRef<SpriteFrame>();
	frame->texture = texture;
	frame->pixels = Rect(left, top, right - left, bottom - top);
	frame->inkOrigin = Vec2(fromLeft, full.height - fromTop - frame->pixels.size.height) / pixelsPerUnit;
	frame->inkSize = frame->pixels.size / pixelsPerUnit;
	frame->size = full / pixelsPerUnit;
	frame->tint = tint;
	return frame;
}

} // namespace

SpriteFrameCache::~SpriteFrameCache() = default;

SpriteFrameCache& SpriteFrameCache::get() {
	static SpriteFrameCache cache;
	return cache;
}

// A sheet that is shown already keeps its place in the order.
void SpriteFrameCache::addSheet(const std::string& propertyList, const std::string& image) {
	Sheet* sheet = sheetOf(propertyList, image);
	if (sheet && !sheet->isShown)
		show(*sheet);
}

/// The sheet of these files, read now if it wasn't before; null when they can't be used.
SpriteFrameCache::Sheet* SpriteFrameCache::sheetOf(const std::string& propertyList,
                                                   const std::string& image) {
	const std::string path = Files::get().fullPath(propertyList);
	const std::string imagePath = Files::get().fullPath(image);
	// Both paths must match: the same list with another image is a sheet of its own. The pointer
	// returned stays good while `sheets_` grows or is reordered, as each sheet is held by a
	// `unique_ptr`.
	for (const auto& sheet : sheets_)
		if (!path.empty() && sheet->path == path && sheet->imagePath == imagePath)
			return sheet.get();

	// True only the first time since the last success, so repeated tries don't fill the log.
	const bool isFirstTry = complaints_.insert(propertyList + " " + image).second;
	std::string why = "it names no frames";
	const PropertyValue list = readPropertyList(propertyList, &why);
	if (!list["frames"].isDictionary() || imagePath.empty()) {
		if (isFirstTry)
			log("Sprite sheet \"%s\" can't be used, its pictures will be missing: %s", propertyList.c_str(),
			    imagePath.empty() ? "its image is missing" : why.c_str());
		return nullptr;
	}
	const bool isMask = list["mask"].asBool();
	const Ref<Texture> texture =
		TextureCache::get().texture(image, isMask ? Texture::Kind::Mask : Texture::Kind::Colour);
	if (!texture)
		return nullptr;

	auto sheet = std::make_unique<Sheet>();
	sheet->propertyList = propertyList;
	sheet->path = path;
	sheet->imagePath = imagePath;
	const Colour tint = colourFromText(list["tint"].asString());
	// A bad frame is left out and the rest of the sheet still loads.
	for (const auto& [name, entry] : list["frames"].asDictionary()) {
		if (const Ref<SpriteFrame> frame = readFrame(entry, texture, tint))
			sheet->frames.emplace_back(name, frame);
		else if (complaints_.insert(name).second)
			log("Sprite sheet \"%s\": frame \"%s\" lies outside of the image, so it will be missing",
			    propertyList.c_str(), name.c_str());
	}
	// Once it has worked, a later failure is worth telling again.
	complaints_.erase(propertyList + " " + image);
	sheets_.push_back(std::move(sheet));
	return sheets_.back().get();
}

/// Lays the sheet over those that are shown already.
void SpriteFrameCache::show(Sheet& sheet) {
	// Moves the sheet to the end, where it covers the others: showing B in A, B, C gives A, C, B.
	// `removeSheet` relies on this order when it rebuilds the map.
	sheet.isShown = true;
	const auto place = std::ranges::find(sheets_, &sheet, &std::unique_ptr<Sheet>::get);
	std::rotate(place, place + 1, sheets_.end());
	addFrames(sheet);
}

void SpriteFrameCache::addFrames(const Sheet& sheet) {
	for (const auto& [name, frame] : sheet.frames)
		frames_[name] = frame;
}

// Hides every sheet read under this name, as the name may have led to several paths.
void SpriteFrameCache::removeSheet(const std::string& propertyList) {
	bool isAnyGone = false;
	for (const auto& sheet : sheets_)
		if (sheet->propertyList == propertyList)
			isAnyGone |= std::exchange(sheet->isShown, false);
	if (!isAnyGone)
		return;
	// Adding the remaining sheets again in order brings back the frames that the removed one had
	// covered.
	frames_.clear();
	for (const auto& sheet : sheets_)
		if (sheet->isShown)
			addFrames(*sheet);
}

// Sheets go first: their frames hold references to the textures, which would otherwise count as
// used.
void SpriteFrameCache::forgetRemoved() {
	std::erase_if(sheets_, [](const auto& sheet) { return !sheet->isShown; });
	TextureCache::get().removeUnused();
}

Ref<SpriteFrame> SpriteFrameCache::frame(const std::string& name) {
	const auto found = frames_.find(name);
	if (found != frames_.end())
		return found->second;
	// `sheetOf` enters the names of frames it rejects into the same set, so those aren't told
	// twice.
	if (complaints_.insert(name).second)
		log("No loaded sprite sheet has the frame \"%s\": it leaves a gap", name.c_str());
	return nullptr;
}

// Forgets the complaints too, so what is still missing will be logged once more.
void SpriteFrameCache::clear() {
	frames_.clear();
	sheets_.clear();
	complaints_.clear();
}

} // namespace engine
