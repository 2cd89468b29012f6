#pragma once

#include <vector>

#include "match_view/effect_pool.h"

// The players' cards beside the board: shown to all at the beginning, and one of them when it is used.
namespace Game {

/// The card of a prop that is in play swells for a moment, and glows behind its picture until the board is hit.
class effect_useProp final : public effect_base {
  public:
    void Clear() override;
    void play_use(const engine::Node& tool, float seconds);

  private:
    engine::Ref<engine::Node> btn_use;
};

/// At a match's start all props lie face down. After a while they come forward, turn over, and go back.
class effect_showProp final : public effect_base {
  public:
    struct Seat {
        engine::Ref<engine::Node> tool;
        int prop;
    };

    const char* name() const override { return "effect_showProp"; }
    void Init(engine::Node* copy) override { settle(copy, Effects); }
    void Clear() override;
    void Play(const std::vector<Seat>& seats, float waitTime);

  private:
    /// `icon` holds the card. It is a copy's; the player's own one is hidden meanwhile.
    struct Card {
        engine::Ref<engine::Node> own, copy, icon;
        engine::Vec2 place, scale;
    };
    struct Pose {
        engine::Vec2 place, scale;
        float turn;
    };
    void layDown(const Seat& seat);
    Pose forward(const Card& card) const;
    void turnOver(const Card& card);
    void goBack(const Card& card);

    std::vector<Card> cards_;
};

}  // namespace Game
