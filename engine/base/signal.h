#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/guarded.h"

namespace engine {

/// Keeps a function with a signal: it is taken off when the last copy of this dies.
using Hearing = std::shared_ptr<void>;

/// Functions that are called in the order added. They may add and remove each other while they run: a new one waits for
/// the next time, a removed one is not called any more, because what it needs may be gone. The mistake of one is logged
/// and keeps nobody else from hearing.
template <class... Arguments>
class Signal {
  public:
    using Action = std::function<void(Arguments...)>;
    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    std::uint64_t add(Action action) {
        state_->entries.push_back(std::make_shared<Entry>(Entry{++last_, std::move(action)}));
        return last_;
    }
    /// For an owner that may die before the signal: he holds what comes back.
    [[nodiscard]] Hearing hear(Action action) {
        const auto entry = state_->entries.emplace_back(std::make_shared<Entry>(Entry{++last_, std::move(action)}));
        return {entry.get(), [entry, signal = std::weak_ptr(state_)](void*) {
                    entry->removed = true;
                    if (const auto state = signal.lock()) state->tidy();
                }};
    }
    void remove(std::uint64_t id) {
        for (const auto& entry : state_->entries) entry->removed |= entry->id == id;
        state_->tidy();
    }
    void clear() {
        for (const auto& entry : state_->entries) entry->removed = true;
        state_->tidy();
    }
    bool empty() const {
        return std::all_of(state_->entries.begin(), state_->entries.end(),
                           [](const auto& entry) { return entry->removed; });
    }
    void raise(Arguments... arguments) {
        // Kept alive: a function may destroy whoever owns this signal.
        const Running running(state_);
        const std::size_t count = state_->entries.size();
        for (std::size_t i = 0; i < count; ++i)
            if (const std::shared_ptr<Entry> entry = running.state->entries[i]; !entry->removed)
                guarded([&] { entry->action(arguments...); });
    }

  private:
    struct Entry {
        std::uint64_t id;
        Action action;
        bool removed = false;
    };
    struct State {
        std::vector<std::shared_ptr<Entry>> entries;
        /// Calls under way; entries keep their places until the last one ends.
        int running = 0;
        void tidy() {
            if (running == 0) std::erase_if(entries, [](const auto& entry) { return entry->removed; });
        }
    };
    struct Running {
        explicit Running(std::shared_ptr<State> of) : state(std::move(of)) { ++state->running; }
        ~Running() {
            --state->running;
            state->tidy();
        }
        std::shared_ptr<State> state;
    };

    std::shared_ptr<State> state_ = std::make_shared<State>();
    std::uint64_t last_ = 0;
};

}  // namespace engine
