#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"

#include <cstdint>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace engine {

/// An image for drawing. Its size is known at once; its pixels are decoded and handed to the graphics when it
/// is first drawn, so a game without a window never needs them.
class Texture : public RefCounted {
public:
	enum class Kind {
		Colour, // red, green, blue and opacity, multiplied
		Mask,   // opacity alone; the sprite's colour paints it
	};

	/// Reads the size from the head of a PNG file. Null, with a log line,
	/// when the file is missing or no such image.
	static Ref<Texture> fromFile(const std::string& name, Kind kind = Kind::Colour);
	/// From rows of pixels, top row first: 4 bytes each for `Colour` (multiplied by opacity), 1 for `Mask`.
	static Ref<Texture> fromPixels(int width, int height, Kind kind, std::vector<std::uint8_t> pixels);
	/// Takes over a texture that was made by drawing into it.
	static Ref<Texture> fromGraphics(int width, int height, unsigned glName);
	~Texture() override;

	int pixelWidth() const { return width_; }
	int pixelHeight() const { return height_; }
	/// In design units.
	Size size() const;
	Kind kind() const { return kind_; }
	/// For an image that fills the screen: without the smaller copies that keep a shrunk one calm, a software
	/// GPU draws it faster. To be called before it is first drawn.
	void leaveOutSmallerCopies() { hasSmallerCopies_ = false; }

	/// The name that the graphics know the texture by, uploaded now if
	/// need be; 0 when its pixels can't be had.
	unsigned glName();
	/// Gives the graphics' memory back if the image hasn't been drawn since the last call. It is read from
	/// its file again when it is next drawn.
	void restIfUnseen();

	/// The graphics of all textures are gone, or about to go. Those from files and
	/// pixels are uploaded anew when they are next drawn.
	static void forgetGraphics();

private:
	Texture(int width, int height, Kind kind);
	bool decodeFile(std::vector<std::uint8_t>& pixels) const;
	void upload();

	std::string file_;
	std::vector<std::uint8_t> pixels_; // kept for the next upload; a file's pixels are read from there again
	int width_;
	int height_;
	Kind kind_;
	unsigned glName_ = 0;
	int graphics_; // the graphics that `glName_` belongs to, counted up each time they go
	bool broken_ = false;
	bool hasSmallerCopies_ = true;
	bool isSeen_ = false; // drawn since the last `restIfUnseen`
};

/// Keeps one texture an image file, for as long as something shows it or it is asked to keep it.
class TextureCache {
public:
	static TextureCache& get();

	/// Null when the file can't be used; a file is complained about once.
	Ref<Texture> texture(const std::string& fileName, Texture::Kind kind = Texture::Kind::Colour);
	/// Lets go of all textures that nothing shows.
	void removeUnused();
	/// Files may have changed: all but the game's own are read anew by whoever asks for them next.
	void forgetDownloaded();
	/// Lets all images rest that haven't been drawn since the last call.
	void restUnseen();
	/// Lets go of everything, for good: before the graphics are taken down.
	void clear();

private:
	std::unordered_map<std::string, Ref<Texture>> textures_; // by path; null for a file that is no image
	std::unordered_set<std::string> missing_;
};

} // namespace engine
