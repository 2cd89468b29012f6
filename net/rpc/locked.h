#pragma once

#include <mutex>
#include <utility>

/// A value that one thread writes while another reads it. The lock is held for a copy, never longer.
template <class T>
class Locked {
  public:
    Locked() = default;
    Locked(T value) : value_(std::move(value)) {}

    Locked& operator=(T value) {
        const std::lock_guard guard(lock_);
        std::swap(value_, value);
        return *this;
    }
    T get() const {
        const std::lock_guard guard(lock_);
        return value_;
    }
    /// Hands the value out and leaves an empty one.
    T take() {
        T taken{};
        const std::lock_guard guard(lock_);
        std::swap(value_, taken);
        return taken;
    }
    /// For changes in place; keep them short.
    template <class Change>
    auto change(Change&& change) {
        const std::lock_guard guard(lock_);
        return change(value_);
    }

  private:
    mutable std::mutex lock_;
    T value_{};
};
