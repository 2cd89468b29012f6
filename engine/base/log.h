#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Debug, Warning, Error };

/// From any thread, in order; one line per entry, with the time.
void log(LogLevel level, std::string_view text);
/// Sees every entry too, for tests and tools; returns an id for removing it.
std::uint64_t addLogListener(std::function<void(LogLevel, const std::string&)> listener);
void removeLogListener(std::uint64_t id);
/// Entries are appended to this file, and not shown any more; "" ends that.
void setLogFile(const std::string& path);

}  // namespace engine
