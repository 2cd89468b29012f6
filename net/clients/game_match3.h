/*
 * Describes the two calls of the match-3 service, setting up a game and broadcasting.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/common/common_rsp.pb.h"
#include "protocol/match/game_match3.pb.h"

struct GClientGameMatch3 {
    static constexpr RpcService service{"game_match3.Match3Service", "GameMatch3"};

    static constexpr Rpc<GameMatch3::SetupGameRequest, GameMatch3::SetupGameResponse> SetupGame{service, "SetupGame"};
    /* Has no reply message of its own; the common head is the whole answer. */
    static constexpr Rpc<GameMatch3::BroadcastRequest, CommonRsp::RspHead> Broadcast{service, "Broadcast"};
};
