#pragma once

#include <cstdint>

#include "social/models/player_lookup.h"
#include "ui/look/head_panel.h"

/// The card of a player in the voice room. Its buttons for a gift and for sending him out belong to the room's screen.
class PlayerInfoMenu {
  public:
    explicit PlayerInfoMenu(engine::Node& menu);

    /// It appears as soon as he is known.
    void Open(std::int64_t player);
    void Close();
    /// Only when it shows him.
    void CloseUI(std::int64_t player);
    /// His record has changed, if it is his.
    void Updata(const SocialPart::FriendInfo& entry);
    void Updata(const Userinfo::GetAccountInfoResponse& player);

    /// Whom it is about.
    std::int64_t uid = 0;

  private:
    void show(const Common::UserInfo& player, Common::FollowRelation relation);

    engine::Ref<engine::Node> root_;
    HeadPanel head;
    PlayerLookup lookup_;
};
