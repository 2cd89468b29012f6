#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace localserver {

/// Tells milliseconds since 1970.
using Clock = std::function<std::int64_t()>;

std::int64_t machineTime();

/// Goes on from a moment like "2026-01-31 23:50:00" (UTC). Throws when there was never such a moment.
Clock clockFrom(const std::string& moment);

}  // namespace localserver
