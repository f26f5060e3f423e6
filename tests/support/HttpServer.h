#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// A small web server on the loopback address, with documents that can be faulty in the ways that matter.
class HttpServer {
public:
	struct Document {
		std::string content;
		int status = 200;
		std::size_t cutAfter = std::string::npos; // bytes, then the connection ends
		bool fallsSilent = false;                 // after the cut, instead of ending the connection
		bool servesRanges = true;
		std::string header = {}; // an additional line, without its end
	};

	HttpServer();
	~HttpServer();

	/// "http://127.0.0.1:<port>/"
	std::string url() const;
	void put(const std::string& path, Document document);
	void remove(const std::string& path);
	/// Since the last question: each asked path, followed by " from
	/// <byte>" where only the rest was asked for.
	std::vector<std::string> takeRequests();

private:
	void listen();
	void answer(int connection);
	void send(int connection, const Document& document, std::size_t from);

	int socket_ = -1;
	int port_ = 0;
	std::atomic<bool> stopped_ = false;
	std::mutex mutex_; // guards what follows
	std::map<std::string, Document> documents_;
	std::vector<std::string> requests_;
	std::vector<std::thread> answers_;
	std::thread listening_;
};
