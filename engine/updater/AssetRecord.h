#pragma once

#include <map>
#include <string>
#include <vector>

namespace engine {

/// What a folder of downloaded assets holds, by the manifests that brought it, and what is still to be done
/// until that is true. It is kept in the folder's file `.assets`. An update writes it once, before it moves
/// or removes any file: that makes the new version the folder's own, and whoever comes next can finish the
/// moves.
struct AssetRecord {
	struct Entry {
		std::string sha256;             // empty when the asset isn't whole any more
		std::vector<std::string> files; // below the folder
	};
	using Entries = std::map<std::string, Entry>; // by the assets' paths
	struct Move {
		std::string from; // both below the folder
		std::string to;
	};

	std::map<std::string, Entries> manifests; // by their names
	std::string latest;                       // the one that was updated last
	std::vector<std::string> removals;        // files, done before the moves
	std::vector<Move> moves;

	/// The folder's path ends with "/". One without a record holds nothing.
	static AssetRecord read(const std::string& folder);
	/// False when the disk refuses; the record before it is then still there.
	bool write(const std::string& folder) const;

	/// Does what is still to be done in a folder, if anything is. To be called before the folder is read for
	/// the first time, as the game may have ended in the middle. May be repeated at any time. False when the
	/// disk refuses, and the rest then stays due, or when there is no writable folder.
	static bool finishMoves(const std::string& folder);
};

/// Where an update gathers its files, below the folder of assets.
inline constexpr const char* kIncomingFolder = ".incoming/";
/// The manifest of the last update, below the folder of assets.
inline constexpr const char* kStoredManifest = "project.manifest";

} // namespace engine
