#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/platform_token.pb.h"

struct GClientPlatformToken {
    static constexpr RpcService service{"proto.platform_token.proto.PlatformTokenService", "Proto.PlatformToken.Proto"};

    static constexpr Rpc<Proto::PlatformToken::Proto::GetPlatformTokenReq,
                         Proto::PlatformToken::Proto::GetPlatformTokenRsp>
        GetPlatformToken{service, "GetPlatformToken"};
};
