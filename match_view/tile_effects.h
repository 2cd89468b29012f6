#pragma once

#include <memory>
#include <vector>

#include "board/rules/game_star.h"
#include "match_view/effect_pool.h"
#include "match_view/tile_view.h"
#include "ui/look/tweens.h"

// What a move leaves on the board for a moment. `slot` is the seat whose colour a tile has, counted from 0.
namespace Game {

/// A tile unravels.
class effect_destroy final : public effect_base {
  public:
    const char* name() const override { return "effect_destroy"; }
    void Init(engine::Node* copy) override;
    void Play(cell at, int slot);
};

/// A star flies from a cleared tile to the player who gets its energy.
class effect_score final : public effect_base {
  public:
    const char* name() const override { return "effect_score"; }
    void Init(engine::Node* copy) override;
    void Clear() override;
    /// It hops for `pause` seconds, then flies for `flight`.
    void Play(cell from, int slot, const engine::Node& target, float pause, float flight);

  private:
    void hop();
    void fly(engine::Vec2 goal, float seconds);

    engine::Ref<engine::Node> star_;
};

/// "Good!", "Great!" or "Excellent!", or the news of an extra move.
class effect_cheer final : public effect_base {
  public:
    const char* name() const override { return "effect_good"; }
    void Init(engine::Node* copy) override;
    void Play(int step);
    void PlayExtraMove(cell at);
};

/// Tiles gather where a special comes into being.
class effect_newSpecial final : public effect_base {
  public:
    const char* name() const override { return "effect_special"; }
    void Init(engine::Node* copy) override;
    void Clear() override;
    void Play(cell special, std::vector<std::shared_ptr<star_view>> gathered);

  private:
    std::vector<std::shared_ptr<star_view>> starList;
};

/// Another player's hand moves a tile.
class effect_hand final : public effect_base {
  public:
    const char* name() const override { return "effect_hand"; }
    void Init(engine::Node* copy) override;
    void Clear() override;
    void Play(cell first, cell second);

  private:
    std::shared_ptr<tweenPosition> tp;
};

/// The whole screen shakes.
class effect_Camera final : public effect_base {
  public:
    void Clear() override;
    void Play();

  private:
    std::shared_ptr<tweenPosition> tp;
};

/// A sound that goes on for a while. Only an interruption ends it sooner.
class effect_hum final : public effect_base {
  public:
    void Clear() override;
    void Play(int sound, float seconds);

  private:
    int sound_ = 0;
};

}  // namespace Game
