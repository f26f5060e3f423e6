#pragma once

#include <string>
#include <vector>

/// A kind of file that the game reads. A disk, a download or a curious parent may put any bytes in its place:
/// reading them then ends soon, without a crash, and leaves the game able to go on.
struct Format {
	/// Also that of its folder in `corpus`.
	const char* name;
	/// Lets the game read a file with this content. Ends the program when the game breaks a promise about it.
	void (*read)(const std::string& content);
};
extern const std::vector<Format> formats;

/// Sets up what the formats need; call it once, before the first is read.
void prepareToRead();
