#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// Fetches documents over HTTPS into files, several at once. A file that an earlier try has left unfinished
/// is gone on with. Certificates are checked, and a server that sends on to another address is not followed.
/// Only this machine's own address may be asked over plain HTTP.
class Downloads {
public:
	struct Ended {
		std::string path;
		bool arrived = false;
		std::string problem;    // why it didn't arrive, in a few words
		bool isAnother = false; // than the one that was expected: it is longer, or shorter than what is there
	};

	/// A transfer ends when next to nothing arrives for `patience` seconds.
	explicit Downloads(int patience);
	~Downloads();
	Downloads(const Downloads&) = delete;
	Downloads& operator=(const Downloads&) = delete;

	/// A document of more than `mostBytes` doesn't arrive, and leaves no file, nor does one that the disk has
	/// no room for.
	void begin(const std::string& url, const std::string& path, std::uint64_t mostBytes);
	/// Moves all transfers on, without waiting, and tells which have ended since.
	std::vector<Ended> step();
	/// Waits until a step has something to do, for a short while at most.
	void wait();
	/// Ends the waiting, from any thread.
	void wake();
	std::size_t count() const { return transfers_.size(); }
	/// Ends all transfers. What has arrived stays in the files.
	void stop();

	/// How many bytes of the document that goes into this file are there, and how
	/// many the server announces; 0 when that isn't known.
	std::uint64_t received(const std::string& path) const;
	std::uint64_t announced(const std::string& path) const;

private:
	struct Transfer;
	const Transfer* transferTo(const std::string& path) const;
	Ended end(void* handle, int result);

	void* multi_; // libcurl's handle
	int patience_;
	std::vector<std::unique_ptr<Transfer>> transfers_;
	std::vector<Ended> refused_;
};

} // namespace engine
