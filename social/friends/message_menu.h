#pragma once

#include <cstdint>
#include <functional>

#include "ui/lists/ny_scrollview.h"

/// With whom the player has private chats, the latest first.
class MessageMenu {
  public:
    using Remove = std::function<void(std::int64_t uid)>;

    MessageMenu(engine::Node& root, Remove remove);

    void LoadInterface();
    /// Somebody's record has changed, that of a friend or of another player.
    void update(const engine::Data& changed) { list_.SendMsgToItem(Changed, changed, true); }
    void updateUnread() { list_.SendMsgToItem(Unread, {}, true); }

  private:
    class MessageItem;
    static constexpr const char *Changed = "updata", *Unread = "length";

    engine::Ref<engine::Node> root_;
    ny_Scrollview list_;
    Remove remove_;
};
