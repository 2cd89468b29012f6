#pragma once

#include <cstdint>
#include <memory>

#include "lobby/maps/others_maps.h"
#include "lobby/profile/career_menu.h"
#include "lobby/profile/medal_menu.h"
#include "lobby/profile/player_facts.h"
#include "lobby/profile/profile_tabs.h"
#include "protocol/account/userinfo.pb.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// The card of another player. Open it and tell it whom to show; it appears as soon as it knows him.
class UserInfoCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "UserInfoCtrl";
    enum Message {
        Uid = 0,      ///< his uid, as a number
        Account = 1,  ///< what the server has told of him, as a `Userinfo::GetAccountInfoResponse`
    };

    /// Opens it for a player.
    static void showPlayer(std::int64_t uid);

    void Init() override;
    void Open() override;
    void Close() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    void lookUp(std::int64_t uid);
    void show(const Userinfo::GetAccountInfoResponse& account);
    void showTier(int exp);

    /// Whom the card is to show; answers about others come too late.
    std::int64_t wanted_ = 0;
    std::unique_ptr<PlayerFacts> facts_;
    std::unique_ptr<CareerMenu> career_;
    std::unique_ptr<MedalMenu> medals_;
    std::unique_ptr<OthersMaps> maps_;
    std::unique_ptr<ProfileTabs> tabs_;
};

}  // namespace HotFixProject::Controller
