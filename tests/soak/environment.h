#pragma once

#include <cstdlib>

/// MATCHES=1000 in the environment plays that many instead of a few; SEED begins with another one than 1. LOGS names a
/// folder for the clients' logs.
inline unsigned fromEnvironment(const char* name, unsigned otherwise) {
    const char* wanted = std::getenv(name);
    return wanted ? static_cast<unsigned>(std::strtoul(wanted, nullptr, 10)) : otherwise;
}
