#pragma once

#include <cstdint>

namespace engine {

/// A number that no other object ever had or will have. A copied object is another object, so it gets a new one.
class Identity {
  public:
    Identity() : value_(next()) {}
    Identity(const Identity&) : value_(next()) {}
    Identity& operator=(const Identity&) { return *this; }

    std::uint64_t value() const { return value_; }

  private:
    static std::uint64_t next();

    std::uint64_t value_;
};

}  // namespace engine
