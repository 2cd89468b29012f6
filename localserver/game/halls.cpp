/*
 * Keeps the open rooms, their members and the countdown to the next match in rooms for two.
 * Joining, getting ready and being taken out all pass through schedule, which sets or clears the
 * start time; tick later compares it with the server's seconds and hands the two players to the
 * matches. A departure is announced while the member is still listed, and only then is he removed.
 * An owner who leaves closes the room, so a Hall reference must not be used after leave.
 */
#include "localserver/game/halls.h"

#include <algorithm>

#include "localserver/base/voices.h"
#include "localserver/game/matches.h"
#include "localserver/players/accounts.h"
#include "localserver/players/items.h"
#include "localserver/players/notices.h"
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
    // The pointer leads into the vector, so it holds only until a member is added or erased.
    return member == members.end() ? nullptr : &*member;
}

bool Hall::isFull() const {
    return members.size() >= (forTwo() ? 2 : most_listeners);
}

Hall& Halls::open(std::int64_t owner, Common::GamePlayType type, Common::GameRoomMode mode, const std::string& title) {
    Hall& hall = halls_.emplace_back();
    hall.info.set_room_id(std::to_string(world_.newRoomId()));
    hall.info.set_owner_id(owner);
    hall.info.set_game_play_type(type);
    hall.info.set_game_room_mode(mode);
    hall.info.set_title(title);
    if (const auto card = cardOf(world_, owner)) hall.info.set_cover(card->avatar());
    // Comes after the info is filled in: join needs the room's id and type for its messages and
    // the countdown.
    join(hall, owner);
    return hall;
}

Hall* Halls::of(std::int64_t uid) {
    const auto hall = std::ranges::find_if(halls_, [&](Hall& one) { return one.find(uid) != nullptr; });
    return hall == halls_.end() ? nullptr : &*hall;
}

Hall* Halls::find(const std::string& room_id) {
    const auto hall = std::ranges::find_if(halls_, [&](const Hall& one) { return one.info.room_id() == room_id; });
    return hall == halls_.end() ? nullptr : &*hall;
}

std::vector<GameHallCommon::HallRoomInfo> Halls::list(Common::GamePlayType type) const {
    std::vector<GameHallCommon::HallRoomInfo> rooms;
    for (const Hall& hall : halls_)
        if (hall.info.game_play_type() == type) rooms.push_back(hall.info);
    return rooms;
}

bool Halls::duels(std::int64_t uid) const {
    return std::ranges::any_of(halls_, [&](const Hall& hall) { return hall.forTwo() && hall.find(uid); });
}

bool Halls::countsDown(std::int64_t uid) const {
    return std::ranges::any_of(halls_, [&](const Hall& hall) { return hall.starts != 0 && hall.find(uid); });
}

void Halls::join(Hall& hall, std::int64_t uid) {
    // A newcomer counts as ready at once, so in a room for two the second to join starts the
    // countdown if the first is still ready.
    hall.members.push_back({uid, true, world_.clock()});
    hall.info.set_count(static_cast<std::int64_t>(hall.members.size()));
    schedule(hall);
    if (isRobot(uid)) world_.voices->seat(hall.info.room_id(), uid, cardOf(world_, uid).value().nick_name());
    tell(hall, uid, GncGameUserJoinRoom);
    notifyOthers(hall, uid, GncGameUserRejoinRoom, describe(hall.members.back(), 0));
}

void Halls::leave(Hall& hall, std::int64_t uid) {
    const HallMember* member = hall.find(uid);
    if (!member) return;
    if (uid != hall.info.owner_id()) {
        tell(hall, uid, GncGameUserLeaveRoom);
        notifyOthers(hall, uid, GncGameUserLeaveRoom, describe(*member, 0));
        return forget(hall, uid);
    }
    RoomReleaseNty release;
    release.set_room_id(hall.info.room_id());
    release.set_owner_id(uid);
    // The release goes out while the member list still stands, since notifyOthers walks it; the
    // last step destroys the hall itself.
    tell(hall, uid, GncGameHallReleaseNty, release);
    notifyOthers(hall, uid, GncGameHallReleaseNty, release);
    for (const HallMember& each : hall.members) world_.voices->remove(hall.info.room_id(), each.uid);
    halls_.remove_if([&](const Hall& other) { return &other == &hall; });
}

// Both need an account card, and uid must be in the room, as the result of find is dereferenced.
// The channel message names the kicker as the one it is about, while the socket message skips the
// kicked member.
void Halls::kick(Hall& hall, std::int64_t by, std::int64_t uid) {
    KickNty kick;
    kick.set_room_id(hall.info.room_id());
    kick.set_from_uid(by);
    kick.set_from_name(cardOf(world_, by).value().nick_name());
    kick.set_to_uid(uid);
    kick.set_to_name(cardOf(world_, uid).value().nick_name());
    tell(hall, by, GncGameKickNty, kick);
    notifyOthers(hall, uid, GncGameUserLeaveRoom, describe(*hall.find(uid), 0));
    forget(hall, uid);
}

void Halls::forget(Hall& hall, std::int64_t uid) {
    std::erase_if(hall.members, [&](const HallMember& member) { return member.uid == uid; });
    // Zero marks an empty seat. The array isn't closed up, so the other speakers keep their
    // places: 5, 7, 9 without 7 becomes 5, 0, 9.
    std::ranges::replace(hall.speakers, uid, 0);
    hall.info.set_count(static_cast<std::int64_t>(hall.members.size()));
    schedule(hall);
    world_.voices->remove(hall.info.room_id(), uid);
}

void Halls::makeReady(Hall& hall, std::int64_t uid) {
    HallMember* member = hall.find(uid);
    if (!member) return;
    member->ready = true;
    schedule(hall);
    // He as well: only now does he learn when the match starts.
    for (const HallMember& each : hall.members)
        notifyGame(world_, each.uid, GncGameUserRejoinRoom, describe(*member, 0));
}

// Works out the start anew on every call: with both ready at second 1000 the match is due at 1010,
// and another makeReady at 1004 moves it to 1014. Voice rooms stay at 0.
void Halls::schedule(Hall& hall) {
    const bool complete =
        hall.forTwo() && hall.members.size() == 2 && std::ranges::all_of(hall.members, &HallMember::ready);
    hall.starts = complete ? world_.seconds() + before_match : 0;
    if (complete)
        for (const HallMember& member : hall.members) counting(member.uid);
}

void Halls::tick() {
    startMatches();
    letAbsentOnesGo();
    guests.tick();
    // A request that expired at second 1000 is kept through second 87400.
    std::erase_if(piece_requests, [&](const PieceRequest& request) {
        return request.expires + 24 * 3600 < world_.seconds();  // until then it is told apart from an unknown one
    });
}

void Halls::startMatches() {
    const auto plays = [&](const HallMember& member) { return world_.matches->sessionOf(member.uid) != nullptr; };
    for (Hall& hall : halls_) {
        // If one of the two still plays elsewhere, starts is kept and the room is tried again on
        // the next tick.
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
    // Collected first, because leave erases members and even rooms, which would break the loops
    // that walk them.
    std::vector<std::int64_t> gone;
    const std::int64_t now = world_.clock();
    for (Hall& hall : halls_)
        for (HallMember& member : hall.members) {
            if (isRobot(member.uid) || world_.connected(member.uid)) member.seen = now;
            // Exactly 300000 ms is still allowed. Robots and connected players were just set to
            // now, so their difference is 0.
            if (now - member.seen > longest_away) gone.push_back(member.uid);
        }
    // The room is looked up anew: an owner earlier in the list may have closed it, and then there
    // is nothing to leave.
    for (const std::int64_t uid : gone)
        if (Hall* hall = of(uid)) leave(*hall, uid);
}

void Halls::tell(const Hall& hall, std::int64_t uid, int classify, const google::protobuf::Message& content) {
    tellRoom(world_, hall.info.room_id(), uid, Proto::SysNotify::GameNty, classify, content);
}

void Halls::notifyOthers(const Hall& hall, std::int64_t uid, int classify, const google::protobuf::Message& content) {
    if (!hall.forTwo()) return;
    for (const HallMember& member : hall.members)
        if (member.uid != uid) notifyGame(world_, member.uid, classify, content);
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
