#pragma once

#include <memory>

#include "engine/base/signal.h"
#include "lobby/frame/lobby_tab.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/panels/base_panel_ctrl.h"
#include "ui/panels/panel_up_menu.h"

namespace HotFixProject::Controller {

/// The lobby's frame: above, who the player is and what he owns; below, the tabs that open the lobby's screens.
class MainCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "MainCtrl";
    enum Message { ShowTab = 1 };

    void Init() override;
    void OnMessage(int msgId, const engine::Data& msg) override;
    void Destroy() override;

  private:
    void bindButtons();
    void listen();
    void showTabs();

    void LoadInterface();
    void showName();
    void showTier();
    void showHead();
    void showFrame();
    /// Dots that tell of something to take: the reward of a tier, or a piece that fits somewhere.
    void showTierReward();
    void ChangeHeadRead();
    /// And one that tells of messages.
    void LoadFriendMessage();

    void ManagerToggle(int index);
    void tabChosen(int index);

    std::unique_ptr<BalanceBar> balances_;
    std::unique_ptr<ScrollView_Multi<LobbyTab>> tabs_;
    engine::Hearing keys_;
};

}  // namespace HotFixProject::Controller
