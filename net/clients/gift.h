/*
 * Describes two calls of the gift service, sending a package gift and reading the record of such
 * gifts.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/economy/gift.pb.h"

struct GClientGift {
    static constexpr RpcService service{"gift.SendGiftService", "Gift"};

    static constexpr Rpc<Gift::SendPkgGiftReq, Gift::SendPkgGiftRsp> SendPkgGift{service, "SendPkgGift"};
    static constexpr Rpc<Gift::GetPkgGiftRecordReq, Gift::GetPkgGiftRecordRsp> GetPkgGiftRecord{service,
                                                                                                "GetPkgGiftRecord"};
};
