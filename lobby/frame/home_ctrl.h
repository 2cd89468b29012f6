#pragma once

#include <memory>

#include "lobby/frame/activities.h"
#include "lobby/frame/home_pages.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The lobby's home: pages with the ways into a match, the player's progress, and what the day has to offer.
class HomeCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "HomeCtrl";
    /// With whether the way to the maps is shown.
    enum Message { OfferMaps = 1 };

    void Init() override;
    void Open() override;
    void Close() override;
    void Destroy() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

    /// Chooses the kind of match and goes on to the choice of a prop.
    void EventpCount(Common::GamePlayType type, int pCount);

  private:
    void listen();
    /// Says for a second what opens a gate.
    void showTip(int gate);
    void hideTip();
    void choose(const WayIntoMatch& way);
    /// The tier that the player has reached, and the way to the next one.
    void Grad();
    void showStreak();

    std::unique_ptr<HomePages> pages_;
    std::unique_ptr<Activities> activities_;
};

}  // namespace HotFixProject::Controller
