#pragma once

#include <cstdint>

#include "core/hub/frame_hub.h"
#include "ui/lists/base_item.h"
#include "ui/look/tweens.h"

/// A head or a frame that the player can choose. A tap lifts it, and then it can be put to use.
class LookItem : public BaseItem {
  public:
    /// Told to all with the id of the one that was tapped, or that is in use now.
    static constexpr const char *Tapped = "click", *InUse = "change";
    /// Reported with the own id: it was tapped, it is to be used, its time is over.
    static constexpr const char *Tap = "click", *Use = "play", *TimeOut = "timeout";
    static constexpr int Nobody = -1;

    void Awake() override;
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;

  protected:
    /// `part` is the child that rises.
    explicit LookItem(const char* part) : part_(part) {}
    void showAs(int id, bool used);
    engine::Node& part() const { return gameObject->at(part_); }

    int id_ = 0;

  private:
    void lift(bool up);

    const char* part_;
    engine::Vec2 rest_;
    std::shared_ptr<tweenPosition> move_;
    std::shared_ptr<tweenScale> grow_;
};

/// The head of a doll, or the player's own picture, which has the id 0.
class HeadItem final : public LookItem {
  public:
    HeadItem() : LookItem("head") {}
    void show(int id);
};

/// A frame around the head; 0 is the plain one.
class FrameItem final : public LookItem {
  public:
    static constexpr std::int64_t Never = -1;

    FrameItem() : LookItem("Frame") {}
    /// `end` is the second at which it is taken away.
    void show(int id, std::int64_t end = Never);
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;
    void OnRecycle() override;

  private:
    void tick();

    std::int64_t end_ = Never;
    nyFramework::Timers timers_;
};
