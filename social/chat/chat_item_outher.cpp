/*
 * Draws a chat row that is either an invitation or a given piece, with the sender's head and a
 * title that names the chat partner. RefreshData() fills the view and switches between the two
 * layouts; OnReceiveMsg() lets a changed message take the old one's place and updates the
 * invitation's button without drawing the whole row anew. The title needs ChatRoomPart's ChatUser
 * to be set.
 */
#include "social/chat/chat_item_outher.h"

#include <utility>

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/filled_text.h"
#include "core/content/string_part.h"
#include "core/content/util_text.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "economy/owned/map_piece.h"
#include "economy/owned/reward_list.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "protocol/social/msg.pb.h"
#include "social/models/chat_room_part.h"
#include "social/models/invite_room_part.h"
#include "ui/look/head_panel.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace {

/// 0 when it names none.
int pieceIn(const std::string& content) {
    const auto piece = toNumber<int>(content);
    if (!piece) Loger::Error("ChatError: no number\n" + content);
    return piece.value_or(0);
}

}  // namespace

ChatItem_Outher::ChatItem_Outher(ChatMessage data, Sender sender)
    : e_data_(std::move(data)), sender_(std::move(sender)) {
    // Picks the list's template, which differs for the player's own messages.
    item_idx = e_data_->isOwn() ? Own : Friends;
}

void ChatItem_Outher::RefreshData(engine::Node& view) {
    HeadPanel(view.at("Head")).LoadInterface(&sender_->basic_info());
    // Whatever is not an invitation is drawn as a piece, and its content must then be the piece's
    // number.
    const bool invites = e_data_->contenttype == Proto::Msg::InviteRoom, own = e_data_->isOwn();
    view.at("data/InviteWar").setActive(invites);
    view.at("data/fragment").setActive(!invites);
    if (invites) {
        showInvitation();
        showTitle(own ? 178_text : 177_text);
    } else {
        showPiece(view.at("data/fragment"));
        showTitle(own ? 148_text : 147_text);
    }
    RefreshFinish();
}

void ChatItem_Outher::OnReceiveMsg(const std::string&, const engine::Data& data) {
    const ChatMessage changed = data.object<EventInformData>();
    // The message's name is ignored; the id decides, so news about another invitation leaves this
    // row's data alone.
    if (changed && changed->id == e_data_->id) e_data_ = changed;
    if (e_data_->contenttype == Proto::Msg::InviteRoom) showInvitation();
}

void ChatItem_Outher::showInvitation() const {
    auto& button = gameObject->at("data/InviteWar/add").need<engine::Button>();
    button.setInteractable(!e_data_->isOwn());
    // The button keeps its own copy of the room. That is why a replaced invitation has to be
    // registered again: the old button would still lead into the old room.
    Util_Button::Register(button, [room = e_data_->content.value_or("")] { InviteRoomPart::ins().AcceptInvite(room); });
}

void ChatItem_Outher::showPiece(engine::Node& view) const {
    const int id = pieceIn(e_data_->content.value_or(""));
    const std::string type = itemType(id);
    // Both are set whatever the type is, so the result doesn't depend on what the view showed
    // before.
    view.at("prop").setActive(type == "propfragment");
    view.at("map").setActive(type == "mapfragment");
    if (type == "mapfragment")
        return showMapPiece(id, view.at("map/icon").need<engine::Image>(), view.at("map/icon_f"));
    if (type != "propfragment") return;
    const auto piece = DataManager::GetConfig<Config::data_01_1_Propfragment>(id);
    // Without a row in the table the pictures are hidden, so no wrong one is left on screen.
    for (const char* part : {"prop/icon", "prop/bg"}) view.at(part).setActive(piece != nullptr);
    if (!piece) return;
    // The pictures are those of the prop that the piece belongs to, found through the row and not
    // by the piece's own id.
    SpriteManager::GetProp(piece->Prop, view.at("prop/icon").need<engine::Image>());
    SpriteManager::GetPropBg(piece->Prop, view.at("prop/bg").need<engine::Image>());
}

void ChatItem_Outher::showTitle(int text) const {
    auto& label = gameObject->at("title/Text").need<engine::Text>();
    // Also over what the player has sent himself.
    const std::string& partner = ChatRoomPart::ins().ChatUser->user_info().basic_info().nick_name();
    label.setText(filledText(text, StringPart::ins().EditText(partner)));
    // Comes last, as it has to work on the text with the name filled in.
    Util_Text::LimitWidth(label);
}
