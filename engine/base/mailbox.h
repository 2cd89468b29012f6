#pragma once

#include <functional>
#include <mutex>
#include <vector>

namespace engine {

/// Brings finished work from other threads to the main thread. Whoever works elsewhere holds it shared, so that it
/// outlives the world that empties it.
class Mailbox {
  public:
    void post(std::function<void()> work) {
        std::lock_guard lock(lock_);
        posted_.push_back(std::move(work));
    }
    /// Exchanges what has come against an empty list.
    void take(std::vector<std::function<void()>>& into) {
        std::lock_guard lock(lock_);
        std::swap(into, posted_);
    }

  private:
    std::mutex lock_;
    std::vector<std::function<void()>> posted_;
};

}  // namespace engine
