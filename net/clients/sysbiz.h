#pragma once

#include "net/rpc/rpc.h"
#include "protocol/social/sysbiz.pb.h"

struct GClientSysbiz {
    static constexpr RpcService service{"proto.sysbiz.SysBizService", "Proto.Sysbiz"};

    static constexpr Rpc<Proto::Sysbiz::SysPushReq, Proto::Sysbiz::SysPushRsp> SysPush{service, "SysPush"};
    static constexpr Rpc<Proto::Sysbiz::SysPushThroughReq, Proto::Sysbiz::SysPushThroughRsp> SysPushThrough{
        service, "SysPushThrough"};
    static constexpr Rpc<Proto::Sysbiz::SysPushBizReq, Proto::Sysbiz::SysPushBizRsp> SysPushBiz{service, "SysPushBiz"};
};
