/*
 * Connects a running match to the server, the account, the scenes and the voice chat. On the way
 * in, entering may show the loading screen, enter_room asks for the room with the session kept in
 * MatchPart, and entered takes the screen away; seated hands the players to the emote and gift
 * panels. On the way out, match_over reports the end and drops the session, and show_result leads
 * to the lobby. MatchPart's roomSes and isMatch carry the state between these calls.
 */
#include "match/play/client_match_link.h"

#include <utility>

#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "board/session/game_part.h"
#include "core/content/data_manager.h"
#include "core/startup/app_link.h"
#include "engine/scene/background.h"
#include "match/play/gift_part.h"
#include "match/result/result_screen.h"
#include "match/search/match_part.h"
#include "net/socket/network_manager.h"
#include "progress/unlock_part.h"
#include "voice/sdk_zego.h"

using HotFixProject::Manager::NetworkManager;

std::int64_t ClientMatchLink::Uid() const {
    return UserPart::Uid;
}

bool ClientMatchLink::locked(int id) const {
    return UnLockPart::ins().locked(id);
}

std::optional<int> ClientMatchLink::prop_cost(GameCommon::PropsKind kind) const {
    const auto prop = DataManager::GetConfig<Config::data_01_Prop>(kind);
    return prop ? std::optional(prop->engine) : std::nullopt;
}

// --- the room --------------------------------------------------------------------------------------------------------

bool ClientMatchLink::has_room() const {
    return MatchPart::ins().roomSes != nullptr;
}

void ClientMatchLink::enter_room(std::function<void(const Room::EnterRoomRsp& reply)> finish) {
    MatchPart::ins().CheckLeaveGame();
    const auto request = std::make_shared<Room::EnterRoomReq>();
    if (has_room()) *request->mutable_room_session() = *MatchPart::ins().roomSes;
    using Reply = Room::EnterRoomRsp;
    // The room's id is taken as the request leaves and compared when the reply comes: asked in
    // room 7 and now in 8, only the loading screen goes. A missing reply ends the same way.
    NetworkManager::SendMessage<Reply>(Common::KRoomEnterReq, request,
                                       [finish, room = MatchPart::ins().roomId()](const std::shared_ptr<Reply>& reply) {
                                           // A late answer tells of a match that is no longer the player's: nobody
                                           // waits for it any more.
                                           const bool current = reply && room == MatchPart::ins().roomId();
                                           current ? finish(*reply) : AppLink::instance().loading(false);
                                       });
}

void ClientMatchLink::exit_room() {
    const auto request = std::make_shared<Room::ExitRoomReq>();
    if (has_room()) *request->mutable_room_session() = *MatchPart::ins().roomSes;
    NetworkManager::SendMessage(Common::KRoomExitReq, request);
}

void ClientMatchLink::SendGameMsg(GameCommon::Match3SEL command, const google::protobuf::Message& message) {
    const std::shared_ptr<google::protobuf::Message> copy(message.New());
    copy->CopyFrom(message);
    NetworkManager::SendGameMsg(command, copy);
}

// --- coming and going ------------------------------------------------------------------------------------------------

void ClientMatchLink::entering() {
    // Right after the search those who were found are still to be seen.
    if (!MatchPart::ins().isMatch) AppLink::instance().loading(true);
}

void ClientMatchLink::entered() {
    AppLink::instance().loading(false);
}

void ClientMatchLink::refused() {
    AppLink::instance().openLobby(false);
}

void ClientMatchLink::join_voices() {
    // The room's id doubles as the name of the voice room, so that players with the same room id
    // meet in the same one.
    SDK::sdk_Zego::LoginRoom(std::to_string(MatchPart::ins().roomId()), "game");
}

void ClientMatchLink::seated(const std::vector<VexMatch3::PlayerInfo>& list) {
    std::vector<Common::UserBasicInfo> cards;
    for (const VexMatch3::PlayerInfo& player : list) cards.push_back(player.usr_basic_info());
    if (const auto emotes = ChatPart::ins().expressionPanel.lock()) emotes->LoadPlayerInfo(cards);
    if (const auto gifts = GiftPart::ins().giftpanel.lock()) gifts->LoadPlayerInfo(cards);
    // CheckRobot reads GamePart::player_list and not this list, so that one has to be filled by
    // now.
    ChatPart::ins().CheckRobot();
}

bool ClientMatchLink::take_new_match() {
    // Resets the flag as it reads it, so one search counts once. entering looks at the flag too,
    // and sees it only when it is called before this.
    return std::exchange(MatchPart::ins().isMatch, false);
}

namespace {

void reportEnd(const RoomCommon::RoomSession& room) {
    using namespace SDK;
    // The kind of play comes before the size: a coin match of two counts as ForCoins, and only
    // what is neither by invitation nor for coins is told apart by the number of players.
    if (room.game_play_type() == Common::GptInvitation) return AppsFlyer::PlayWithFriendEnd();
    if (room.game_play_type() == Common::GptCoin) return AppsFlyer::GamePlay(AppsFlyer::ForCoins);
    const bool two = room.game_room_mode() == Common::GrmTwoPlayers;
    AppsFlyer::GamePlay(two ? AppsFlyer::TwoPlayers : AppsFlyer::FourPlayers);
}

}  // namespace

void ClientMatchLink::match_over() {
    // Has to come before the reset, as it reads the session. There must be one: the pointer is
    // dereferenced without a test.
    reportEnd(*MatchPart::ins().roomSes);
    MatchPart::ins().roomSes = nullptr;
}

void ClientMatchLink::show_result(const VexMatch3::GameOverRsp& result) {
    showResult(result, AppLink::instance().openLobby);
}

void ClientMatchLink::prop_used(GameCommon::PropsKind) {
    SDK::AppsFlyer::UseProp();
}

void ClientMatchLink::hide_hint() {
    if (GuidePart::Ctrl) GuidePart::Ctrl->Close();
}

void ClientMatchLink::run_in_background(std::function<void()> job) {
    // Not on the thread of the remote calls: a silent server would hold the hint up.
    engine::inBackground([job = std::move(job)]() -> std::function<void()> {
        job();
        return {};
    });
}
