#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>

#include "engine/elements/animator.h"
#include "engine/elements/skeleton.h"

/// Plays a skeletal animation by name and tells when it is over. What it has started goes on without it, until its
/// object is destroyed.
class ny_spineer {
  public:
    using Finish = std::function<void()>;

    explicit ny_spineer(engine::Node& target);
    ny_spineer(const ny_spineer&) = delete;
    ny_spineer& operator=(const ny_spineer&) = delete;

    /// `finish` runs once, at the animation's end or at the end of its first loop. `clear` begins from the setup pose.
    void Play(const std::string& name, Finish finish = {}, bool clear = true, bool loop = false);
    /// The same on an object that has no player yet.
    static std::unique_ptr<ny_spineer> Play(engine::Node& target, const std::string& name, Finish finish = {});
    /// Loops, and runs `finish` after the given time.
    void Play(const std::string& name, float seconds, Finish finish);
    /// Replaces what would run at the next completion.
    void SetOnComplete(Finish finish) { *onComplete = std::move(finish); }
    /// Back to the setup pose; nothing that still waits will run.
    void clear();
    void setColor(const engine::Color& color);
    void SetSlot(const std::string& slot, engine::SpritePtr picture);
    void ResetSlot(const std::string& slot);
    /// Every slot gets its own picture back.
    void ClearSlots();

    const engine::Identity& identity() const { return identity_; }
    engine::Ref<engine::Node> gameObject;
    engine::Ref<engine::SkeletonGraphic> graphic;

  private:
    void play(const std::string& name, bool loop);

    engine::Identity identity_;
    /// Shared with the running animation, which may outlive this player.
    std::shared_ptr<Finish> onComplete = std::make_shared<Finish>();
    bool clearsWithObject_ = false;
    /// Slots that have ever shown another picture than their own.
    std::set<std::string> replaced_;
};

/// Plays the states of an animator.
class ny_animator {
  public:
    explicit ny_animator(engine::Node& target) : animator(target.get<engine::Animator>()) {}
    /// `offset` is a part of the state's length; a negative speed runs backwards from that far before its end.
    void Play(const std::string& state, float speed = 1, float offset = 0);
    /// The pose stays.
    void Stop();

    engine::Ref<engine::Animator> animator;
};

/// On a template: plays a list of animations one after the other, and then as told.
class spine_runer final : public engine::Component {
  public:
    spine_runer(std::vector<std::string> animations, std::string ending)
        : Anis(std::move(animations)), sp_type(std::move(ending)) {}

    void RePlay() { play(0); }
    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<spine_runer>(Anis, sp_type); }

  protected:
    void enabled() override { play(0); }

  private:
    void play(std::size_t index);
    void finish();

    std::vector<std::string> Anis;
    /// "loop" starts over, "loop_end" repeats the last one, "once" removes the object.
    std::string sp_type;
};
