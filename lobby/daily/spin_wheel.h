#pragma once

#include <functional>
#include <memory>

#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/look/tweens.h"

/// A prize on the wheel: an amount of coins or diamonds, or the picture of a thing.
class SpinSlot final : public BaseItem {
  public:
    void Awake() override {}
    void show(const Config::data_05_SpinReward& row);
};

/// The prize wheel with its ring of lamps.
class SpinWheel {
  public:
    /// `menu` holds both.
    explicit SpinWheel(engine::Node& menu);

    /// One slot for each row of the table.
    void fill();
    /// Every other lamp is lit, and they take turns.
    void blink(bool on);
    /// Back to where it stands at first.
    void rest();
    /// Turns until the slot of that prize stands at the top.
    void turnTo(int prize, std::function<void()> stopped);

    /// How far the wheel has to turn for a slot, in whole degrees.
    static int angleOf(int slot, int slots);

  private:
    void swapLamps();

    engine::Ref<engine::Node> lamps_;
    ScrollView_Multi<SpinSlot> slots_;
    std::shared_ptr<tweenRotate> turning_;
    nyFramework::Timers blinking_;
    float litSeconds_ = 0;
    bool oddLit_ = false;
};
