#pragma once

#include <functional>
#include <string>

namespace engine {

/// Writes one line to the log, printf-style, without a line break at its end. Any thread may.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

/// Sends every further line to `sink` as well, one at a time; an empty function ends that. The sink itself
/// may not log. For tests and hosts.
void setLogSink(std::function<void(const std::string& line)> sink);

/// Sends log lines to standard error, which they do at the start, or keeps them from it.
void setLogToStandardError(bool enabled);

} // namespace engine
