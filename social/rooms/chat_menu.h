#pragma once

#include <functional>
#include <memory>
#include <string>

#include "social/models/barrage_text.h"
#include "ui/lists/ny_scrollview.h"

/// What is said in the voice room, who asks for a piece of a prop, and who gives one. Its rows understand "gift" with
/// the number of a request that is over, and "updata" when the player's backpack has changed.
class VoiceRoom_ChatMenu {
  public:
    /// Hears "data" with the uid of somebody whose head was pressed, and "gift" with a GiftChatText that the player
    /// wants to fulfil.
    using Handler = std::function<void(const std::string& event, const engine::Data& data)>;

    explicit VoiceRoom_ChatMenu(engine::Node& menu);

    void AddChat(const std::shared_ptr<VoiceChatText>& info, const Handler& handler);
    void AddGift(const std::shared_ptr<GiftChatText>& info, const Handler& handler);
    void AddInfo(const std::shared_ptr<InfoChatText>& info);

    ny_Scrollview list;
};
