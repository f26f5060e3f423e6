#pragma once

#include "assets/draw/Picture.h"

#include <filesystem>
#include <string>
#include <vector>

namespace art {

/// Gathers pictures and writes them as sprite sheets, which `DESIGN.md` describes: each picture cut down to
/// its ink, set side by side on as few sheets as they need.
class SpriteSheet {
public:
	/// Pictures of a mask are painted in `tint` by the game, if it isn't transparent.
	explicit SpriteSheet(Picture::Kind kind = Picture::Kind::Colour, Colour tint = Colour{0, 0, 0, 0});

	/// A name that the sheet has already keeps its picture.
	void add(const std::string& name, Picture picture);
	bool isEmpty() const { return frames_.empty(); }
	/// Writes "base_1.plist" with "base_1.png" and so on, in place of all earlier ones.
	void write(const std::filesystem::path& folder, const std::string& base);

private:
	struct Frame {
		std::string name;
		Picture picture;
		int x, y, width, height; // the ink, in the picture's own pixels
		int sheetX = 0, sheetY = 0;
	};
	/// As many frames, side by side, as one image holds.
	struct Sheet {
		std::vector<const Frame*> frames;
		int side;
		int height;
	};

	static int sideFor(const Frame& frame);
	std::vector<Sheet> arrange();
	void writeImage(const Sheet& sheet, const std::filesystem::path& file) const;
	void writeList(const Sheet& sheet, const std::filesystem::path& file) const;

	std::vector<Frame> frames_;
	Picture::Kind kind_;
	Colour tint_;
};

} // namespace art
