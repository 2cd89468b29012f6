#pragma once

#include <memory>

/// Lets one call run at a time: two buttons for the same thing, or a hasty second tap, ask the server once.
class OneCall {
  public:
    /// The next call begins when nobody keeps this any more.
    using Turn = std::shared_ptr<const void>;

    /// For the call's callback, which dies with its answer; none while another call runs.
    Turn begin() {
        if (running()) return nullptr;
        const Turn turn = std::make_shared<int>();
        running_ = turn;
        return turn;
    }
    /// For whoever has to ask more before it is over.
    Turn running() const { return running_.lock(); }

  private:
    std::weak_ptr<const void> running_;
};
