/*
 * Formats a line before taking the lock, then hands it to standard error and to the sink, as far
 * as each is set, under one mutex, so that lines from several threads don't mix.
 */
#include "engine/core/Log.h"

#include <cstdarg>
#include <cstdio>
#include <mutex>

namespace engine {

namespace {

std::mutex mutex; // guards what follows
bool toStandardError = true;

// Made at its first use, so that it exists however early something logs.
std::function<void(const std::string&)>& sink() {
	static std::function<void(const std::string&)> function;
	return function;
}

std::string formatted(const char* format, std::va_list arguments) {
	// Measuring the length uses up an argument list, so it gets a copy and the real pass keeps the
	// original.
	std::va_list again;
	va_copy(again, arguments);
	const int length = std::vsnprintf(nullptr, 0, format, again);
	va_end(again);
	if (length < 0)
		return format;
	std::string line(static_cast<std::size_t>(length), '\0');
	std::vsnprintf(line.data(), line.size() + 1, format, arguments);
	return line;
}

} // namespace

void log(const char* format, ...) {
	std::va_list arguments;
	va_start(arguments, format);
	const std::string line = formatted(format, arguments);
	va_end(arguments);
	const std::lock_guard lock(mutex);
	if (toStandardError)
		std::fprintf(stderr, "%s\n", line.c_str());
	if (const auto& send = sink())
		send(line);
}

void setLogSink(std::function<void(const std::string& line)> function) {
	const std::lock_guard lock(mutex);
	sink() = std::move(function);
}

void setLogToStandardError(bool enabled) {
	const std::lock_guard lock(mutex);
	toStandardError = enabled;
}

} // namespace engine
