#pragma once

#include <functional>
#include <string>

namespace engine {

/// Writes one line to the log, printf-style, without a line break at its end.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

/// Sends every further line to `sink` as well; an empty function ends that. For tests and hosts.
void setLogSink(std::function<void(const std::string& line)> sink);

/// Sends log lines to standard error, which they do at the start, or keeps them from it.
void setLogToStandardError(bool enabled);

} // namespace engine
