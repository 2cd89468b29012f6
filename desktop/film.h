#pragma once

#include <functional>

#include "desktop/cover.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"

/// An advert that the player watches, or closes.
class Film final : public engine::Component {
  public:
    /// `watched` hears of its end; it stays where it is until it is closed, by the player or by whoever shows it, which
    /// `closed` hears.
    static void play(int seconds, std::function<void(Film& film)> watched, std::function<void(bool watched)> closed);
    void close();

  protected:
    void created() override;
    void update(float seconds) override;

  private:
    const Cover cover_;
    engine::Hearing keys_;
    float left_ = 0;
    /// None when it has been watched.
    std::function<void(Film& film)> watched_;
    std::function<void(bool watched)> closed_;
};
