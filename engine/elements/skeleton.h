#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/scene/graphic.h"

namespace engine {

/// Bones, slots and keyframed clips, as read from a puppet file. Shared by all its copies.
struct Puppet;
using PuppetPtr = std::shared_ptr<const Puppet>;
/// Throws with a readable text when the file is broken.
PuppetPtr readPuppet(const std::string& json);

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

/// Moves the children that its bones name, by the same files; puts them back when it is switched off.
class Animator final : public Component {
  public:
    explicit Animator(PuppetPtr puppet);
    ~Animator() override;

    /// Once, and then the last pose stays. `from` is a part of the state's length between 0 and 1; a negative speed
    /// plays backwards. An unknown state is logged and changes nothing.
    bool play(const std::string& state, float from = 0, float speed = 1, std::function<void()> complete = {});
    const std::string& playing() const;
    float normalizedTime() const;
    bool has(const std::string& state) const;
    float length(const std::string& state) const;
    void advance(float seconds);
    /// Of the running state; 0 holds the pose.
    float speed = 1;
    std::unique_ptr<Component> copy() const override;

  protected:
    void disabled() override;

  private:
    struct State;
    PuppetPtr puppet_;
    std::unique_ptr<State> state_;
};

/// Moves all shown skeletons and animators on, then runs the completions that are still wanted.
void advanceAnimations(float seconds);

}  // namespace engine
