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

  protected:
    void Escape() override;

  private:
    /// One at a time. The player may leave until the server has drawn, but not while the wheel turns.
    enum class Spin { None, Asked, Turns };

    /// The way to another spin for whoever watches a film.
    void addFilm();
    void InitSpinList();
    void DailySpinIng();
    void turn(int slot, std::shared_ptr<RewardBox> prize);
    void end(const std::shared_ptr<RewardBox>& prize);
    void enter(Spin spin);
    /// What the next spin costs, and whether the player has it.
    void showPrice();

    std::unique_ptr<SpinWheel> wheel_;
    Spin spin_ = Spin::None;
    /// Is the player's already, but he does not see it until the wheel stands still.
    std::shared_ptr<RewardBox> prize_;
};

}  // namespace HotFixProject::Controller
