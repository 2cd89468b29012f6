#pragma once

#include <memory>

#include "lobby/frame/home_pages.h"
#include "protocol/common/common.pb.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The lobby's home: pages with the ways into a match, the player's progress, and what the day has to offer.
class HomeCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "HomeCtrl";

    void Init() override;
    void Open() override;
    void Destroy() override;

    /// Chooses the kind of match and goes on to matchmaking.
    void EventpCount(Common::GamePlayType type, int pCount);

  private:
    void bindButtons();
    /// To tie the account to a social one.
    void offerBinding(bool offered);
    /// The tier that the player has reached, and the way to the next one.
    void Grad();
    void showStreak();

    std::unique_ptr<HomePages> pages_;
};

}  // namespace HotFixProject::Controller
