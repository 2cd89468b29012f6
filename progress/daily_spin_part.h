#pragma once

#include <functional>

#include "core/hub/part_base.h"

/// What the prize wheel knows when nobody looks at it: how often it can be turned for nothing.
class DailySpinPart final : public PartBase {
  public:
    static DailySpinPart& ins();

    /// Seconds that the wheel turns.
    float Whirltime = 0;

    /// From now on every new day of the server is loaded.
    void InitDailyData();
    void OnPartEvent(PartEvent e, const engine::Data& data) override;
    /// Asks until it is answered.
    void GetDailyTimeInfo(std::function<void()> finsh = {});

    /// Free spins. A change raises CHANGE_DAILYSPIN.
    int DailySpinNumber() const { return number_; }
    void DailySpinNumber(int value);
    /// Takes the number over as the server tells it: all tickets that he has granted by then are in it.
    void tell(int free);
    /// How often it has been told.
    int told() const { return told_; }

    /// Of a spin that is not free.
    struct Price {
        int currency = 0, amount = 0;
    };
    static Price Cost();

  private:
    DailySpinPart() = default;

    int number_ = 0, told_ = 0;
};
