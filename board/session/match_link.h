#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "board/rules/hint.h"
#include "protocol/common/game_common.pb.h"
#include "protocol/match/room.pb.h"
#include "protocol/match/vex_match3.pb.h"

namespace Game {

/// What a running match asks of the rest of the program: the server, the user, and whoever found the match.
class match_link {
  public:
    virtual ~match_link() = default;

    /// The local player.
    virtual std::int64_t Uid() const = 0;
    /// A feature that is not yet open to him, by the id of its lock.
    virtual bool locked(int id) const = 0;
    /// The energy at which a prop can be used; none for an unknown prop.
    virtual std::optional<int> prop_cost(GameCommon::PropsKind kind) const = 0;

    /// The game server's room. Entering answers with the match's whole state.
    virtual bool has_room() const = 0;
    virtual void enter_room(std::function<void(const Room::EnterRoomRsp& reply)> finish) = 0;
    virtual void exit_room() = 0;
    virtual void SendGameMsg(GameCommon::Match3SEL command, const google::protobuf::Message& message) = 0;

    /// The session is about to enter, and has its answer: a loading panel may cover the time between.
    virtual void entering() {}
    virtual void entered() {}
    /// The server refused: back to the lobby.
    virtual void refused() = 0;
    /// The players are about to take their seats, which open their voices at once.
    virtual void join_voices() {}
    /// They are seated, in seat order; emotes and gifts may be bound to them.
    virtual void seated(const std::vector<VexMatch3::PlayerInfo>& /*list*/) {}
    /// The match comes right from the matchmaking. True once.
    virtual bool take_new_match() = 0;
    /// The match is decided: reports it, then forgets the room.
    virtual void match_over() = 0;
    /// Its last picture has gone: opens the result.
    virtual void show_result(const VexMatch3::GameOverRsp& result) = 0;

    /// The tutorial's game runs: nothing is sent, and it brings its own tiles.
    virtual bool tutorial() const = 0;

    /// Hints. Whether one may show now: to whom, and on whose turn, is not the session's affair.
    virtual bool can_show_hint() const = 0;
    virtual void show_hint(const hint& hint) = 0;
    virtual void hide_hint() {}
    /// Runs a job off the main thread.
    virtual void run_in_background(std::function<void()> job) = 0;

    /// The local player has used his prop; for the statistics.
    virtual void prop_used(GameCommon::PropsKind /*kind*/) {}

    /// Occasions at which robots may show an emote.
    virtual void match_started() {}
    virtual void big_move(std::int64_t /*uid*/) {}
    virtual void last_move(std::int64_t /*uid*/) {}
};

}  // namespace Game
