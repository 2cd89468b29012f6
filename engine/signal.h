#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

/// Functions that are called in the order added. They may add and remove each other while they run.
template <class... Arguments>
class Signal {
  public:
    using Action = std::function<void(Arguments...)>;
    std::uint64_t add(Action action) {
        actions_.push_back({++last_, std::make_shared<Action>(std::move(action))});
        return last_;
    }
    void remove(std::uint64_t id) {
        std::erase_if(actions_, [id](const Entry& entry) { return entry.id == id; });
    }
    void clear() { actions_.clear(); }
    bool empty() const { return actions_.empty(); }
    void raise(Arguments... arguments) {
        const std::vector<Entry> now = actions_;
        for (const Entry& entry : now) (*entry.action)(arguments...);
    }

  private:
    struct Entry {
        std::uint64_t id;
        std::shared_ptr<Action> action;
    };
    std::vector<Entry> actions_;
    std::uint64_t last_ = 0;
};

}  // namespace engine
