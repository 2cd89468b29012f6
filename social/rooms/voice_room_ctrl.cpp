/*
 * Runs the screen of one voice room by spreading what VoiceChatPart knows and reports over a set
 * of menus. Init makes those menus once and hangs the callbacks of buttons and rows on them; after
 * that, Open and a Checked message both go through LoadInfo, which fills the screen from the part,
 * while the other messages change single pieces of it. The part owns the state of the room, so
 * most methods here read it again instead of keeping copies. Gifts that the player sends and gifts
 * that others send meet in PlayGift, which settles them before it shows them. Close leaves the
 * voice connection and empties the part.
 */
#include "social/rooms/voice_room_ctrl.h"

#include <algorithm>

#include "account/user_part.h"
#include "core/content/util_text.h"
#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "engine/host/window.h"
#include "lobby/profile/user_info_ctrl.h"
#include "match/play/gift_part.h"
#include "match_view/gifts/gift_pool.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "protocol/socket/sys_classify_social_nty.pb.h"
#include "social/models/voice_chat_part.h"
#include "social/rooms/broad_cast_menu.h"
#include "social/rooms/chat_menu.h"
#include "social/rooms/confim_menu.h"
#include "social/rooms/gift_menu.h"
#include "social/rooms/input_menu.h"
#include "social/rooms/map_menu.h"
#include "social/rooms/microphone_menu.h"
#include "social/rooms/player_info_menu.h"
#include "social/rooms/player_list_menu.h"
#include "social/rooms/ranking_list_menu.h"
#include "social/rooms/voice_chat_ctrl.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"
#include "voice/sdk_zego.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Image;
using engine::Text;

// Data without a number gives 0, which sendGift takes for nobody. Rows and messages also pass
// seats and maps through here, so the result is not a uid everywhere.
std::int64_t uidIn(const engine::Data& data) {
    return data.integer().value_or(0);
}

VoiceChatPart& room() {
    return VoiceChatPart::ins();
}

}  // namespace

// Defined here so that the header needs none of the menus' own headers. Init creates it on the
// nodes of the screen and Destroy drops it, so a null view means that there is nothing to draw on.
struct VoiceRoomCtrl::VoiceRoomPanel {
    explicit VoiceRoomPanel(engine::Node& root)
        : mPlayerInfoMenu(root.at("PlayerInfoMenu")),
          mConfimMenu(root.at("ConfirmMenu")),
          mVoiceRoom_MapMenu(root.at("MapMenu")),
          mVoiceRoom_RankingListMenu(root.at("RankingListMenu")),
          mVoiceRoom_PlayerListMenu(root.at("PlayerListMenu")),
          mVoiceRoom_GiftMenu(root.at("Giftmenu")),
          mVoiceRoom_MicrophoneMenu(root.at("MicrophoneMenu")),
          mVoiceRoom_ChatMenu(root.at("ChatMenu")),
          mVoiceRoom_GameGift(root.at("game_gift")),
          mVoiceRoom_BroadCastMenu(root.at("BroadCastMenu")),
          mVoiceRoom_InputMenu(root.at("InputMenu"), root.at("PackMenu")) {}

    PlayerInfoMenu mPlayerInfoMenu;
    ConfimMenu mConfimMenu;
    VoiceRoom_MapMenu mVoiceRoom_MapMenu;
    VoiceRoom_RankingListMenu mVoiceRoom_RankingListMenu;
    VoiceRoom_PlayerListMenu mVoiceRoom_PlayerListMenu;
    VoiceRoom_GiftMenu mVoiceRoom_GiftMenu;
    VoiceRoom_MicrophoneMenu mVoiceRoom_MicrophoneMenu;
    VoiceRoom_ChatMenu mVoiceRoom_ChatMenu;
    Game::gift_pool mVoiceRoom_GameGift;
    VoiceRoom_BroadCastMenu mVoiceRoom_BroadCastMenu;
    VoiceRoom_InputMenu mVoiceRoom_InputMenu;
};

// Both stand here and not in the header, because the unique_ptr can only delete a VoiceRoomPanel
// whose definition is known.
VoiceRoomCtrl::VoiceRoomCtrl() = default;
VoiceRoomCtrl::~VoiceRoomCtrl() = default;

// --- set up once -----------------------------------------------------------------------------------------------------

void VoiceRoomCtrl::Init() {
    ScreenCtrl::Init();
    placeChat();
    // The menus have to exist before bindLists, which takes references into them at once. The
    // buttons look into the view only when they are pressed.
    view = std::make_unique<VoiceRoomPanel>(*gameObject);
    for (const PartEvent e :
         {PartEvent::ADD_FRIENDS, PartEvent::UNFOLLOW_FRIENDS, PartEvent::UPDATA_FRIENDS, PartEvent::UPDATA_PLAYERINFO,
          PartEvent::CHANGE_PACKAGE, PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND, PartEvent::UPDATE_USERINFO})
        AddPartListner(e, {});
    bindButtons();
    bindLists();
}

/// Between the seats, which keep to the middle, and the bar at the lower edge, however high the screen is.
void VoiceRoomCtrl::placeChat() {
    // The frame stretches from the lower edge to half the height, so the size is what is added to
    // that half. On a screen 1600 high that gives 800 - 209 - 162 = 429; with a centred pivot the
    // middle lies at 400 - 23.5 = 376.5, and the chat reaches from 162 up to 591, which is 209
    // below the middle of the screen.
    constexpr float Seats = 209, Bar = 162;
    engine::Node& chat = child("ChatMenu");
    chat.setFrame({.anchorMin = {.5f, 0},
                   .anchorMax = {.5f, .5f},
                   .offset = {0, (Bar - Seats) / 2},
                   .sizeDelta = {chat.size().x, -Seats - Bar}});
}

void VoiceRoomCtrl::bindButtons() {
    const auto bind = [this](const char* path, std::function<void()> click) {
        Util_Button::Register(control<Button>(path), std::move(click));
    };
    // Nothing is left at once: the button asks first, just as Escape does.
    bind("UpMenu/btn_Return", [this] { view->mConfimMenu.Open(); });
    bind("btn_map", [this] { view->mVoiceRoom_MapMenu.Open(); });
    bind("btn_rank", [this] { view->mVoiceRoom_RankingListMenu.Open(); });
    bind("btn_playerlist", [this] { view->mVoiceRoom_PlayerListMenu.Open(); });
    bind("InputMenu/view/btn_gift", [this] {
        view->mVoiceRoom_GiftMenu.Open();
        view->mVoiceRoom_InputMenu.CloseBackEvent();
    });
    // The uid is read at the press and not when the button is bound, so it is that of the player
    // whose sheet is open then.
    bind("PlayerInfoMenu/bg/btn_kick", [this] { OpenKickPanel(view->mPlayerInfoMenu.uid); });
    bind("PlayerInfoMenu/bg/btn_gift", [this] {
        // The receiver is taken from the sheet while it is still open, and only then does the
        // sheet make room.
        view->mVoiceRoom_GiftMenu.Open(view->mPlayerInfoMenu.uid, false);
        view->mPlayerInfoMenu.Close();
    });
}

void VoiceRoomCtrl::bindLists() {
    VoiceRoom_GiftMenu& gifts = view->mVoiceRoom_GiftMenu;
    // The reference to the gift menu holds because the callback is kept in a list that is itself a
    // member of that menu.
    gifts.playerlist.itemAction = [&gifts](const std::string& event, const engine::Data& uid) {
        if (event == "click") gifts.choose(uidIn(uid));
    };
    // The kind of event does not matter here: whatever a gift row reports is a wish to send the
    // gift whose number it brings.
    gifts.giftlist.itemAction = [this](const std::string&, const engine::Data& gift) {
        sendGift(static_cast<int>(gift.integer().value_or(0)));
    };
    view->mVoiceRoom_PlayerListMenu.list.itemAction = [this](const std::string& event, const engine::Data& uid) {
        // A kick leaves the list open beneath the question, since the next line returns for
        // everything but a gift.
        if (event == "kick") OpenKickPanel(uidIn(uid));
        if (event != "gift") return;
        view->mVoiceRoom_PlayerListMenu.Close();
        view->mVoiceRoom_GiftMenu.Open(uidIn(uid), true);
    };
    view->mVoiceRoom_MicrophoneMenu.list.itemAction = [this](const std::string& event, const engine::Data& data) {
        // What the number means depends on the event: a uid for "userinfo", a place in the list
        // for "up" and "down". The player's own uid opens no sheet.
        const std::int64_t number = uidIn(data);
        if (event == "userinfo" && number != UserPart::Uid) view->mPlayerInfoMenu.Open(number);
        // The server does not count the owner's place.
        const int seat = static_cast<int>(number) - 1;
        // Place 3 of the list goes out as seat 2, and changeSeat adds the one again for what comes
        // back. The rows are not moved here; that happens when SeatTaken or SeatLeft arrives.
        if (event == "up") room().SetSpeakerState(Common::SsOn, seat);
        if (event == "down") room().SetSpeakerState(Common::SsOff, seat);
    };
}

// --- coming and going ------------------------------------------------------------------------------------------------

void VoiceRoomCtrl::Open() {
    ScreenCtrl::Open();
    // LoadInfo reads roomInfo without asking, so an empty one has to end here. Close also undoes
    // the opening that the base has just done and tells the list of rooms.
    if (!room().roomInfo) return Close();
    // LoadInfo does not touch the lines of the chat, so those of an earlier visit have to go here.
    view->mVoiceRoom_ChatMenu.list.Clear(false);
    view->mVoiceRoom_InputMenu.Open();
    LoadInfo();
    // All sit there when the room comes into sight.
    constexpr double Moment = 1;
    // The copied panel is asked first, so that a screen destroyed in the meantime ends the wait
    // before the view is touched.
    engine::keepPicture([this, panel = gameObject] { return !panel || view->mVoiceRoom_MicrophoneMenu.isComplete(); },
                        Moment);
}

void VoiceRoomCtrl::Close() {
    ScreenCtrl::Close();
    // The connection and the part are given up before the view is tested, so this happens even
    // when the screen has no view. Only the menus, and the word to the list of rooms, depend on
    // it.
    SDK::sdk_Zego::LogoutRoom("room");
    room().Clear();
    if (!view) return;
    view->mPlayerInfoMenu.Close();
    view->mVoiceRoom_ChatMenu.list.Clear(false);
    view->mVoiceRoom_BroadCastMenu.list.Clear();
    view->mVoiceRoom_GameGift.Clear();
    view->mVoiceRoom_MicrophoneMenu.Clear();
    view->mVoiceRoom_InputMenu.Close();
    Manager::UIManager::Instance().OnMessage<VoiceChatCtrl>(VoiceChatCtrl::CameBack);
}

void VoiceRoomCtrl::Destroy() {
    // The menus were built on the nodes of this screen, so they go before the base does its part.
    // From here on OnMessage and OnPartEvent return at once. The logout below does not rely on
    // Close having run.
    view.reset();
    ScreenCtrl::Destroy();
    SDK::sdk_Zego::LogoutRoom("room");
}

void VoiceRoomCtrl::Escape() {
    view->mConfimMenu.Open();
}

// --- the room --------------------------------------------------------------------------------------------------------

void VoiceRoomCtrl::LoadInfo() {
    // What it asks may be about somebody who is gone.
    view->mConfimMenu.Close();
    // From here on everything is filled from the part, and it may happen several times in one
    // visit, as each Checked message leads here. So the steps replace what is shown instead of
    // adding to it. Both callers have made sure that roomInfo is there.
    showBackground();
    child("btn_map").setActive(room().isOwner(UserPart::Uid));
    showTitle();
    showMemberCount();
    view->mVoiceRoom_MicrophoneMenu.LoadList();
    view->mVoiceRoom_PlayerListMenu.LoadPlayerList();
    view->mVoiceRoom_BroadCastMenu.list.Clear();
    view->mVoiceRoom_MapMenu.LoadMapList();
    view->mVoiceRoom_RankingListMenu.readMissing();
}

/// Its plate grows with it, as far as the buttons beside it leave room.
void VoiceRoomCtrl::showTitle() {
    // The full title is measured first and limited only after its node has the final width. A
    // title of 150 gets 204 and a plate of 272, one of 250 keeps its width and gets 318, and one
    // of 500 is held at 340 with a plate of 408.
    constexpr float Shortest = 204, Longest = 340, Around = 68;
    Text& title = control<Text>("title");
    title.setText(room().roomInfo->title());
    const float width = std::clamp(title.preferredWidth(std::string(title.text())), Shortest, Longest);
    title.node().setSize({width, title.node().size().y});
    Util_Text::LimitWidth(title);
    child("title_bg").setSize({width + Around, child("title_bg").size().y});
}

void VoiceRoomCtrl::showBackground() {
    // The map comes from roomInfo even after MapChanged, whose own number only marks the choice in
    // the map menu. The part must therefore have changed roomInfo before it sends that message.
    const int map = room().roomInfo->map_id();
    SpriteManager::GetRoomBg(map, control<Image>("bg"));
    SpriteManager::GetRoomBg(map, view->mVoiceRoom_RankingListMenu.img_bg());
}

void VoiceRoomCtrl::showMemberCount() {
    // This counts the part's own list, so after somebody comes or goes the number is right only if
    // the part changed its list before it told of it.
    control<Text>("btn_playerlist/number/Text").setText(std::to_string(room().GetUserList().size()));
}

void VoiceRoomCtrl::OnMessage(int msgId, const engine::Data& msg) {
    // A closed screen still has its view, so both have to be asked.
    if (!view || !isOpen) return;
    // The check may find that the room is gone; this has to come before LoadInfo, which would read
    // the missing roomInfo.
    if (msgId == VoiceChatPart::Checked && !room().roomInfo) return Close();
    // Both are looked for whatever the message is and stay empty when it carries something else,
    // so only the cases that expect them may look inside.
    const auto seat = msg.object<Proto::SysClassifyGameNty::SpeakerNty>();
    const auto gift = msg.object<Proto::SysClassifySocialNty::GiftNty>();
    const auto chat = [this](const std::string& event, const engine::Data& data) { ChatMenuList(event, data); };
    switch (msgId) {
        case VoiceChatPart::Checked:
            return LoadInfo();
        case VoiceChatPart::ChatLine:
            return view->mVoiceRoom_ChatMenu.AddChat(msg.object<VoiceChatText>(), chat);
        case VoiceChatPart::PieceAsked:
            return view->mVoiceRoom_ChatMenu.AddGift(msg.object<GiftChatText>(), chat);
        case VoiceChatPart::PieceGiven: {
            const auto given = msg.object<InfoChatText>();
            // The given piece appears as a line of its own, and then the row that asked for it,
            // known by the same seqId, is told that it is settled.
            view->mVoiceRoom_ChatMenu.AddInfo(given);
            return view->mVoiceRoom_ChatMenu.list.SendMsgToItem("gift", given->seqId, true);
        }
        case VoiceChatPart::SeatTaken:
        case VoiceChatPart::SeatLeft:
            return changeSeat(seat->speaker_id(), seat->speaker_seat(), msgId == VoiceChatPart::SeatTaken);
        case VoiceChatPart::MemberJoined:
        case VoiceChatPart::MembersRead:
            return memberCame(uidIn(msg), msgId == VoiceChatPart::MemberJoined);
        case VoiceChatPart::MemberLeft:
            return memberWent(uidIn(msg));
        case VoiceChatPart::GiftGiven:
            return PlayGift(gift->from_uid(), gift->to_uid(), static_cast<int>(gift->gift_id()));
        case VoiceChatPart::MapChanged:
            showBackground();
            return view->mVoiceRoom_MapMenu.select(static_cast<int>(uidIn(msg)));
        default:
            return;
    }
}

void VoiceRoomCtrl::changeSeat(std::int64_t uid, int seat, bool taken) {
    // From his old place, if he had one, to the new one.
    view->mVoiceRoom_MicrophoneMenu.ToItemEvent("down", uid);
    // Someone who only gets up is done with the "down" above. Someone who sits down on the
    // server's seat 2 appears at place 3 of the list, because the owner's place counts here.
    if (taken)
        view->mVoiceRoom_MicrophoneMenu.ToItemEvent(
            "up", std::make_shared<VoiceChatPart::SpeakerInfo>(VoiceChatPart::SpeakerInfo{uid, seat + 1}));
    using Change = VoiceRoom_GiftMenu::Change;
    view->mVoiceRoom_GiftMenu.RefreshPlayer(uid, taken ? Change::SatDown : Change::GotUp);
    view->mVoiceRoom_GiftMenu.playerlist.ToItemEvent("point", uid);
    view->mVoiceRoom_PlayerListMenu.list.ToItemEvent("point", uid);
}

void VoiceRoomCtrl::memberCame(std::int64_t uid, bool alone) {
    view->mVoiceRoom_GiftMenu.RefreshPlayer(uid, VoiceRoom_GiftMenu::Change::Joined);
    // One newcomer is added as a single row; when the members were read as a whole, the list is
    // built again.
    alone ? view->mVoiceRoom_PlayerListMenu.AddUser(uid) : view->mVoiceRoom_PlayerListMenu.LoadPlayerList();
    showMemberCount();
}

void VoiceRoomCtrl::memberWent(std::int64_t uid) {
    view->mVoiceRoom_GiftMenu.RefreshPlayer(uid, VoiceRoom_GiftMenu::Change::Left);
    view->mPlayerInfoMenu.CloseUI(uid);
    view->mVoiceRoom_PlayerListMenu.LoadPlayerList();
    showMemberCount();
}

void VoiceRoomCtrl::OpenKickPanel(std::int64_t uid) {
    // The owner cannot be put out of his own room, so for his uid no question opens. With a uid
    // the menu asks about that player, without one about leaving.
    if (!room().isOwner(uid)) view->mConfimMenu.Open(uid);
}

void VoiceRoomCtrl::OnPartEvent(PartEvent e, const engine::Data& data) {
    if (!view) return;
    // The content decides before the name of the event does: an entry of a friend or an account
    // record goes to the rows and the open sheet. Without either, CHANGE_PACKAGE concerns the
    // backpack, and the rest, such as CHANGE_COIN, only the costs in the gift menu.
    const auto entry = data.object<SocialPart::FriendInfo>();
    const auto player = data.object<Userinfo::GetAccountInfoResponse>();
    if (entry) {
        view->mVoiceRoom_PlayerListMenu.list.ToItemEvent("updata", entry);
        view->mPlayerInfoMenu.Updata(*entry);
    } else if (player) {
        view->mVoiceRoom_PlayerListMenu.list.ToItemEvent("player", player);
        view->mPlayerInfoMenu.Updata(*player);
    } else if (e == PartEvent::CHANGE_PACKAGE) {
        view->mVoiceRoom_InputMenu.LoadPropFrame();
        view->mVoiceRoom_ChatMenu.list.SendMsgToItem("updata", {}, true);
    } else {
        view->mVoiceRoom_GiftMenu.UpdataCost();
    }
}

// --- gifts -----------------------------------------------------------------------------------------------------------

void VoiceRoomCtrl::sendGift(int gift) {
    // The player may choose somebody else before it is given.
    const std::int64_t uid = view->mVoiceRoom_GiftMenu.uid;
    // Nobody is chosen yet.
    if (uid <= 0) return;
    room().SendGift(uid, gift, [this, uid, gift, panel = gameObject](bool given) {
        // PlayGift settles the gift itself, so just one of these two lines may do it, or it would
        // be counted twice. A gift that was refused changes nothing here.
        if (given && panel) return PlayGift(UserPart::Uid, uid, gift);
        // It is paid, whether or not he still looks.
        if (given) GiftPart::settle(UserPart::Uid, uid, gift, 1);
    });
}

void VoiceRoomCtrl::PlayGift(std::int64_t from, std::int64_t to, int gift_id) {
    // Settling comes first, and a gift that cannot be settled is neither announced nor thrown.
    if (!GiftPart::settle(from, to, gift_id, 1)) return;
    view->mVoiceRoom_BroadCastMenu.LoadItem(from, to, gift_id);
    const auto sender = view->mVoiceRoom_MicrophoneMenu.GetAvatar(from);
    const auto receiver = view->mVoiceRoom_MicrophoneMenu.GetAvatar(to);
    // The gift flies to an avatar among the microphones, so without a receiver there it is only
    // announced. The sender may be missing, and then the flight gets no starting node.
    if (!receiver) return Loger::Error("to id error:" + std::to_string(to));
    view->mVoiceRoom_GameGift.PlayGift(gift_id, sender ? &sender->node() : nullptr, receiver->node(), {});
}

void VoiceRoomCtrl::ChatMenuList(const std::string& event, const engine::Data& data) {
    if (event == "data") UserInfoCtrl::showPlayer(uidIn(data));
    const auto request = data.object<GiftChatText>();
    if (event != "gift" || !request) return;
    // The answer may come after the screen has gone, so the panel is asked first. The seqId is
    // copied to find the row again, whatever has been added to the chat since.
    const auto past = [this, seqId = request->seqId, panel = gameObject] {
        if (panel) view->mVoiceRoom_ChatMenu.list.SendMsgToItem("gift", seqId, true);
    };
    room().SendPropfragment(request->seqId, request->uid, request->giftid, past);
}

}  // namespace HotFixProject::Controller
