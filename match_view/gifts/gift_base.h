#pragma once

#include <functional>
#include <memory>

#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"
#include "ui/look/ny_spineer.h"
#include "ui/look/tweens.h"

namespace Game {

/// How a gift looks on its way.
struct gift_clips {
    const char *opening, *flying, *arrival;
    bool flying_loops;
};

/// One kind of gift, as data.
struct gift_kind {
    int id;
    /// Of its template.
    const char* name;
    gift_clips clips;
    /// To the left, where the puppet is turned round; none for one that looks the same both ways.
    const gift_clips* left;
    /// Seconds until it leaves, and for each half of its way. Without a way it goes off between the two.
    float waits, half_way;
    /// Seconds until it is over; 0: with its last clip.
    float lasts;
    /// Who gets it is glad.
    bool cheers;
};

/// A gift that flies from one player's doll to another's. Its objects are made once and used again and again; at its
/// end it tells whoever made it.
class gift_base {
  public:
    /// None for a gift that nobody has drawn.
    static const gift_kind* kindOf(int id);

    /// `copy` is a copy of the kind's template; it is hidden until the gift is played.
    gift_base(const gift_kind& kind, engine::Node& copy, std::function<void(gift_base&)> recycle);
    ~gift_base() { Clear(); }
    gift_base(const gift_base&) = delete;
    gift_base& operator=(const gift_base&) = delete;

    const gift_kind& kind() const { return kind_; }
    /// From one doll's feet to the other's; without a sender it comes from below. `arrived` runs once.
    void PlayGift(const engine::Node* from, const engine::Node& to, std::function<void()> arrived);
    /// Out of sight at once: neither does it arrive nor does it come back.
    void Clear();

  private:
    engine::Vec2 above(const engine::Node& doll) const;
    void fly(const gift_clips& clips, engine::Vec2 from, engine::Vec2 to, std::function<void()> arrived);
    void arrive(const gift_clips& clips, const std::function<void()>& arrived);

    const gift_kind& kind_;
    engine::Ref<engine::Node> sceneObject, skeleton_;
    std::function<void(gift_base&)> recycle_;
    ny_spineer ny;
    std::shared_ptr<tweenPosition> tween_position;
    nyFramework::Timers timers_;
};

}  // namespace Game
