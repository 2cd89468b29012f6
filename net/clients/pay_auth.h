#pragma once

#include "net/rpc/rpc.h"
#include "protocol/match/tessel.pb.h"

struct GClientPayAuth {
    static constexpr RpcService service{"tessel.PayAuthService", "Tessel"};

    static constexpr Rpc<Tessel::GetPayAuthReq, Tessel::GetPayAuthRsp> GetPayAuth{service, "GetPayAuth"};
};
