#pragma once

#include <functional>
#include <vector>

#include "match/guide/guide_base.h"

namespace GameGuide {

/// A step of the tutorial's match: one beat after the other, each of which tells when it is over.
class match_script final : public guide_base {
  public:
    using Beat = std::function<void(match_script& script)>;

    explicit match_script(std::vector<Beat> beats) : beats_(std::move(beats)) {}

    void OnGuide() override { next(); }
    /// The present beat is over.
    void next();
    void after(float seconds, std::function<void()> then);
    /// As soon as it is true.
    void when(std::function<bool()> ready, std::function<void()> then);

  private:
    std::vector<Beat> beats_;
    std::size_t begun_ = 0;
};

}  // namespace GameGuide
