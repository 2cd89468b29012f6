#pragma once

#include <functional>

#include "account/social_part.h"
#include "ui/lists/ny_scrollview.h"

/// Whom the player follows, the latest first.
class FriendsMenu {
  public:
    using Unfollow = std::function<void(const SocialPart::Friend& who)>;

    FriendsMenu(engine::Node& root, Unfollow unfollow);

    void LoadInterface();
    /// A friend's record has changed.
    void update(const engine::Data& changed) { list_.SendMsgToItem(Changed, changed, true); }

  private:
    class FriendItem;
    static constexpr const char* Changed = "updata";

    /// Entries that have grown old are refreshed when the player comes back to the top.
    void dragged() const;

    engine::Ref<engine::Node> root_;
    ny_Scrollview list_;
    Unfollow unfollow_;
};
