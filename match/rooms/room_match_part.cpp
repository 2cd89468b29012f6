/*
 * Keeps the member list of a ranked or coin match room and shows it in the panel for two or for
 * four players. RoomPart's events drive it: a join, or somebody else's leaving, asks for the
 * members again, while the end of the room or the player's own leaving drops the list and closes
 * the panels. Each answer replaces RoomData as a whole, and show reads it from there.
 */
#include "match/rooms/room_match_part.h"

#include <string>

#include "account/user_part.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "match/rooms/room_part.h"
#include "match/search/match_part.h"
#include "match/search/matching_ctrl.h"
#include "ui/panels/ui_manager.h"

namespace {

using Members = GameHallCommon::NormalMatchRoomData;

bool inMatchRoom() {
    const auto type = RoomPart::ins().RoomType();
    return type == Common::GptIntegral || type == Common::GptCoin;
}

/// None for a refusal as well.
std::shared_ptr<const Members> membersOf(const std::shared_ptr<GameHall::GetRoomDataResp>& reply) {
    if (!reply || reply->rsp_head().code() != 0 || !reply->room_data().has_normal_match()) return nullptr;
    // Shares ownership with the reply but points at the members inside it, so nothing is copied
    // and the whole reply lives as long as the list is held.
    return {reply, &reply->room_data().normal_match()};
}

}  // namespace

RoomMatchPart& RoomMatchPart::ins() {
    static RoomMatchPart part;
    return part;
}

RoomMatchPart::RoomMatchPart() {
    RoomPart& room = RoomPart::ins();
    heard_.push_back(room.EventListener(RoomPart::RoomRelease, [this](const std::string&, const RoomPart::Message&) {
        // RoomPart raises this event before it forgets the room, so the type can still be read
        // here.
        if (inMatchRoom()) RoomRelease();
    }));
    heard_.push_back(room.EventListener(RoomPart::UserJoinRoom, [this](const std::string&, const RoomPart::Message&) {
        if (inMatchRoom()) readMembers();
    }));
    heard_.push_back(
        room.EventListener(RoomPart::UserLeaveRoom, [this](const std::string& uid, const RoomPart::Message&) {
            if (!inMatchRoom()) return;
            uid == std::to_string(UserPart::Uid) ? RoomRelease() : readMembers();
        }));
}

void RoomMatchPart::CheckInRoom(std::function<void(bool)> finish) {
    if (!inMatchRoom()) return finish(false);
    RoomPart::ins().GetRoomData([this, finish = std::move(finish)](const auto& reply) {
        RoomData = membersOf(reply);
        if (RoomData)
            Loger::Debug(AUtils::PrintInfo(*RoomData));
        else
            RoomRelease();
        finish(RoomData != nullptr);
    });
}

void RoomMatchPart::readMembers() {
    RoomPart::ins().GetRoomData([this](const auto& reply) {
        RoomData = membersOf(reply);
        show(false);
    });
}

void RoomMatchPart::RefreshRoom() {
    if (inMatchRoom()) show(true);
}

void RoomMatchPart::show(bool open) {
    // Without a list, as after a refusal or when the room was left before the answer came, the
    // panels close.
    if (!RoomData) return RoomRelease();
    using HotFixProject::Controller::MatchingCtrl;
    using HotFixProject::Manager::UIManager;
    const auto mode = RoomPart::ins().info().game_room_mode();
    if (mode != Common::GrmTwoPlayers && mode != Common::GrmFourPlayers) return;
    const char* panel = mode == Common::GrmTwoPlayers ? "Match2Ctrl" : "Match4Ctrl";
    if (open) UIManager::Instance().Open(panel);
    UIManager::Instance().OnMessage(panel, MatchingCtrl::ShowRoom, RoomData);
}

void RoomMatchPart::RoomRelease() {
    RoomData = nullptr;
    MatchPart::closePanels();
}
