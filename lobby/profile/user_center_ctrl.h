/*
 * Declares the profile screen as an owner of separate panels, which are created in Init and
 * refreshed through the show methods.
 */
#pragma once

#include <memory>

#include "economy/owned/back_pack_panel.h"
#include "lobby/maps/map_list.h"
#include "lobby/profile/career_menu.h"
#include "lobby/profile/medal_menu.h"
#include "lobby/profile/player_facts.h"
#include "lobby/profile/profile_tabs.h"
#include "lobby/profile/renamer_menu.h"
#include "lobby/profile/select_gender_panel.h"
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// The player's own profile: who he is, and what he has achieved, won and found.
class UserCenterCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "UserCenterCtrl";

    void Init() override;
    // Gets the data that comes with an event, which the callbacks set up in listen don't receive.
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

  private:
    void bindButtons();
    void listen();
    void showPlayer();
    void showMedals();
    void showBackpack();
    void showMapDot();

    // This and the panels below are empty until Init builds them, so the show methods must not run
    // earlier.
    std::unique_ptr<PlayerFacts> facts_;
    std::unique_ptr<CareerMenu> career_;
    std::unique_ptr<MedalMenu> medals_;
    std::unique_ptr<BackPackPanel> backpack_;
    std::unique_ptr<MapList> maps_;
    // Switches between nodes that belong to the screen and doesn't own the pages.
    std::unique_ptr<ProfileTabs> tabs_;
    std::unique_ptr<SelectGenderPanel> genders_;
    std::unique_ptr<RenamerMenu> renamer_;
};

}  // namespace HotFixProject::Controller
