#include "localserver/game/halls.h"

#include <algorithm>

#include "localserver/game/matches.h"
#include "localserver/players/accounts.h"
#include "localserver/players/items.h"
#include "localserver/players/robots.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"

namespace localserver {
namespace {

using namespace Proto::SysClassifyGameNty;

constexpr int before_match = 10;         // seconds to choose a prop
constexpr int longest_away = 5 * 60000;  // in milliseconds
constexpr std::size_t most_listeners = 100;

}  // namespace

HallMember* Hall::find(std::int64_t uid) {
    const auto member = std::ranges::find(members, uid, &HallMember::uid);
    return member == members.end() ? nullptr : &*member;
}

bool Hall::isFull() const {
    return members.size() >= (info.game_play_type() == Common::GptChat ? most_listeners : 2);
}

Hall& Halls::open(std::int64_t owner, Common::GamePlayType type, Common::GameRoomMode mode, const std::string& title) {
    Hall& hall = halls_.emplace_back();
    last_id_ = std::max(last_id_ + 1, world_.clock());  // stays new after a restart
    hall.info.set_room_id(std::to_string(last_id_));
    hall.info.set_owner_id(owner);
    hall.info.set_game_play_type(type);
    hall.info.set_game_room_mode(mode);
    hall.info.set_title(title);
    if (const auto card = cardOf(world_, owner)) hall.info.set_cover(card->avatar());
    join(hall, owner);
    return hall;
}

Hall* Halls::of(std::int64_t uid) {
    const auto hall = std::ranges::find_if(halls_, [&](Hall& hall) { return hall.find(uid) != nullptr; });
    return hall == halls_.end() ? nullptr : &*hall;
}

Hall* Halls::find(const std::string& room_id) {
    const auto hall = std::ranges::find_if(halls_, [&](const Hall& hall) { return hall.info.room_id() == room_id; });
    return hall == halls_.end() ? nullptr : &*hall;
}

std::vector<GameHallCommon::HallRoomInfo> Halls::list(Common::GamePlayType type) const {
    std::vector<GameHallCommon::HallRoomInfo> rooms;
    for (const Hall& hall : halls_)
        if (hall.info.game_play_type() == type) rooms.push_back(hall.info);
    return rooms;
}

void Halls::join(Hall& hall, std::int64_t uid) {
    hall.members.push_back({uid, true, world_.clock()});
    hall.info.set_count(static_cast<std::int64_t>(hall.members.size()));
    schedule(hall);
    for (const HallMember& member : hall.members)
        if (member.uid != uid) notifyGame(world_, member.uid, GncGameUserRejoinRoom, describe(hall.members.back(), 0));
}

void Halls::leave(Hall& hall, std::int64_t uid) {
    HallMember* member = hall.find(uid);
    if (!member) return;
    const GameHallCommon::RoomUserInfo gone = describe(*member, 0);
    std::erase_if(hall.members, [&](const HallMember& member) { return member.uid == uid; });
    std::ranges::replace(hall.speakers, uid, 0);
    hall.info.set_count(static_cast<std::int64_t>(hall.members.size()));
    schedule(hall);
    if (uid != hall.info.owner_id()) return notify(hall, GncGameUserLeaveRoom, gone);
    RoomReleaseNty release;
    release.set_room_id(hall.info.room_id());
    release.set_owner_id(uid);
    notify(hall, GncGameHallReleaseNty, release);
    halls_.remove_if([&](const Hall& other) { return &other == &hall; });
}

void Halls::makeReady(Hall& hall, std::int64_t uid) {
    HallMember* member = hall.find(uid);
    if (!member) return;
    member->ready = true;
    schedule(hall);
    // He as well: only now does he learn when the match starts.
    notify(hall, GncGameUserRejoinRoom, describe(*member, 0));
}

void Halls::schedule(Hall& hall) {
    const bool complete = hall.info.game_play_type() == Common::GptInvitation && hall.members.size() == 2 &&
                          std::ranges::all_of(hall.members, &HallMember::ready);
    hall.starts = complete ? world_.seconds() + before_match : 0;
}

void Halls::tick() {
    startMatches();
    letAbsentOnesGo();
    guests.tick();
    std::erase_if(piece_requests, [&](const PieceRequest& request) {
        return request.expires + 24 * 3600 < world_.seconds();  // until then it is told apart from an unknown one
    });
}

void Halls::startMatches() {
    const auto plays = [&](const HallMember& member) { return world_.matches->sessionOf(member.uid) != nullptr; };
    for (Hall& hall : halls_) {
        if (hall.starts == 0 || world_.seconds() < hall.starts || std::ranges::any_of(hall.members, plays)) continue;
        std::vector<std::int64_t> players;
        for (HallMember& member : hall.members) {
            member.ready = false;
            players.push_back(member.uid);
        }
        hall.starts = 0;
        world_.matches->start(players, {Common::GrmTwoPlayers, Common::GptInvitation});
    }
}

void Halls::letAbsentOnesGo() {
    std::vector<std::int64_t> gone;
    for (Hall& hall : halls_)
        for (HallMember& member : hall.members) {
            if (isRobot(member.uid) || world_.connected(member.uid)) member.seen = world_.clock();
            if (world_.clock() - member.seen > longest_away) gone.push_back(member.uid);
        }
    for (const std::int64_t uid : gone)
        if (Hall* hall = of(uid)) leave(*hall, uid);
}

void Halls::notify(const Hall& hall, int classify, const google::protobuf::Message& content) {
    for (const HallMember& member : hall.members) notifyGame(world_, member.uid, classify, content);
}

GameHallCommon::RoomUserInfo Halls::describe(const HallMember& member, int seat) const {
    GameHallCommon::RoomUserInfo info;
    *info.mutable_user_basic_info() = cardOf(world_, member.uid).value();
    info.set_seat(seat);
    info.set_is_ready(member.ready);
    info.set_props(static_cast<GameCommon::PropsKind>(matchPropOf(world_, member.uid)));
    return info;
}

}  // namespace localserver
