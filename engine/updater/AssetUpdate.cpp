/*
 * Runs one update from start to end on the thread that calls run() or runAgain(): the small
 * version file is fetched first, the manifest only when that names something newer, and then the
 * assets whose hashes differ. Fetched files gather in the storage's folder apart, are checked and
 * unpacked there, and go to their places in a single install. A step that returns false has
 * already reported why, unless stop_ is set, so its caller simply ends. The manifest and
 * isOutdated_ outlive a run, which lets runAgain() go on with the same version or ask for a fresh
 * manifest.
 */
#include "engine/updater/AssetUpdate.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <curl/curl.h>

#include <algorithm>
#include <deque>
#include <iterator>
#include <map>
#include <utility>

namespace engine {

namespace {

constexpr std::size_t kMostDownloads = 4; // at a time

/// Writes a path the way that addresses have it, each step by itself.
std::string inAddress(const std::string& path) {
	std::string address;
	// Slashes stay as they are while the text between them is escaped, so "maps/old town.png"
	// becomes "maps/old%20town.png". At the last step find() gives npos, min() turns that into the
	// path's size, and begin then passes it and ends the loop.
	for (std::size_t begin = 0; begin <= path.size();) {
		const std::size_t end = std::min(path.find('/', begin), path.size());
		char* step = curl_easy_escape(nullptr, path.data() + begin, static_cast<int>(end - begin));
		address += (begin > 0 ? "/" : "") + std::string(step ? step : "");
		curl_free(step);
		begin = end + 1;
	}
	return address;
}

std::string withoutEnding(const std::string& name) {
	// "game.manifest" gives "game"; a name without a dot is returned whole, as substr() accepts
	// npos as a length.
	return name.substr(0, name.rfind('.'));
}

template <typename Assets>
std::uint64_t bytesOf(const Assets& assets) {
	std::uint64_t bytes = 0;
	for (const Asset& asset : assets)
		bytes += asset.size;
	return bytes;
}

float percentOf(std::uint64_t part, std::uint64_t whole) {
	// The whole is 0 while the server hasn't announced a size, and when an update has no bytes to
	// fetch.
	return whole == 0 ? 0.0f
	                  : static_cast<float>(100.0 * static_cast<double>(part) / static_cast<double>(whole));
}

} // namespace

AssetUpdate::AssetUpdate(std::string manifestName, std::string storageFolder,
                         std::shared_future<AssetManifest> shipped, const AssetLimits& limits,
                         std::function<void(AssetEvent)> report)
	: manifestName_(std::move(manifestName)), storageFolder_(std::move(storageFolder)),
	  shipped_(std::move(shipped)), limits_(limits), report_(std::move(report)), downloads_(limits.patience) {
}

void AssetUpdate::run() {
	// get() waits here until the shipped manifest has been read. Moves that an earlier install
	// left half done are finished before any version or hash is compared, as the comparison would
	// otherwise look at a mixture of two versions.
	if (shipped_.get().url.empty())
		report(AssetEventCode::NoLocalManifest);
	else if (!AssetRecord::finishMoves(storageFolder_))
		report(AssetEventCode::ManifestNotDownloaded);
	else if (findNewVersion() && fetchManifest())
		fetchAssets();
}

void AssetUpdate::runAgain() {
	// A failure here is reported as UpdateFailed, not as in run(), so that the updater's stage
	// becomes Failed again and allows another try. The manifest of the last run is used again
	// unless that run found that the server's files no longer match it.
	if (!AssetRecord::finishMoves(storageFolder_))
		report(AssetEventCode::UpdateFailed);
	else if (!isOutdated_ || fetchManifest())
		fetchAssets();
}

void AssetUpdate::stop() {
	// The flag is set before the waking, so that the loop that wakes up finds it set.
	stop_ = true;
	downloads_.wake();
}

void AssetUpdate::report(AssetEventCode code, const std::string& assetId, float percent) const {
	if (!stop_)
		report_({code, assetId, percent});
}

void AssetUpdate::reportFailure(AssetEventCode code, const Asset& asset, const std::string& problem) const {
	if (!stop_)
		log("The asset \"%s\" isn't updated: %s", asset.path.c_str(), problem.c_str());
	report(code, asset.path);
}

void AssetUpdate::reportFailure(const Assets& assets, const std::string& problem) const {
	for (const Asset& asset : assets)
		reportFailure(AssetEventCode::AssetFailed, asset, problem);
}

// The version file and the manifest.

bool AssetUpdate::findNewVersion() {
	const std::string name = withoutEnding(manifestName_) + ".version";
	// The version file goes through the same parser as the manifest, but only its version is used,
	// so its text isn't kept.
	const std::optional<AssetManifest> version = fetchDocument(AssetEvent::kVersionFileId, name, nullptr);
	if (!version)
		return false;
	const int stored = AssetStorage(storageFolder_, manifestName_, limits_).version();
	// The larger of both versions counts: with 5 shipped and 7 stored, a server that has 7 brings
	// nothing, and one that has 8 starts an update.
	if (version->version <= std::max(shipped_.get().version, stored)) {
		report(AssetEventCode::AlreadyUpToDate);
		return false;
	}
	newVersion_ = version->version;
	report(AssetEventCode::NewVersionFound);
	return true;
}

bool AssetUpdate::fetchManifest() {
	std::optional<AssetManifest> manifest =
		fetchDocument(AssetEvent::kManifestId, manifestName_, &manifestText_);
	if (!manifest)
		return false;
	// The version file may reach the server before the manifest does. A manifest that is even
	// newer than announced is accepted.
	if (manifest->version < newVersion_) {
		log("The server announces version %d of the assets, but still has %d", newVersion_,
		    manifest->version);
		report(AssetEventCode::ManifestNotDownloaded);
		return false;
	}
	manifest_ = std::move(*manifest);
	isOutdated_ = false;
	return true;
}

/// Nothing, after a report, when the document can't be had or understood.
std::optional<AssetManifest> AssetUpdate::fetchDocument(const char* id, const std::string& name,
                                                        std::string* text) {
	const std::string path = AssetStorage(storageFolder_, manifestName_, limits_).incomingFile(id);
	// Downloads goes on with a file that it finds, so a leftover has to go, or the new document
	// would be appended to an old one.
	Files::get().remove(path);
	downloads_.begin(shipped_.get().url + inAddress(name), path, AssetManifest::kMostBytes);
	std::vector<Downloads::Ended> ended;
	// This is the only download under way, so the first one that ends is this document. An address
	// that was refused comes out of the first step in the same way.
	while ((ended = downloads_.step()).empty()) {
		if (stop_)
			return std::nullopt;
		report(AssetEventCode::Progress, id,
		       percentOf(downloads_.received(path), downloads_.announced(path)));
		downloads_.wait();
	}
	if (!ended.front().arrived) {
		log("The assets' \"%s\" can't be fetched: %s", name.c_str(), ended.front().problem.c_str());
		report(AssetEventCode::ManifestNotDownloaded);
		return std::nullopt;
	}
	report(AssetEventCode::Progress, id, 100.0f);
	const std::string content = Files::get().read(path).value_or("");
	Files::get().remove(path);
	std::optional<AssetManifest> document = AssetManifest::parse(content);
	if (!document)
		report(AssetEventCode::ManifestNotUnderstood);
	// The text is kept exactly as it came, since install() stores it beside the assets.
	if (text)
		*text = content;
	return document;
}

// The assets.

void AssetUpdate::fetchAssets() {
	AssetStorage storage(storageFolder_, manifestName_, limits_);
	const Assets assets = neededAssets(storage);
	PreparedAssets prepared;
	// Each step runs only if the one before it succeeded. With no needed assets all three succeed
	// at once, and install() still runs to store the new manifest and remove files that are no
	// longer listed.
	const bool isReady =
		makeRoom(storage, assets) && download(storage, assets) && prepare(storage, assets, prepared);
	// After a stop nothing is cleaned up here, so a later update can go on with what has arrived.
	if (stop_)
		return;
	if (!isReady) {
		storage.removeIncomingExceptFor(assets); // what was unpacked
		report(AssetEventCode::UpdateFailed);
	} else if (!storage.install(manifest_, manifestText_, prepared)) {
		reportFailure(assets, "it can't be put in place");
		report(AssetEventCode::UpdateFailed);
	} else {
		// An asset counts as updated only now, because install() takes all of them or reports
		// failure for all.
		for (const Asset& asset : assets)
			report(AssetEventCode::AssetUpdated, asset.path, 100.0f);
		report(AssetEventCode::UpdateFinished);
	}
}

/// What was downloaded counts before what ships with the game.
AssetUpdate::Assets AssetUpdate::neededAssets(const AssetStorage& storage) const {
	Assets needed;
	for (const Asset& asset : manifest_.assets) {
		const Asset* shipped = shipped_.get().assetAt(asset.path);
		const std::string inPlace = storage.hashInPlace(asset.path);
		// The shipped hash counts only where no download is in place. If an older download covers
		// a shipped file that already has the wanted content, the asset is still fetched.
		const std::string present = inPlace.empty() && shipped ? shipped->sha256 : inPlace;
		if (present != asset.sha256)
			needed.push_back(asset);
	}
	return needed;
}

bool AssetUpdate::makeRoom(const AssetStorage& storage, const Assets& assets) {
	// Room is sought in steps, from the least loss to the greatest: first this update's useless
	// leftovers go, then the unfinished files of other manifests. If that isn't enough, even the
	// usable parts of this update are given up.
	storage.removeIncomingExceptFor(assets);
	const std::uint64_t missing = storage.missingBytes(assets);
	if (missing <= storage.freeBytes())
		return true;
	storage.removeIncomingOfOthers();
	if (missing <= storage.freeBytes())
		return true;
	storage.removeIncomingExceptFor({});
	reportFailure(assets, "there is no room for the update");
	return false;
}

bool AssetUpdate::download(const AssetStorage& storage, const Assets& assets) {
	std::deque<Asset> due;
	std::ranges::copy_if(assets, std::back_inserter(due), [&storage](const Asset& asset) {
		// A file that already has its full size isn't asked for again; prepare() checks its
		// content later. An asset of size 0 is always fetched, as a missing file also has 0 bytes
		// and couldn't be told from it.
		return asset.size == 0 || storage.bytesOfIncoming(asset) < asset.size;
	});
	const std::uint64_t wholeBytes = bytesOf(assets);
	// Starts with the assets that are already whole: of 100, 50 and 50 bytes with the first one
	// there, 200 - 100 = 100 bytes count, which is 50 percent. Unfinished files are counted by
	// reportShare() once they are loading.
	std::uint64_t arrivedBytes = wholeBytes - bytesOf(due);
	bool haveArrived = true;
	std::map<std::string, Asset> loading; // by the files that they go to
	while (!due.empty() || !loading.empty()) {
		for (; !due.empty() && loading.size() < kMostDownloads; due.pop_front()) {
			const std::string file = storage.incomingFile(due.front());
			downloads_.begin(shipped_.get().url + inAddress(due.front().path), file, due.front().size);
			loading[file] = due.front();
		}
		const std::vector<Downloads::Ended> ended = downloads_.step();
		for (const Downloads::Ended& download : ended) {
			// An ended download names only its file, which leads back to the asset. Each one must
			// have been entered in `loading` when it began.
			const Asset asset = loading.extract(download.path).mapped();
			// Failed assets count as well, so that the share still reaches 100 percent when the
			// others are done.
			arrivedBytes += asset.size;
			if (download.arrived)
				continue;
			haveArrived = false;
			// Once set it stays set for this run, and makes runAgain() fetch the manifest anew.
			isOutdated_ |= download.isAnother;
			reportFailure(AssetEventCode::AssetFailed, asset, download.problem);
		}
		reportShare(loading, arrivedBytes, wholeBytes);
		// When something has ended, a place may be free, so the next download begins without a
		// pause.
		if (ended.empty())
			downloads_.wait();
		if (stop_ || !storage.isDiskFree())
			return giveUpDownloads(storage, assets);
	}
	return haveArrived;
}

void AssetUpdate::reportShare(const std::map<std::string, Asset>& loading, std::uint64_t arrivedBytes,
                              std::uint64_t wholeBytes) const {
	// The sum is a copy, so bytes of running transfers are added afresh each time and never
	// counted twice.
	for (const auto& [file, asset] : loading)
		arrivedBytes += downloads_.received(file);
	const std::string& id = loading.empty() ? "" : loading.begin()->second.path;
	report(AssetEventCode::Progress, id, percentOf(arrivedBytes, wholeBytes));
}

/// What has arrived stays for the next try, unless something else on the disk needs the room.
bool AssetUpdate::giveUpDownloads(const AssetStorage& storage, const Assets& assets) {
	// This closes the files before they are removed below.
	downloads_.stop();
	if (stop_)
		return false;
	storage.removeIncomingExceptFor({});
	reportFailure(assets, "the disk is full");
	return false;
}

// Goes on after a bad asset, so that each of them is reported in one run.
bool AssetUpdate::prepare(const AssetStorage& storage, const Assets& assets, PreparedAssets& prepared) {
	bool areReady = true;
	for (const Asset& asset : assets) {
		if (stop_)
			return false;
		PreparedAsset& one = prepared[asset.path] = storage.prepare(asset, stop_);
		if (one.state == PreparedAsset::State::Damaged) {
			isOutdated_ = true; // a newer version may just be on its way to the server
			reportFailure(AssetEventCode::AssetFailed, asset, "it isn't what the manifest describes");
		} else if (one.state == PreparedAsset::State::NotUnpacked) {
			reportFailure(AssetEventCode::AssetNotUnpacked, asset, "the archive can't be unpacked");
		}
		areReady &= one.state == PreparedAsset::State::Ready;
	}
	return areReady;
}

} // namespace engine
