#pragma once

#include <cstdint>

#include "ui/lists/scroll_view_dynamic.h"

/// Everybody else in the voice room. A row reports "gift" and "kick" with its player's uid. It understands "updata"
/// with a friend's entry, "player" with a player's record, and "point" with the uid of whoever has changed his seat.
class VoiceRoom_PlayerListMenu {
  public:
    explicit VoiceRoom_PlayerListMenu(engine::Node& menu);

    void Open() { root_->setActive(true); }
    void Close() { root_->setActive(false); }
    void LoadPlayerList();
    /// Behind all others.
    void AddUser(std::int64_t uid);

  private:
    class PlayerItem;

    engine::Ref<engine::Node> root_;

  public:
    ScrollView_Dynamic list;
};
