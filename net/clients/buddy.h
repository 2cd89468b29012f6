/*
 * Describes the calls of the buddy service as typed constants, from changing a buddy to listing
 * players of recent games.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/social/buddy.pb.h"

struct GClientBuddy {
    static constexpr RpcService service{"buddy.GameBuddyService", "Buddy"};

    static constexpr Rpc<Buddy::GameBuddyOptReq, Buddy::GameBuddyOptRsp> GameBuddyOpt{service, "GameBuddyOpt"};
    static constexpr Rpc<Buddy::GetGameBuddiesInfoForUserReq, Buddy::GetGameBuddiesInfoForUserRsp>
        GetGameBuddiesInfoForUser{service, "GetGameBuddiesInfoForUser"};
    /* The text repeats the constant's spelling, with a small l in "list"; the two are not tied
       together by the compiler. */
    static constexpr Rpc<Buddy::GetGameBuddyInfolistReq, Buddy::GetGameBuddyInfolistRsp> GetGameBuddyInfolist{
        service, "GetGameBuddyInfolist"};
    static constexpr Rpc<Buddy::GetRecentGameResultPlayerListReq, Buddy::GetRecentGameResultPlayerListRsp>
        GetRecentGameResultPlayerList{service, "GetRecentGameResultPlayerList"};
};
