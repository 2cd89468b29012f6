#pragma once

#include <functional>

#include "desktop/cover.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"

/// An advert that the player watches, or closes.
class Film final : public engine::Component {
  public:
    /// It stays where it is until it is closed.
    using Ended = std::function<void(Film& film, bool watched)>;

    static void play(int seconds, Ended ended);
    void close();

  protected:
    void created() override;
    void update(float seconds) override;

  private:
    void end(bool watched);

    const Cover cover_;
    engine::Hearing keys_;
    float left_ = 0;
    Ended ended_;
};
