#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <variant>

namespace engine {

/// What an event or a message carries: nothing, a truth value, a number, a text or a shared object.
/// Every integer type converts into the one integer kind; asking for another kind than the stored one gives none.
class Data {
  public:
    Data() = default;
    Data(bool value) : value_(value) {}
    template <std::integral T>
    requires(!std::same_as<T, bool>) Data(T value) : value_(static_cast<std::int64_t>(value)) {}
    template <class T>
    requires std::is_enum_v<T> Data(T value) : value_(static_cast<std::int64_t>(value)) {}
    Data(std::floating_point auto value) : value_(static_cast<double>(value)) {}
    Data(const char* text) : value_(std::string(text)) {}
    Data(std::string_view text) : value_(std::string(text)) {}
    Data(std::string text) : value_(std::move(text)) {}
    template <class T>
    Data(std::shared_ptr<T> object) {
        if (object)
            value_ = Shared{std::const_pointer_cast<std::remove_const_t<T>>(object), typeid(std::remove_const_t<T>)};
    }

    bool empty() const { return std::holds_alternative<std::monostate>(value_); }
    std::optional<bool> boolean() const { return as<bool>(); }
    std::optional<std::int64_t> integer() const { return as<std::int64_t>(); }
    std::optional<double> number() const { return as<double>(); }
    const std::string* text() const { return std::get_if<std::string>(&value_); }
    /// The object when exactly this type was put in, else none.
    template <class T>
    std::shared_ptr<T> object() const {
        const Shared* shared = std::get_if<Shared>(&value_);
        return shared && shared->type == typeid(T) ? std::static_pointer_cast<T>(shared->object) : nullptr;
    }

  private:
    struct Shared {
        std::shared_ptr<void> object;
        std::type_index type;
    };
    template <class T>
    std::optional<T> as() const {
        const T* value = std::get_if<T>(&value_);
        return value ? std::optional<T>(*value) : std::nullopt;
    }

    std::variant<std::monostate, bool, std::int64_t, double, std::string, Shared> value_;
};

}  // namespace engine
