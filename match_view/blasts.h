/*
 * Declares the effects for specials and skills, which game_effect creates and hands out again. A
 * caller gets one from the pool and calls its Play, which sets up the timers and returns; the
 * effect later gives itself back. The two base classes hold the shared course of events, and each
 * final class names its template and adds its own strike.
 */
#pragma once

#include <memory>
#include <vector>

#include "board/rules/step.h"
#include "engine/scene/node.h"
#include "match_view/effect_pool.h"

// What specials and skills do to the board, as it is seen.
namespace Game {

/// A special tile that goes off: it begins to swell after `pause`, and its blast comes at `time`.
struct firing {
    // Only a reference, so the taken star must live until Play returns. What the timers need is
    // copied out before that.
    const taken_star& taken;
    star_ref star;
    // Both are seconds counted from the call of Play, so `time` must not be less than `pause`.
    float pause, time;
};

class eSpecial : public effect_base {
  public:
    void Init(engine::Node* copy) override { settleSpine(copy, Effects); }
    void Clear() override;

  protected:
    struct Blast {
        // Kept as a bare pointer until the blast's timer fires, so it must point to lasting text
        // such as a literal.
        const char* animation;
        engine::Vec2 place;
        // 0 means no sound.
        int sound = 0;
        bool shakes = false;
    };
    void play(const firing& special, const Blast& blast);
    // A null `curve` leaves the tween's own curve in place.
    void swell(const firing& special, float seconds, const char* curve);
};

class eSpecial_bomb final : public eSpecial {
  public:
    const char* name() const override { return "gSpecial/bomb"; }
    void Play(const firing& special);
};

class eSpecial_horizontal final : public eSpecial {
  public:
    const char* name() const override { return "gSpecial/horizontal"; }
    void Play(const firing& special);
};

class eSpecial_vertical final : public eSpecial {
  public:
    const char* name() const override { return "gSpecial/vertical"; }
    void Play(const firing& special);
};

class eSpecial_light final : public eSpecial {
  public:
    const char* name() const override { return "gSpecial/light"; }
    void Clear() override;
    void Play(const firing& special);

  private:
    struct Bolt {
        engine::Ref<engine::Node> node;
        std::unique_ptr<ny_spineer> skeleton;
        bool used = false;
    };
    void play_light(engine::Vec2 from, engine::Vec2 to, float seconds);
    void flash(const char* animation, engine::Vec2 place, float scale, float turn, float seconds);
    Bolt& get_light();

    // Held by pointer because flash's callbacks keep a reference to their Bolt while the vector
    // may still grow.
    std::vector<std::unique_ptr<Bolt>> bolts_;
};

/// A skill's button swells, turns and fades, and then the skill strikes.
class eSkill : public effect_base {
  public:
    void Clear() override;

  protected:
    void play_use(const engine::Node* button);

    // The copy made for the current run; the button that was passed in is not changed.
    engine::Ref<engine::Node> btn_use;
};

class eSKill_hammer final : public eSkill {
  public:
    const char* name() const override { return "gSkill/hammer"; }
    void Init(engine::Node* copy) override { settleSpine(copy, Effects); }
    void Play(cell at, const engine::Node* button);
};

class eSkill_refresh final : public eSkill {
  public:
    const char* name() const override { return "gSkill/refresh"; }
    void Init(engine::Node* copy) override { settle(copy, Effects); }
    void Play(const engine::Node* button);
};

}  // namespace Game
