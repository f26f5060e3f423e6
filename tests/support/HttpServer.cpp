/*
 * Serves documents from memory over HTTP, so that downloads can be tested against complete, cut,
 * silent or refused answers. One thread accepts connections and hands each to a thread of its own,
 * which reads the request, notes it, copies the document and sends it. The mutex guards the
 * documents and the noted requests, while the stop flag, looked at between short waits, lets the
 * threads end.
 */
#include "tests/support/HttpServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <utility>

namespace {

constexpr int kPollMilliseconds = 20;

/// False when the server stops before anything arrives.
bool waitForInput(int socket, const std::atomic<bool>& stopped) {
	pollfd wanted{socket, POLLIN, 0};
	// A timeout or an error of poll leads to another look at the flag. A hang-up counts as input
	// too, and recv then reports it.
	while (!stopped)
		if (poll(&wanted, 1, kPollMilliseconds) > 0)
			return true;
	return false;
}

/// Turns each "%20" and its like into the character that it stands for.
std::string decoded(const std::string& address) {
	std::string text;
	for (std::size_t i = 0; i < address.size(); ++i) {
		// In "a%20b" the code yields character 32, a space, and the index skips both digits to go
		// on at "b".
		const bool isCode = address[i] == '%';
		text += isCode ? static_cast<char>(std::stoi(address.substr(i + 1, 2), nullptr, 16)) : address[i];
		i += isCode ? 2 : 0;
	}
	return text;
}

} // namespace

HttpServer::HttpServer() {
	setenv("no_proxy", "127.0.0.1", 1);
	// The port stays 0, so the system picks a free one, which getsockname then reads back.
	sockaddr_in address{};
	address.sin_family = AF_INET;
	address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
	socklen_t size = sizeof address;
	auto* anyAddress = reinterpret_cast<sockaddr*>(&address);
	socket_ = ::socket(AF_INET, SOCK_STREAM, 0);
	if (socket_ < 0 || bind(socket_, anyAddress, size) != 0 || ::listen(socket_, 16) != 0 ||
	    getsockname(socket_, anyAddress, &size) != 0)
		throw std::runtime_error("The test's web server can't start");
	port_ = ntohs(address.sin_port);
	listening_ = std::thread([this] { listen(); });
}

HttpServer::~HttpServer() {
	// The order matters: the listener adds to answers_ until it is joined, so only then can the
	// answers be joined.
	stopped_ = true;
	listening_.join();
	for (std::thread& answer : answers_)
		answer.join();
	close(socket_);
}

std::string HttpServer::url() const {
	return "http://127.0.0.1:" + std::to_string(port_) + "/";
}

void HttpServer::put(const std::string& path, Document document) {
	const std::lock_guard lock(mutex_);
	documents_[path] = std::move(document);
}

void HttpServer::remove(const std::string& path) {
	const std::lock_guard lock(mutex_);
	documents_.erase(path);
}

std::vector<std::string> HttpServer::takeRequests() {
	const std::lock_guard lock(mutex_);
	std::vector<std::string> requests = std::exchange(requests_, {});
	// Connections are answered in parallel, so the order of arrival would vary from run to run.
	std::sort(requests.begin(), requests.end());
	return requests;
}

void HttpServer::listen() {
	while (waitForInput(socket_, stopped_)) {
		const int connection = accept(socket_, nullptr, nullptr);
		if (connection >= 0)
			answers_.emplace_back([this, connection] {
				answer(connection);
				close(connection);
			});
	}
}

void HttpServer::answer(int connection) {
	std::string request;
	char buffer[4096];
	while (request.find("\r\n\r\n") == std::string::npos) {
		const ssize_t count =
			waitForInput(connection, stopped_) ? recv(connection, buffer, sizeof buffer, 0) : 0;
		if (count <= 0)
			return;
		request.append(buffer, static_cast<std::size_t>(count));
	}
	// "GET /a%20b.png HTTP/1.1" gives "a b.png", so documents are put without a leading slash.
	const std::string path = decoded(request.substr(5, request.find(' ', 5) - 5)); // after "GET /"
	const std::size_t range = request.find("\r\nRange: bytes=");
	// The number starts 15 characters after the match and ends at the dash: "bytes=100-" gives
	// 100.
	const std::size_t from =
		range == std::string::npos ? 0 : std::strtoul(request.c_str() + range + 15, nullptr, 10);

	Document document{"There is no such document", 404};
	{
		// Held only for the note and the copy, so a slow or silent answer doesn't block put or
		// takeRequests.
		const std::lock_guard lock(mutex_);
		requests_.push_back(path + (from > 0 ? " from " + std::to_string(from) : ""));
		if (const auto found = documents_.find(path); found != documents_.end())
			document = found->second;
	}
	send(connection, document, document.servesRanges ? from : 0);
}

void HttpServer::send(int connection, const Document& document, std::size_t from) {
	int status = document.status;
	std::string body = document.content;
	if (from > 0 && status == 200) {
		// Of 10 bytes, a request from byte 4 gets 206 and the last 6, one from byte 10 gets 416
		// and nothing.
		status = from < body.size() ? 206 : 416;
		body.erase(0, from);
	}
	// The length is that of the body before the cut, so the client can tell that bytes are
	// lacking.
	std::string text = "HTTP/1.1 " + std::to_string(status) +
	                   " Answer\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
	                   "\r\n" + document.header + (document.header.empty() ? "" : "\r\n") + "\r\n" +
	                   body.substr(0, document.cutAfter);
	for (std::string_view rest = text; !rest.empty();) {
		// May take only a part, hence the loop; the flag keeps a client that has left from ending
		// the process with SIGPIPE.
		const ssize_t count = ::send(connection, rest.data(), rest.size(), MSG_NOSIGNAL);
		if (count <= 0)
			return;
		rest.remove_prefix(static_cast<std::size_t>(count));
	}
	while (document.fallsSilent && !stopped_)
		std::this_thread::sleep_for(std::chrono::milliseconds(kPollMilliseconds));
}
