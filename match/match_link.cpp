/*
 * Answers what a running match asks of the client around it, mostly by handing the question to
 * MatchPart, NetworkManager or AppLink. The room session in MatchPart is the shared state:
 * entering and leaving a room send it along while it is there, and match_over or leave drops it.
 * Here locked is false for every id, and a used prop is followed by entering the room again.
 */
#include "match/match_link.h"

#include <utility>

#include "account/user_part.h"
#include "board/session/game_part.h"
#include "core/app_link.h"
#include "core/data_manager.h"
#include "match/match_part.h"
#include "match/result_screen.h"
#include "net/grpc_client_thread.h"
#include "net/network_manager.h"

using HotFixProject::Manager::NetworkManager;

std::int64_t MatchLink::Uid() const {
    return UserPart::Uid;
}

bool MatchLink::locked(int) const {
    return false;
}

// No row for the kind gives nullopt, so the caller can tell a missing price from a price of 0.
std::optional<int> MatchLink::prop_cost(GameCommon::PropsKind kind) const {
    const auto prop = DataManager::GetConfig<Config::data_01_Prop>(kind, false);
    return prop ? std::optional(prop->engine) : std::nullopt;
}

// --- the room --------------------------------------------------------------------------------------------------------

bool MatchLink::has_room() const {
    return MatchPart::ins().roomSes != nullptr;
}

void MatchLink::enter_room(std::function<void(const Room::EnterRoomRsp& reply)> finish) {
    MatchPart::ins().CheckLeaveGame();
    const auto request = std::make_shared<Room::EnterRoomReq>();
    if (has_room()) *request->mutable_room_session() = *MatchPart::ins().roomSes;
    using Reply = Room::EnterRoomRsp;
    // finish is captured by value, because the reply comes after enter_room has returned. Without
    // a reply it is not called.
    NetworkManager::SendMessage<Reply>(Common::KRoomEnterReq, request, [finish](const std::shared_ptr<Reply>& reply) {
        if (reply) finish(*reply);
    });
}

void MatchLink::exit_room() {
    const auto request = std::make_shared<Room::ExitRoomReq>();
    if (has_room()) *request->mutable_room_session() = *MatchPart::ins().roomSes;
    NetworkManager::SendMessage(Common::KRoomExitReq, request);
}

void MatchLink::SendGameMsg(GameCommon::Match3SEL command, const google::protobuf::Message& message) {
    // The caller keeps its message, while sending takes a shared one: New makes an empty object of
    // the same concrete type, and CopyFrom fills it.
    const std::shared_ptr<google::protobuf::Message> copy(message.New());
    copy->CopyFrom(message);
    NetworkManager::SendGameMsg(command, copy);
}

// --- coming and going ------------------------------------------------------------------------------------------------

void MatchLink::entering() {
    AppLink::instance().loading(true);
}

void MatchLink::entered() {
    AppLink::instance().loading(false);
}

void MatchLink::refused() {
    leave();
}

bool MatchLink::take_new_match() {
    // Reads and resets in one go: once isMatch has been set, the first call gives true and a
    // second one false.
    return std::exchange(MatchPart::ins().isMatch, false);
}

void MatchLink::match_over() {
    MatchPart::ins().roomSes = nullptr;
}

void MatchLink::show_result(const VexMatch3::GameOverRsp& result) {
    showResult(result, leave);
}

void MatchLink::leave() {
    GamePart::ClearGame();
    MatchPart::ins().roomSes = nullptr;
    AppLink::instance().openLobby(false);
}

/// This client can't show a prop, so it takes over the board that one has left.
void MatchLink::prop_reply(const VexMatch3::UsePropsRsp&) {
    GamePart::EnterRoom();
}

void MatchLink::hide_hint() {
    if (GuidePart::Ctrl) GuidePart::Ctrl->Close();
}

void MatchLink::run_in_background(std::function<void()> job) {
    GrpcClientThread::instance().doOnce(std::move(job));
}
