#pragma once

#include <functional>

#include "match_view/effect_pool.h"
#include "match_view/turn_bar.h"

namespace Game {

/// "Round 2", "Your turn": slides in and stays for three seconds.
class effect_round final : public effect_base {
  public:
    const char* name() const override { return "effect_round"; }
    void Init(engine::Node* copy) override;
    void PlayRound(int round, turn_bar::Turn turn);
    void PlayTurn(turn_bar::Turn turn);

  private:
    void slide(const char* child, float from);
    void showTurn(turn_bar::Turn turn, float height);
    void end();
};

/// At a match's start a light runs around the seats, ever slower, until it rests on the player who begins.
class effect_gamestart final : public effect_base {
  public:
    const char* name() const override { return "effect_gamestart"; }
    void Init(engine::Node* copy) override { settle(copy, Effects); }
    /// `light` gets the seat that is lit, counted from 0.
    void Play(int beginner, int seats, std::function<void(int seat)> light, float time);
};

}  // namespace Game
