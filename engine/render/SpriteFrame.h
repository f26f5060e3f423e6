#pragma once

#include "engine/core/Colour.h"
#include "engine/render/Texture.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace engine {

/// One picture of a sprite sheet.
struct SpriteFrame : RefCounted {
	Ref<Texture> texture;
	/// Where the ink lies in the texture, in pixels from its top-left corner, with a rim of empty pixels that
	/// keeps its edge smooth when it is turned or scaled.
	Rect pixels;
	/// Where the ink lies in the full picture, and how large that is, in
	/// design units from its lower-left corner.
	Vec2 inkOrigin;
	Size inkSize;
	Size size;
	/// What a mask is painted with; white for pictures in colour.
	Colour tint;
};

/// The pictures of all loaded sprite sheets, by name. `DESIGN.md` describes a sheet's files.
class SpriteFrameCache {
public:
	static SpriteFrameCache& get();

	/// Adds the frames that a property list names, cut from an image file. Both are found
	/// through the search folders. A missing or broken file adds nothing and is told in the
	/// log. A frame covers those of the same name that were there before. A sheet that is
	/// there already changes nothing.
	void addSheet(const std::string& propertyList, const std::string& image);
	/// Removes the frames that this property list added; what they had covered is back. The sheet's image
	/// stays ready for the next time until `forgetRemoved`, so that selecting the same language again decodes
	/// nothing.
	void removeSheet(const std::string& propertyList);
	void forgetRemoved();
	/// Null, with one log line a name, when no loaded sheet has such a frame.
	Ref<SpriteFrame> frame(const std::string& name);
	bool has(const std::string& name) const { return frames_.count(name) != 0; }
	void clear();

private:
	struct Sheet;

	SpriteFrameCache() = default;
	~SpriteFrameCache();
	Sheet* sheetOf(const std::string& propertyList, const std::string& image);
	void show(Sheet& sheet);
	void addFrames(const Sheet& sheet);

	std::unordered_map<std::string, Ref<SpriteFrame>> frames_;
	std::vector<std::unique_ptr<Sheet>> sheets_; // those shown in the order in which they cover each other
	std::unordered_set<std::string> complaints_; // frames and sheets that the log has told about
};

} // namespace engine
