#pragma once

#include "net/rpc/rpc.h"
#include "protocol/economy/user_coin.pb.h"

struct GClientUserCoin {
    static constexpr RpcService service{"user_coin.UserBalanceOuterService", "UserCoin"};

    static constexpr Rpc<UserCoin::ExchangeReq, UserCoin::ExchangeResp> Exchange{service, "Exchange"};
    static constexpr Rpc<UserCoin::ReceiveInvtRewardReq, UserCoin::ReceiveInvtRewardResp> ReceiveInvtReward{
        service, "ReceiveInvtReward"};
    static constexpr Rpc<UserCoin::ApplyWoolExchangeMoneyReq, UserCoin::ApplyWoolExchangeMoneyResp>
        ApplyWoolExchangeMoney{service, "ApplyWoolExchangeMoney"};
    static constexpr Rpc<UserCoin::WoolExchangeMoneyOrderListReq, UserCoin::WoolExchangeMoneyOrderListResp>
        WoolExchangeMoneyOrderList{service, "WoolExchangeMoneyOrderList"};
    static constexpr Rpc<UserCoin::BalanceReq, UserCoin::BalanceResp> GetBalanceOuter{service, "GetBalanceOuter"};
};
