#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/guarded.h"

namespace engine {

/// Functions that are called in the order added. They may add and remove each other while they run: a new one waits for
/// the next time, a removed one is not called any more, because what it needs may be gone. The mistake of one is logged
/// and keeps nobody else from hearing.
template <class... Arguments>
class Signal {
  public:
    using Action = std::function<void(Arguments...)>;
    std::uint64_t add(Action action) {
        entries_.push_back(std::make_shared<Entry>(++last_, std::move(action)));
        return last_;
    }
    void remove(std::uint64_t id) {
        std::erase_if(entries_, [id](const auto& entry) {
            if (entry->id == id) entry->removed = true;
            return entry->removed;
        });
    }
    void clear() {
        for (const auto& entry : entries_) entry->removed = true;
        entries_.clear();
    }
    bool empty() const { return entries_.empty(); }
    void raise(Arguments... arguments) {
        const std::vector<std::shared_ptr<Entry>> now = entries_;
        for (const auto& entry : now)
            if (!entry->removed) guarded([&] { entry->action(arguments...); });
    }

  private:
    struct Entry {
        Entry(std::uint64_t number, Action toRun) : id(number), action(std::move(toRun)) {}
        std::uint64_t id;
        Action action;
        bool removed = false;
    };
    std::vector<std::shared_ptr<Entry>> entries_;
    std::uint64_t last_ = 0;
};

}  // namespace engine
