#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <variant>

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
    static void set(const std::string& key, std::integral auto value) { write(key, static_cast<std::int64_t>(value)); }
    static void set(const std::string& key, const std::string& value) { write(key, value); }
    static void remove(const std::string& key);
    static void removeAll();

  private:
    static void write(const std::string& key, std::variant<std::int64_t, std::string> value);
};

}  // namespace engine
