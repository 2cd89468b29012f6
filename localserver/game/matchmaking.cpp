/*
 * Groups searching players by the kind of match they want and starts a group when its seats are
 * full or its wait is over. ask and cancel change the groups on request, and tick starts those
 * whose time has come, with robots in the empty seats. Nobody is in more than one group, because
 * join takes him out of the old one first. Coins are only checked on joining and are taken when
 * the match starts.
 */
#include "localserver/game/matchmaking.h"

#include <algorithm>

#include "localserver/game/halls.h"
#include "localserver/game/match_rewards.h"
#include "localserver/players/accounts.h"
#include "localserver/players/robots.h"
#include "protocol/match/game_match_common.pb.h"

namespace localserver {
namespace {

/// Milliseconds that somebody waits for people before robots come.
constexpr int shortest_wait = 3000, longest_wait = 6000;

}  // namespace

void Matchmaking::ask(std::int64_t uid, const Frame& request) {
    GameMatchCommon::GameMatchRsp reply;
    reply.mutable_rsp_head()->set_code(join(uid, request));
    // Answered before a full group starts, so the asker's reply is sent ahead of the match result.
    world_.reply(uid, request, Common::KRoomMatchRsp, reply);
    for (auto waiting = waiting_.begin(); waiting != waiting_.end(); ++waiting) {
        if (waiting->players.size() < waiting->kind.seats()) continue;
        start(*waiting);
        waiting_.erase(waiting);
        return;
    }
}

RetCode Matchmaking::join(std::int64_t uid, const Frame& request) {
    GameMatchCommon::GameMatchReq wish;
    if (!wish.ParseFromString(request.body)) return CommonRsp::RequestReject;
    if (matches_.sessionOf(uid) || world_.halls->countsDown(uid)) return CommonRsp::CommonErrorUserInGame;
    const bool coins = wish.game_play_type() == Common::GptCoin;
    // gear is ignored outside coin matches; otherwise a stray value would split players who want
    // the same kind.
    const MatchKind kind{wish.game_room_mode(), wish.game_play_type(), coins ? wish.gear() : 0};
    if (kind.mode != Common::GrmTwoPlayers && kind.mode != Common::GrmFourPlayers) return CommonRsp::RequestReject;
    if (kind.type != Common::GptIntegral && !coins) return CommonRsp::RequestReject;
    if (coins) {
        if (prizeOf(world_, kind.bet) == 0) return CommonRsp::RequestReject;
        if (userOf(world_, uid).value().extend_info().balance_status().user_coin() < kind.bet)
            return CommonRsp::CommonErrorNotEnoughMoney;
    }

    // Only now, so that a refused wish leaves his earlier search alone.
    leave(uid);
    auto waiting = std::ranges::find(waiting_, kind, &Waiting::kind);
    if (waiting == waiting_.end()) {
        const std::int64_t patience = world_.draw(shortest_wait, longest_wait);
        // The first to wait sets the time for the group: with a deadline of 14000 somebody who
        // joins at 13000 has 1000 ms left.
        waiting = waiting_.insert(waiting_.end(), {kind, {}, world_.clock() + patience});
    }
    waiting->players.push_back(uid);
    return CommonRsp::Success;
}

bool Matchmaking::leave(std::int64_t uid) {
    size_t gone = 0;
    for (Waiting& waiting : waiting_) gone += std::erase(waiting.players, uid);
    // An empty group must not linger, or the next to come would inherit its old deadline.
    std::erase_if(waiting_, [](const Waiting& waiting) { return waiting.players.empty(); });
    return gone > 0;
}

void Matchmaking::cancel(std::int64_t uid, const Frame& request) {
    GameMatchCommon::GameUnmatchRsp reply;
    reply.set_uid(uid);
    reply.mutable_rsp_head()->set_code(leave(uid) ? CommonRsp::Success : CommonRsp::CommonErrorNotInRoom);
    world_.reply(uid, request, Common::KRoomUnmatchRsp, reply);
}

void Matchmaking::tick() {
    std::erase_if(waiting_, [&](const Waiting& waiting) {
        if (world_.clock() < waiting.robots_come) return false;
        start(waiting);
        return true;
    });
}

void Matchmaking::start(const Waiting& waiting) {
    std::vector<std::int64_t> players = waiting.players;
    const int bet = waiting.kind.bet;
    // Connection is checked first, so nobody who has gone pays a stake. Of three waiting for four
    // seats, one gone leaves two, and two robots fill up.
    std::erase_if(
        players, [&](std::int64_t uid) { return !world_.connected(uid) || (bet > 0 && !takeStake(world_, uid, bet)); });
    if (players.empty()) return;
    const size_t missing = waiting.kind.seats() - players.size();
    std::ranges::copy(drawRobots(world_, missing, players), std::back_inserter(players));
    std::ranges::shuffle(players, world_.random);  // who sits where, and with whom, is chance
    matches_.start(players, waiting.kind);
}

}  // namespace localserver
