/*
 * Runs the matches in progress, each in a room that owns its Match. start seats the players,
 * builds the match and tells everybody; from then on socket requests find their room through
 * roomOf, and the match answers through the callbacks from hostOf, which add the session, pay
 * gifts and book rewards. tick advances the matches and then drops the finished rooms, while
 * last_rooms_ still remembers where a player was last.
 */
#include "localserver/game/matches.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "localserver/game/match_rewards.h"
#include "localserver/players/accounts.h"
#include "localserver/players/friends.h"
#include "localserver/players/items.h"
#include "localserver/players/notices.h"
#include "localserver/players/robots.h"
#include "localserver/players/tiers.h"
#include "protocol/match/game_match_common.pb.h"
#include "protocol/match/room.pb.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "protocol/socket/sys_notify.pb.h"

namespace localserver {
namespace {

constexpr int first_broadcast = GameCommon::MsGameStartBrd;

MatchPlayer seatOf(World& world, std::int64_t uid, const std::function<int(std::int64_t)>& chargedProp) {
    // With chargedProp set, everybody's prop comes from it, robots' too, and counts as charged;
    // otherwise each brings his own. A prop without a table row costs 0.
    const std::int64_t prop = chargedProp ? chargedProp(uid) : matchPropOf(world, uid);
    const Tables::Json* row = world.tables.row("01_Prop", prop);
    const Common::UserBasicInfo card = cardOf(world, uid).value();
    return {.card = card,
            .prop = static_cast<GameCommon::PropsKind>(prop),
            .prop_cost = row ? row->at("engine").get<int>() : 0,
            .charged = chargedProp != nullptr,
            .robot = isRobot(uid),
            .league = tierOf(world, card.level_info().exp()).at("Segment")};
}

}  // namespace

void notifyGame(World& world, std::int64_t uid, int classify, const google::protobuf::Message& content) {
    notify(world, uid, Proto::SysNotify::GameNty, classify, content);
}

Matches::Matches(World& world) : world_(world) {
    // This object runs no match yet, so a stake note still in the database belongs to one that was
    // never settled.
    returnStakes(world_);
}

void Matches::start(const std::vector<std::int64_t>& players, const MatchKind& kind) {
    // First whatever may fail: a room never stands without its match.
    std::vector<MatchPlayer> seats;
    for (const std::int64_t uid : players) seats.push_back(seatOf(world_, uid, chargedProp));
    rememberOpponents(world_, players);

    // The callbacks keep a reference to this room, so it must not move; a list leaves its elements
    // in place while others come and go.
    Room& room = rooms_.emplace_back();
    room.kind = kind;
    room.players = players;
    room.session.set_room_id(world_.newRoomId());
    room.session.set_game_room_mode(kind.mode);
    room.session.set_game_play_type(kind.type);
    room.session.set_room_svr_instance_id("local");

    const auto seed = static_cast<std::int64_t>(world_.random());
    // Made once kind and session are filled in, as the callbacks read them from the room. It must
    // be set before roomOf is next called, which looks into the match of the rooms it passes.
    room.match = std::make_unique<Match>(seats, seed, hostOf(room));

    GameMatchCommon::GameMatchResult result;
    *result.mutable_room_session() = room.session;
    result.set_matched(true);
    for (const MatchPlayer& seat : seats) {
        GameMatchCommon::GamePlayer& player = *result.add_players();
        *player.mutable_user() = seat.card;
        player.set_props(seat.prop);
        player.set_robot(seat.robot);
    }
    for (const std::int64_t uid : players) {
        // Overwrites the player's previous room and outlives this one, so hasPlayedIn still
        // answers after the match.
        last_rooms_[uid] = room.session.room_id();
        notifyGame(world_, uid, Proto::SysClassifyGameNty::GncMatchResultNty, result);
    }
    log("match " + std::to_string(room.session.room_id()) + " of " + std::to_string(players.size()) +
        " players starts");
}

// The callbacks refer to the room without owning it. That works because the room owns the match
// and stays where it is until the match is destroyed.
MatchHost Matches::hostOf(const Room& room) {
    return {.clock = world_.clock,
            .send =
                [this, &room](std::int64_t uid, const GameCommon::GameSrvMessage& message) {
                    GameCommon::GameSrvMessage envelope = message;
                    *envelope.mutable_room_session() = room.session;
                    // From first_broadcast upwards a command goes out as a notification, below it
                    // as a response.
                    const bool broadcast = message.cmd() >= first_broadcast;
                    world_.push(uid, broadcast ? Common::KRoomSrvNty : Common::KRoomSrvRsp, envelope);
                },
            .reward = [this, &room](VexMatch3::GameOverRsp& result) { rewardMatch(world_, room.kind, result); },
            .pay = [this](std::int64_t uid, const VexMatch3::InGameGameGiftReq& gift) -> std::int32_t {
                return payGift(world_, uid, gift.to_uid(), gift.gift_id(), gift.amount());
            },
            .testers = testers};
}

Matches::Room* Matches::roomOf(std::int64_t uid) {
    // A finished match doesn't count even before tick removes it, so its players are free for a
    // new one at once.
    const auto room = std::ranges::find_if(rooms_, [&](const Room& one) {
        return !one.match->finished() && std::ranges::find(one.players, uid) != one.players.end();
    });
    return room == rooms_.end() ? nullptr : &*room;
}

Matches::Room* Matches::roomOf(std::int64_t uid, const RoomCommon::RoomSession& named) {
    Room* room = roomOf(uid);
    return room && room->session.room_id() == named.room_id() ? room : nullptr;
}

const RoomCommon::RoomSession* Matches::sessionOf(std::int64_t uid) const {
    const Room* room = const_cast<Matches*>(this)->roomOf(uid);
    return room ? &room->session : nullptr;
}

bool Matches::hasPlayedIn(const std::string& room_id, std::int64_t uid) const {
    const auto last = last_rooms_.find(uid);
    // The id arrives as text and is compared as text: a stored 7 matches "7" but not "07".
    return last != last_rooms_.end() && std::to_string(last->second) == room_id;
}

Match* Matches::matchOf(std::int64_t uid) {
    const Room* room = roomOf(uid);
    return room ? room->match.get() : nullptr;
}

void Matches::enter(std::int64_t uid, const Frame& request) {
    ::Room::EnterRoomReq body;
    ::Room::EnterRoomRsp reply;
    Room* room = body.ParseFromString(request.body) ? roomOf(uid, body.room_session()) : nullptr;
    if (!room) {
        reply.mutable_rsp_head()->set_code(CommonRsp::CommonErrorRoomNotExist);
    } else {
        // Touching the head makes it present in the reply, with its code left at the default.
        reply.mutable_rsp_head();
        *reply.mutable_room_session() = room->session;
        reply.set_context(room->match->enter(uid).SerializeAsString());
    }
    world_.reply(uid, request, Common::KRoomEnterRsp, reply);
}

void Matches::exit(std::int64_t uid, const Frame& request) {
    ::Room::ExitRoomReq body;
    ::Room::ExitRoomRsp reply;
    Room* room = body.ParseFromString(request.body) ? roomOf(uid, body.room_session()) : nullptr;
    // The match is asked only when the room was found; its refusal gives OpNotPermitted, a missing
    // room or an unreadable body CommonErrorNotInRoom.
    const bool left = room && room->match->leave(uid);
    reply.mutable_rsp_head()->set_code(left   ? CommonRsp::Success
                                       : room ? CommonRsp::OpNotPermitted
                                              : CommonRsp::CommonErrorNotInRoom);
    world_.reply(uid, request, Common::KRoomExitRsp, reply);
}

void Matches::play(std::int64_t uid, const Frame& request) {
    GameCommon::GameSrvMessage envelope;
    // An unreadable message or an unknown command gets no answer at all.
    if (!envelope.ParseFromString(request.body) || !GameCommon::Match3SEL_IsValid(envelope.cmd())) return;
    if (Room* room = roomOf(uid, envelope.room_session())) return room->match->handle(uid, envelope);
    // Who plays in a match that is over, or in somebody else's, has to look where he is.
    GameCommon::GameSrvMessage refusal;
    // The refusal carries the request's command plus one, so a command 20 is refused with 21.
    refusal.set_cmd(envelope.cmd() + 1);
    refusal.mutable_rsp_head()->set_code(CommonRsp::CommonErrorRoomNotExist);
    *refusal.mutable_room_session() = envelope.room_session();
    world_.push(uid, Common::KRoomSrvRsp, refusal);
}

void Matches::tick() {
    for (Room& room : rooms_) room.match->tick();
    // A second pass, since removing a room destroys its match, which must not happen while that
    // match is still in its own tick.
    rooms_.remove_if([](const Room& room) { return room.match->finished(); });
}

}  // namespace localserver
