#pragma once

#include <memory>

#include "economy/rewards/reward_box.h"
#include "lobby/daily/spin_wheel.h"
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// The prize wheel: free once a day and for every ticket, else for coins or diamonds. The server draws the prize.
class DailySpinCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "DailySpinCtrl";

    void Init() override;
    void Open() override;
    void Close() override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

  protected:
    void Escape() override;

  private:
    /// The way to another spin for whoever watches a film.
    void addFilm();
    void InitSpinList();
    void DailySpinIng();
    void turn(int slot, std::shared_ptr<RewardBox> prize);
    /// Nothing can be pressed while a spin is under way.
    void setSpinning(bool spinning);
    /// What the next spin costs, and whether the player has it.
    void showPrice();

    std::unique_ptr<SpinWheel> wheel_;
    bool spinning_ = false;
    /// Is the player's already, but he does not see it until the wheel stands still.
    std::shared_ptr<RewardBox> prize_;
};

}  // namespace HotFixProject::Controller
