#pragma once

#include <cstdint>

#include "match_view/gifts/gift_button.h"
#include "ui/lists/scroll_view_dynamic.h"
#include "ui/lists/scroll_view_multi.h"

/// Chooses a gift, and who gets it. Its gifts report "info" with their number, its players "click" with their uid.
class VoiceRoom_GiftMenu {
  public:
    explicit VoiceRoom_GiftMenu(engine::Node& menu);

    /// For the owner and all on the seats.
    void Open();
    /// For one player, alone or among all in the room.
    void Open(std::int64_t player, bool list);
    void Close() { root_->setActive(false); }

    /// What somebody in the room did.
    enum class Change { Left, Joined, SatDown, GotUp };
    void RefreshPlayer(std::int64_t player, Change change);
    void UpdataCost() { giftlist.ToItemEvent("updata"); }
    /// Who gets it from now on; 0 is nobody.
    void choose(std::int64_t player);

    /// The chosen player.
    std::int64_t uid = 0;

  private:
    class PlayerItem;
    enum class State { One, Seats, Members };

    void LoadPlayers();
    /// The first of them, if there is any.
    std::int64_t first() const;
    /// Brings the chosen player into view.
    void Location();

    engine::Ref<engine::Node> root_;
    State state = State::One;

  public:
    ScrollView_Dynamic playerlist;
    ScrollView_Multi<Game::GiftbtnItem> giftlist;
};
