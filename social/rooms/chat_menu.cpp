/*
 * Turns each message into a row of the matching kind and hands it to one scroll list. The kind is
 * stored in the row as item_idx, while the templates are registered once, in the constructor. The
 * player's own messages are added with a flag of their own.
 */
#include "social/rooms/chat_menu.h"

#include "account/user_part.h"
#include "social/rooms/chat_rows.h"

namespace {

// The order must match that of the templates in the constructor: Line is item_chat, Request
// item_gift and Given item_info.
enum Kind { Line, Request, Given };

/// Whoever says something wants to see it, whatever he was reading.
template <class Row, class... Arguments>
void append(ny_Scrollview& list, Kind kind, std::int64_t sender, const Arguments&... arguments) {
    const auto row = std::make_shared<Row>(arguments...);
    row->item_idx = kind;
    list.AddData(row, sender == UserPart::Uid);
}

}  // namespace

VoiceRoom_ChatMenu::VoiceRoom_ChatMenu(engine::Node& menu) : list(menu, {.spacing = 0, .init_count = 8}) {
    for (const char* kind : {"item_chat", "item_gift", "item_info"}) list.AddItem(menu.at(kind));
}

void VoiceRoom_ChatMenu::AddChat(const std::shared_ptr<VoiceChatText>& info, const Handler& handler) {
    append<ChatItem>(list, Line, info->uid, info, handler);
}

void VoiceRoom_ChatMenu::AddGift(const std::shared_ptr<GiftChatText>& info, const Handler& handler) {
    append<GiftItem>(list, Request, info->uid, info, handler);
}

void VoiceRoom_ChatMenu::AddInfo(const std::shared_ptr<InfoChatText>& info) {
    // The giver counts as the sender here, not the one who receives.
    append<InfoItem>(list, Given, info->fromuid, info);
}
