/*
 * Connects the update's thread with the thread that calls step(). The update hands its events to
 * hear(), which queues them under the mutex; step() takes the queue, moves the stage on and sends
 * the events to listeners. The stage and the pause belong to the calling thread alone and need no
 * lock.
 */
#include "engine/updater/AssetUpdater.h"

#include "engine/files/Files.h"

#include <chrono>
#include <utility>

namespace engine {

namespace {

constexpr float kRetryPause = 1.0f; // seconds

std::string uniqueEventName() {
	static int count = 0;
	return "assets updated by " + std::to_string(++count);
}

/// On a thread of its own, unless there is none to read.
std::shared_future<AssetManifest> readShippedManifest(const std::string& name) {
	const std::string path = Files::get().fullPath(name);
	// Deferred, the reading happens within the first get(), on the thread that calls it, and
	// yields an empty manifest.
	return std::async(path.empty() ? std::launch::deferred : std::launch::async,
	                  [path] { return AssetManifest::read(path).value_or(AssetManifest()); });
}

bool endsUpdate(AssetEventCode code) {
	switch (code) {
	case AssetEventCode::NoLocalManifest:
	case AssetEventCode::ManifestNotDownloaded:
	case AssetEventCode::ManifestNotUnderstood:
	case AssetEventCode::AlreadyUpToDate:
	case AssetEventCode::UpdateFinished:
	case AssetEventCode::UpdateFailed:
		return true;
	case AssetEventCode::NewVersionFound:
	case AssetEventCode::Progress:
	case AssetEventCode::AssetUpdated:
	case AssetEventCode::AssetFailed:
	case AssetEventCode::AssetNotUnpacked:
		break;
	}
	return false;
}

} // namespace

AssetUpdater::AssetUpdater(const std::string& manifestName, const std::string& storageFolder,
                           const AssetLimits& limits)
	: eventName_(uniqueEventName()), shipped_(readShippedManifest(manifestName)),
	  update_(manifestName, storageFolder, shipped_, limits,
              [this](AssetEvent event) { hear(std::move(event)); }) {}

AssetUpdater::~AssetUpdater() {
	// Only asks the run to end; the wait for it happens when run_ is destroyed, while the queue
	// and the mutex still exist.
	update_.stop();
}

bool AssetUpdater::isReadingLocalManifest() const {
	// A deferred read gives the status deferred, not timeout, and so doesn't count as reading.
	return shipped_.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
}

Ref<NamedListener> AssetUpdater::listener(std::function<void(const Event&)> received) const {
	auto listener = makeRef<NamedListener>();
	listener->eventName = eventName_;
	listener->received = [received = std::move(received)](const void* event) {
		// The cast relies on step() sending a pointer to an Event under this name.
		received(*static_cast<const Event*>(event));
	};
	return listener;
}

void AssetUpdater::start() {
	if (stage_ != Stage::Running && stage_ != Stage::Pausing)
		launch(&AssetUpdate::run);
}

void AssetUpdater::downloadFailedAssets() {
	if (stage_ != Stage::Failed)
		return;
	stage_ = Stage::Pausing;
	pause_ = kRetryPause;
}

void AssetUpdater::launch(void (AssetUpdate::*run)()) {
	stage_ = Stage::Running;
	// Two runs must never share update_. The earlier one has already queued its closing event, so
	// this wait is short.
	if (run_.valid())
		run_.wait(); // its last event is its last but for the way out
	run_ = std::async(std::launch::async, run, &update_);
}

/// On the update's thread. Between two steps only the newest share counts.
void AssetUpdater::hear(AssetEvent event) {
	const std::lock_guard lock(mutex_);
	const auto isShare = [](const Event& one) { return one.code == EventCode::Progress; };
	// Shares of 10 and 12 percent, a failure and a share of 13 leave 12, the failure and 13: other
	// events are never dropped or overtaken.
	if (isShare(event) && !events_.empty() && isShare(events_.back()))
		events_.back() = std::move(event);
	else
		events_.push_back(std::move(event));
}

void AssetUpdater::step(float seconds) {
	const Ref<AssetUpdater> alive = this; // a listener may give up the last reference
	pause_ -= seconds;
	if (stage_ == Stage::Pausing && pause_ <= 0.0f)
		launch(&AssetUpdate::runAgain);

	std::vector<Event> events;
	{
		const std::lock_guard lock(mutex_);
		// The queue is emptied before anything is sent, so listeners run without the lock and the
		// update can go on adding events.
		events.swap(events_);
	}
	for (const Event& event : events) {
		// The stage changes before the event is sent, so that a listener may call start() or
		// downloadFailedAssets() in answer to it.
		if (endsUpdate(event.code))
			stage_ = event.code == EventCode::UpdateFailed ? Stage::Failed : Stage::Idle;
		EventDispatcher::get().send(eventName_, &event);
	}
}

} // namespace engine
