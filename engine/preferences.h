#pragma once

#include <cstdint>
#include <string>

namespace engine {

/// Small values that outlive the client. Each write is durable by itself and never delays a frame.
class Preferences {
  public:
    static void open(const std::string& folder);
    /// Waits until everything is on the disk.
    static void close();

    static bool has(const std::string& key);
    static std::int64_t integer(const std::string& key, std::int64_t otherwise = 0);
    static std::string text(const std::string& key, const std::string& otherwise = "");
    static void set(const std::string& key, std::int64_t value);
    static void set(const std::string& key, const std::string& value);
    static void set(const std::string& key, const char* value) { set(key, std::string(value)); }
    static void remove(const std::string& key);
    static void removeAll();
};

}  // namespace engine
