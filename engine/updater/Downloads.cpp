/*
 * Drives several libcurl transfers from one thread, each appending to a file of its own. begin()
 * checks the address, opens the file and asks for the bytes that are still missing; step() lets
 * libcurl move on, which calls back into Transfer::write(), and end() turns each finished transfer
 * into a result. Refused downloads are queued and come out of step() too, so a caller has one
 * place to look for every outcome. All calls belong to one thread, except wake().
 */
#include "engine/updater/Downloads.h"

#include <curl/curl.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <utility>

namespace engine {

namespace {

constexpr int kLongestWait = 50; // milliseconds
constexpr long kConnectSeconds = 10;
constexpr long kLeastSpeed = 100; // bytes a second; what is slower counts as standing still
constexpr long kWhole = 200;      // HTTP's answers
constexpr long kRest = 206;
constexpr long kNoSuchRest = 416;

struct CloseFile {
	void operator()(std::FILE* file) const { std::fclose(file); }
};
using FileHandle = std::unique_ptr<std::FILE, CloseFile>;

struct FreeHandle {
	void operator()(CURL* handle) const { curl_easy_cleanup(handle); }
};

struct FreeUrl {
	void operator()(CURLU* url) const { curl_url_cleanup(url); }
};

std::string partOf(CURLU* url, CURLUPart part) {
	char* text = nullptr;
	// A part that the address doesn't have leaves the pointer null and gives an empty string.
	curl_url_get(url, part, &text, 0);
	const std::string result = text ? text : "";
	curl_free(text);
	return result;
}

/// A name, even "localhost", may lead to another machine; these numbers can't.
bool isSafeAddress(const std::string& address) {
	const std::unique_ptr<CURLU, FreeUrl> url(curl_url());
	if (!url || curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK)
		return false;
	const std::string scheme = partOf(url.get(), CURLUPART_SCHEME);
	const std::string host = partOf(url.get(), CURLUPART_HOST);
	// libcurl gives an IPv6 host together with its brackets.
	return scheme == "https" || (scheme == "http" && (host == "127.0.0.1" || host == "[::1]"));
}

long statusOf(CURL* handle) {
	long status = 0;
	curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
	return status;
}

} // namespace

// One download and its file. libcurl keeps a pointer to it for the callback, so it must not move
// in memory, which is why the list holds it by unique_ptr.
struct Downloads::Transfer {
	std::unique_ptr<CURL, FreeHandle> handle;
	std::string path;
	FileHandle file;
	// Includes what an earlier try has left there.
	std::uint64_t size = 0; // of the file
	std::uint64_t mostBytes = 0;
	// The length of the whole document, not of the part still to come; 0 while it is unknown.
	std::uint64_t announced = 0;
	bool answered = false;
	bool tooLarge = false;
	bool diskIsFull = false;

	bool open();
	bool hearAnswer();
	std::size_t write(const char* bytes, std::size_t count);
	void hearProblem();
	bool close();
	// Returning fewer bytes than were handed over makes libcurl end the transfer with an error;
	// write() refuses data this way.
	static std::size_t writeCallback(char* bytes, std::size_t size, std::size_t count, void* transfer) {
		return static_cast<Transfer*>(transfer)->write(bytes, size * count);
	}
};

bool Downloads::Transfer::open() {
	file.reset(std::fopen(path.c_str(), "ab"));
	// Where a file opened for appending first stands is up to the C library, so the seek is needed
	// before its size can be read.
	if (!file || std::fseek(file.get(), 0, SEEK_END) != 0)
		return false;
	size = static_cast<std::uint64_t>(std::max(std::ftell(file.get()), 0L));
	return true;
}

/// Looks at the answer before its first byte is written: a server may send
/// the whole document where the rest was asked for.
bool Downloads::Transfer::hearAnswer() {
	answered = true;
	const long status = statusOf(handle.get());
	if (status != kWhole && status != kRest)
		return false;
	// The server has ignored the range and sends everything from the start. Opening with "wb"
	// empties the file, or the document would follow its own beginning.
	if (status == kWhole && size > 0) {
		file.reset(std::fopen(path.c_str(), "wb"));
		size = 0;
	}
	curl_off_t length = 0;
	curl_easy_getinfo(handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
	// The length covers only what this answer carries: with 300 bytes there and 700 to come, 1000
	// are announced. Without a known length it is -1, and nothing is announced.
	if (length > 0)
		announced = size + static_cast<std::uint64_t>(length);
	return file != nullptr;
}

std::size_t Downloads::Transfer::write(const char* bytes, std::size_t count) {
	if (!answered && !hearAnswer())
		return 0;
	// Checked before writing, so the file never grows past the limit: with 900 bytes there and
	// 1000 allowed, 100 more fit and 101 don't.
	tooLarge = size + count > mostBytes;
	if (tooLarge)
		return 0;
	const std::size_t written = std::fwrite(bytes, 1, count, file.get());
	if (written < count)
		hearProblem();
	size += written;
	return written;
}

void Downloads::Transfer::hearProblem() {
	// Has to be called right after the failed call, before anything else changes errno.
	diskIsFull = errno == ENOSPC || errno == EDQUOT;
}

bool Downloads::Transfer::close() {
	if (!file)
		return false;
	// release() keeps the handle's deleter from closing the file a second time.
	if (std::fclose(file.release()) == 0)
		return true;
	hearProblem(); // the last bytes are written only now
	return false;
}

Downloads::Downloads(int patience) : patience_(patience) {
	// The static makes this happen once in the process, whichever instance comes first.
	static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
	multi_ = ready == CURLE_OK ? curl_multi_init() : nullptr;
}

Downloads::~Downloads() {
	// The transfers have to leave the multi handle before it is freed.
	stop();
	curl_multi_cleanup(multi_);
}

void Downloads::stop() {
	for (const auto& transfer : transfers_)
		curl_multi_remove_handle(multi_, transfer->handle.get());
	transfers_.clear();
	refused_.clear();
}

void Downloads::begin(const std::string& url, const std::string& path, std::uint64_t mostBytes) {
	if (!isSafeAddress(url)) {
		refused_.push_back({path, false, "\"" + url + "\" is no HTTPS address"});
		return;
	}
	auto transfer = std::make_unique<Transfer>();
	transfer->handle.reset(curl_easy_init());
	transfer->path = path;
	transfer->mostBytes = mostBytes;
	if (!multi_ || !transfer->handle || !transfer->open()) {
		refused_.push_back({path, false, std::string("it can't be stored: ") + std::strerror(errno)});
		return;
	}

	CURL* handle = transfer->handle.get();
	curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
	curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
	// A redirect then ends as an ordinary answer with a status such as 301, which hearAnswer() and
	// end() don't accept.
	curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 0L);
	curl_easy_setopt(handle, CURLOPT_SSL_VERIFYPEER, 1L);
	curl_easy_setopt(handle, CURLOPT_SSL_VERIFYHOST, 2L);
	// Answers from 400 on become errors, so a server's error page doesn't get into the file.
	curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
	// Keeps libcurl from using signals for timeouts, which doesn't go with several threads.
	curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
	curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // or its end would wait for a name server that hangs
	// A patience of 20 seconds leaves 10 for connecting, a patience of 5 leaves 5.
	curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, std::min<long>(kConnectSeconds, patience_));
	curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, kLeastSpeed);
	curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, static_cast<long>(patience_));
	curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Transfer::writeCallback);
	curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
	// With 300 bytes there, "300-" asks for everything from the 301st byte on. If the document has
	// no more than that, the server answers 416.
	if (transfer->size > 0)
		curl_easy_setopt(handle, CURLOPT_RANGE, (std::to_string(transfer->size) + "-").c_str());
	curl_multi_add_handle(multi_, handle);
	transfers_.push_back(std::move(transfer));
}

std::vector<Downloads::Ended> Downloads::step() {
	std::vector<Ended> ended = std::exchange(refused_, {});
	int running = 0;
	curl_multi_perform(multi_, &running);
	int waiting = 0;
	while (const CURLMsg* message = curl_multi_info_read(multi_, &waiting))
		if (message->msg == CURLMSG_DONE)
			ended.push_back(end(message->easy_handle, message->data.result));
	return ended;
}

void Downloads::wait() {
	// Returns early when a transfer has something to do or wake() is called.
	curl_multi_poll(multi_, nullptr, 0, kLongestWait, nullptr);
}

void Downloads::wake() {
	curl_multi_wakeup(multi_);
}

Downloads::Ended Downloads::end(void* handle, int result) {
	const auto place = std::find_if(transfers_.begin(), transfers_.end(), [handle](const auto& transfer) {
		return transfer->handle.get() == handle;
	});
	// Taken out of the list, the transfer lives until this method returns, so its handle can still
	// be asked for the status.
	const std::unique_ptr<Transfer> transfer = std::move(*place);
	transfers_.erase(place);
	curl_multi_remove_handle(multi_, handle);

	// Without content the callback never ran. The answer must still be looked at, as it may have
	// to empty a file from an earlier try.
	if (result == CURLE_OK && !transfer->answered)
		transfer->hearAnswer(); // an empty document
	const long status = statusOf(handle);
	// Closing comes before the checks below, as it can be what finds the disk full.
	const bool stored = transfer->close();
	const bool isAnother = transfer->tooLarge || status == kNoSuchRest;
	// A file that can't be gone on with is removed; after other failures, such as a lost
	// connection, it stays for the next try.
	if (isAnother || transfer->diskIsFull)
		std::remove(transfer->path.c_str());
	// libcurl's success alone isn't enough, as a redirect that isn't followed also counts as one.
	if (result == CURLE_OK && stored && (status == kWhole || status == kRest))
		return {transfer->path, true, {}};
	// The transfer's own reasons come first, since libcurl would only speak of a failed write.
	const std::string problem = transfer->tooLarge     ? "it is larger than expected"
	                            : transfer->diskIsFull ? "the disk is full"
	                            : status >= 300        ? "the server answers " + std::to_string(status)
	                                                   : curl_easy_strerror(static_cast<CURLcode>(result));
	return {transfer->path, false, problem, isAnother};
}

const Downloads::Transfer* Downloads::transferTo(const std::string& path) const {
	const auto place = std::find_if(transfers_.begin(), transfers_.end(),
	                                [&path](const auto& transfer) { return transfer->path == path; });
	return place == transfers_.end() ? nullptr : place->get();
}

std::uint64_t Downloads::received(const std::string& path) const {
	const Transfer* transfer = transferTo(path);
	// Also 0 once step() has told of the end, as the transfer is gone by then; callers must count
	// finished files themselves.
	return transfer ? transfer->size : 0;
}

std::uint64_t Downloads::announced(const std::string& path) const {
	const Transfer* transfer = transferTo(path);
	return transfer ? transfer->announced : 0;
}

} // namespace engine
