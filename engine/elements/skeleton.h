#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/scene/graphic.h"
#include "engine/scene/puppet.h"

namespace engine {

/// A skeletal animation on a node; its origin is the node's pivot.
class SkeletonGraphic final : public Graphic {
  public:
    explicit SkeletonGraphic(PuppetPtr puppet);
    ~SkeletonGraphic() override;

    const PuppetPtr& puppet() const { return puppet_; }
    void setPuppet(PuppetPtr puppet);
    bool has(const std::string& animation) const;
    float length(const std::string& animation) const;
    std::vector<std::string> animations() const;

    /// Replaces the running animation without completing it. An unknown one is logged and changes nothing.
    /// `complete` runs once at the end, or at each loop's end.
    bool play(const std::string& animation, bool loop, std::function<void()> complete = {});
    /// The running or finished animation; "" in the setup pose.
    const std::string& playing() const;
    float time() const;
    void resetToSetup();
    /// Moves on by hand; 0 brings the pose up to date.
    void advance(float seconds);
    float speed = 1;

    /// What the slot shows now: the one put in its place, or else the clip's or its own.
    SpritePtr slotPicture(const std::string& slot) const;
    /// Puts another picture in the slot's place and keeps it until it is given back or the skeleton is reset.
    void replaceSlotPicture(const std::string& slot, SpritePtr picture);
    void giveBackSlotPicture(const std::string& slot);
    bool hasSlot(const std::string& slot) const;

    void draw(Painter& painter) override;
    Vec2 naturalSize() const override { return {}; }
    std::unique_ptr<Component> copy() const override;

  private:
    struct State;
    PuppetPtr puppet_;
    std::unique_ptr<State> state_;
};

}  // namespace engine
