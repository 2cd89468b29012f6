#pragma once

#include "account/social_part.h"
#include "engine/scene/node.h"
#include "ui/lists/ny_scrollview.h"

/// The friends whom the player may invite into his room.
class FriendPicker {
  public:
    explicit FriendPicker(engine::Node& menu);

    /// Everybody may be invited again.
    void Open();
    void LoadFriends();
    /// A friend's record has changed.
    void update(const engine::Data& changed) { list.SendMsgToItem(Changed, changed, true); }

  private:
    class FriendItem;
    static constexpr const char *Opened = "open", *Changed = "updata";

    engine::Ref<engine::Node> gameObject;
    ny_Scrollview list;
};
