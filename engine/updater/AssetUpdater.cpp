#include "engine/updater/AssetUpdater.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <utility>

namespace engine {

namespace {

constexpr std::uint64_t kMostManifestBytes = 8 << 20;
constexpr std::size_t kMostDownloads = 4; // at a time
constexpr float kRetryPause = 1.0f;       // seconds
constexpr const char* kStoredManifest = "project.manifest";

std::string uniqueEventName() {
	static int count = 0;
	return "assets updated by " + std::to_string(++count);
}

AssetManifest readManifest(const std::string& name) {
	return AssetManifest::parse(Files::get().read(name).value_or("")).value_or(AssetManifest());
}

/// Writes a path the way that addresses have it, each step by itself.
std::string inAddress(const std::string& path) {
	std::string address;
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
	return name.substr(0, name.rfind('.'));
}

float percentOf(std::uint64_t part, std::uint64_t whole) {
	return whole == 0 ? 0.0f
	                  : static_cast<float>(100.0 * static_cast<double>(part) / static_cast<double>(whole));
}

} // namespace

AssetUpdater::AssetUpdater(std::string manifestName, const std::string& storageFolder,
                           const AssetLimits& limits)
	: manifestName_(std::move(manifestName)), storageFolder_(storageFolder), eventName_(uniqueEventName()),
	  shipped_(readManifest(manifestName_)), storage_(storageFolder, limits.storageBytes),
	  downloads_(limits.patience) {}

AssetUpdater::~AssetUpdater() {
	stopPreparing_ = true; // the future waits for its thread
}

// Events.

Ref<NamedListener> AssetUpdater::listener(std::function<void(const Event&)> received) const {
	auto listener = makeRef<NamedListener>();
	listener->eventName = eventName_;
	listener->received = [received = std::move(received)](const void* event) {
		received(*static_cast<const Event*>(event));
	};
	return listener;
}

void AssetUpdater::report(EventCode code, const std::string& assetId, float percent) {
	events_.push_back({code, assetId, percent});
}

void AssetUpdater::sendEvents() {
	for (const Event& event : std::exchange(events_, {}))
		EventDispatcher::get().send(eventName_, &event);
}

void AssetUpdater::end(EventCode code) {
	stage_ = Stage::Idle;
	report(code);
}

// The course of an update.

void AssetUpdater::start() {
	if (stage_ != Stage::Idle)
		return;
	wanted_.clear();
	prepared_.clear();
	pause_ = 0.0f;
	if (hasLocalManifest())
		beginDocument(Stage::Version);
	else
		report(EventCode::NoLocalManifest);
}

void AssetUpdater::step(float seconds) {
	const Ref<AssetUpdater> alive = this; // a listener may give up the last reference
	pause_ -= seconds;
	if (stage_ == Stage::Version || stage_ == Stage::Manifest)
		stepDocument();
	else if (stage_ == Stage::Assets && pause_ <= 0.0f)
		stepAssets();
	sendEvents();
}

int AssetUpdater::localVersion() const {
	return std::max(shipped_.version, readManifest(storageFolder_ + kStoredManifest).version);
}

// The version file and the manifest.

void AssetUpdater::beginDocument(Stage stage) {
	stage_ = stage;
	reportedPercent_ = -1.0f;
	const bool isVersion = stage == Stage::Version;
	const std::string path = storage_.incomingFile(isVersion ? kVersionFileId : kManifestId);
	const std::string name = isVersion ? withoutEnding(manifestName_) + ".version" : manifestName_;
	storage_.makeIncomingFolder();
	Files::get().remove(path);
	downloads_.begin(shipped_.url + inAddress(name), path, kMostManifestBytes);
}

void AssetUpdater::stepDocument() {
	const bool isVersion = stage_ == Stage::Version;
	const std::string id = isVersion ? kVersionFileId : kManifestId;
	const std::string path = storage_.incomingFile(id);
	const std::vector<Downloads::Ended> ended = downloads_.step();
	if (ended.empty()) {
		const float percent = percentOf(downloads_.received(path), downloads_.announced(path));
		if (std::exchange(reportedPercent_, percent) != percent)
			report(EventCode::Progress, id, percent);
		return;
	}
	if (!ended.front().arrived) {
		log("The assets' %s can't be fetched: %s", isVersion ? "version file" : "manifest",
		    ended.front().problem.c_str());
		end(EventCode::ManifestNotDownloaded);
		return;
	}
	report(EventCode::Progress, id, 100.0f);
	std::string text = Files::get().read(path).value_or("");
	std::optional<AssetManifest> document = AssetManifest::parse(text);
	if (!document)
		end(EventCode::ManifestNotUnderstood);
	else if (isVersion)
		hearVersion(*document);
	else
		hearManifest(std::move(*document), std::move(text));
}

void AssetUpdater::hearVersion(const AssetManifest& version) {
	if (version.version <= localVersion()) {
		end(EventCode::AlreadyUpToDate);
		return;
	}
	newVersion_ = version.version;
	report(EventCode::NewVersionFound);
	beginDocument(Stage::Manifest);
}

void AssetUpdater::hearManifest(AssetManifest manifest, std::string text) {
	if (manifest.version < newVersion_) {
		log("The server announces version %d of the assets, but still has %d", newVersion_, manifest.version);
		end(EventCode::ManifestNotDownloaded);
		return;
	}
	manifest_ = std::move(manifest);
	manifestText_ = std::move(text);
	for (const Asset& asset : manifest_.assets)
		if (isNeeded(asset))
			wanted_.push_back({asset});
	beginAssets();
}

/// What was downloaded counts before what ships with the game.
bool AssetUpdater::isNeeded(const Asset& asset) const {
	const std::string inPlace = storage_.hashInPlace(asset.path);
	if (!inPlace.empty())
		return inPlace != asset.sha256;
	const Asset* shipped = shipped_.assetAt(asset.path);
	return !shipped || shipped->sha256 != asset.sha256;
}

// The assets.

void AssetUpdater::beginAssets() {
	stage_ = Stage::Assets;
	reportedPercent_ = -1.0f;
	std::vector<Asset> assets;
	std::uint64_t missingBytes = 0;
	for (const Wanted& wanted : wanted_) {
		assets.push_back(wanted.asset);
		missingBytes +=
			wanted.asset.size - std::min(wanted.asset.size, storage_.bytesOfIncoming(wanted.asset));
	}
	storage_.makeIncomingFolder();
	storage_.removeIncomingExceptFor(assets);
	if (missingBytes <= storage_.freeBytes())
		return;
	for (Wanted& wanted : wanted_)
		fail(wanted, EventCode::AssetFailed, "the storage folder would grow too large");
}

void AssetUpdater::downloadFailedAssets() {
	if (stage_ != Stage::Idle || wanted_.empty())
		return;
	for (Wanted& wanted : wanted_)
		if (wanted.progress == Progress::Failed)
			wanted.progress = Progress::Missing;
	pause_ = kRetryPause;
	beginAssets();
}

void AssetUpdater::stepAssets() {
	beginDownloads();
	hearDownloads();
	stepPreparation();
	reportShare();
	const bool isThrough = std::all_of(wanted_.begin(), wanted_.end(), [](const Wanted& wanted) {
		return wanted.progress == Progress::Ready || wanted.progress == Progress::Failed;
	});
	if (isThrough)
		finishAssets();
}

void AssetUpdater::beginDownloads() {
	for (Wanted& wanted : wanted_) {
		if (downloads_.count() >= kMostDownloads)
			return;
		if (wanted.progress != Progress::Missing)
			continue;
		const Asset& asset = wanted.asset;
		const bool isThere = asset.size > 0 && storage_.bytesOfIncoming(asset) >= asset.size;
		wanted.progress = isThere ? Progress::Loaded : Progress::Loading;
		if (!isThere)
			downloads_.begin(shipped_.url + inAddress(asset.path), storage_.incomingFile(asset), asset.size);
	}
}

void AssetUpdater::hearDownloads() {
	for (const Downloads::Ended& ended : downloads_.step()) {
		const auto wanted = std::find_if(wanted_.begin(), wanted_.end(), [&](const Wanted& one) {
			return one.progress == Progress::Loading && storage_.incomingFile(one.asset) == ended.path;
		});
		if (wanted == wanted_.end())
			continue;
		if (ended.arrived)
			wanted->progress = Progress::Loaded;
		else
			fail(*wanted, EventCode::AssetFailed, ended.problem);
	}
}

void AssetUpdater::stepPreparation() {
	if (inPreparation_ && preparation_.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
		Wanted& wanted = *std::exchange(inPreparation_, nullptr);
		PreparedAsset prepared = preparation_.get();
		if (prepared.state == PreparedAsset::State::Damaged)
			fail(wanted, EventCode::AssetFailed, "it isn't what the manifest describes");
		else if (prepared.state == PreparedAsset::State::NotUnpacked)
			fail(wanted, EventCode::AssetNotUnpacked, "the archive can't be unpacked");
		else
			wanted.progress = Progress::Ready;
		if (wanted.progress == Progress::Ready)
			prepared_[wanted.asset.path] = std::move(prepared);
	}
	const auto next = std::find_if(wanted_.begin(), wanted_.end(),
	                               [](const Wanted& wanted) { return wanted.progress == Progress::Loaded; });
	if (inPreparation_ || next == wanted_.end())
		return;
	next->progress = Progress::Preparing;
	inPreparation_ = &*next;
	preparation_ = std::async(
		std::launch::async, [this, asset = next->asset] { return storage_.prepare(asset, stopPreparing_); });
}

void AssetUpdater::fail(Wanted& wanted, EventCode code, const std::string& problem) {
	log("The asset \"%s\" isn't updated: %s", wanted.asset.path.c_str(), problem.c_str());
	wanted.progress = Progress::Failed;
	report(code, wanted.asset.path);
}

void AssetUpdater::reportShare() {
	std::uint64_t there = 0;
	std::uint64_t all = 0;
	std::string id;
	for (const Wanted& wanted : wanted_) {
		const bool isLoading = wanted.progress == Progress::Loading;
		all += wanted.asset.size;
		if (isLoading)
			there += downloads_.received(storage_.incomingFile(wanted.asset));
		else if (wanted.progress != Progress::Missing && wanted.progress != Progress::Failed)
			there += wanted.asset.size;
		if (isLoading || id.empty())
			id = wanted.asset.path;
	}
	const float percent = percentOf(there, all);
	if (std::exchange(reportedPercent_, percent) != percent)
		report(EventCode::Progress, id, percent);
}

void AssetUpdater::finishAssets() {
	const auto hasFailed = [](const Wanted& wanted) { return wanted.progress == Progress::Failed; };
	if (std::any_of(wanted_.begin(), wanted_.end(), hasFailed)) {
		end(EventCode::UpdateFailed);
		return;
	}
	if (!storage_.install(manifest_, prepared_)) {
		prepared_.clear();
		for (Wanted& wanted : wanted_)
			fail(wanted, EventCode::AssetFailed, "it can't be put in place");
		end(EventCode::UpdateFailed);
		return;
	}
	Files::get().write(storageFolder_ + kStoredManifest, manifestText_);
	for (const Wanted& wanted : std::exchange(wanted_, {}))
		report(EventCode::AssetUpdated, wanted.asset.path, 100.0f);
	end(EventCode::UpdateFinished);
}

} // namespace engine
