#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/identity.h"

namespace engine {

template <class T>
concept Identified = requires(const T& object) {
    { object.identity() } -> std::convertible_to<const Identity&>;
};

/// Names a timer, a listener or whatever else is found again later: a text, or an object.
/// Two equal texts are one key. An object is known by its identity, never by its address.
class Key {
  public:
    Key(const char* text) : text_(text) {}
    Key(std::string text) : text_(std::move(text)) {}
    Key(std::string_view text) : text_(text) {}
    template <Identified T>
    Key(const T& object) : object_(object.identity().value()) {}
    template <Identified T>
    Key(const T* object) : object_(object ? object->identity().value() : 0) {}

    friend bool operator==(const Key&, const Key&) = default;
    friend auto operator<=>(const Key&, const Key&) = default;

    /// For logs.
    std::string describe() const { return object_ ? "#" + std::to_string(object_) : text_; }
    std::size_t hash() const { return object_ ? std::hash<std::uint64_t>()(object_) : std::hash<std::string>()(text_); }

  private:
    std::uint64_t object_ = 0;
    std::string text_;
};

}  // namespace engine

template <>
struct std::hash<engine::Key> {
    std::size_t operator()(const engine::Key& key) const noexcept { return key.hash(); }
};
