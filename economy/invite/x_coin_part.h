#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/hub/frame_hub.h"
#include "core/hub/part_base.h"
#include "net/rpc/one_call.h"
#include "protocol/account/userinfo.pb.h"
#include "protocol/economy/user_coin.pb.h"

/// Wool: what the player earns by inviting friends, and how he turns it into money.
class XCoinPart final : public PartBase {
  public:
    using Done = std::function<void(bool)>;
    /// What a call brings; none when nobody answered.
    template <class Reply>
    using Answer = std::function<void(const std::shared_ptr<Reply>& reply)>;
    using Order = UserCoin::ExchangeCashOrder;
    /// A page of orders; none when there was no such answer.
    using Page = std::function<void(const std::vector<Order>* orders)>;

    static XCoinPart& ins();

    /// Asks until the server has told about the player's invitations.
    void Init(Done finish = {});
    /// The same, unless that is still fresh; then `finish` never runs.
    void Update(std::function<void()> finish = {});
    /// Reads how much wool he has.
    void UpdateCoin();

    /// Names the friend who has invited him, once in a life. Without a code to bind, or while one is being bound,
    /// `finish` never runs.
    void BindUserCode(const std::string& code, Answer<Userinfo::BindUserInvtCodeRsp> finish);
    /// Does so by itself for a friend by whose link the game was installed.
    void CheckAutoBand(Done finish = {});
    /// Collects the wool that friends have brought. `finish` never runs while that is under way.
    void GetXCoin(Answer<UserCoin::ReceiveInvtRewardResp> finish);
    /// Asks for money for so much wool, paid to an account that an e-mail address names. Without that much wool
    /// `finish` never runs.
    void ExchangeMoney(int coin, const std::string& url, Answer<UserCoin::ApplyWoolExchangeMoneyResp> finish);

    /// His requests for money, the newest first.
    void UpdateHistory(Page finish);
    /// Older ones than those that are known.
    void NextHistory(Page finish);

    // What the server has told; empty and 0 until then.
    std::string InviteCode() const { return data ? data->invt_code() : ""; }
    /// Of the friend who has invited him.
    std::string BindCode() const { return data ? data->bind_invt_code() : ""; }
    int ActivitySubUser() const { return data ? data->activity_sub_user() : 0; }
    double IncomeWool() const { return data ? data->income_wool() : 0; }
    double WaitReceiveWool() const { return data ? data->wait_receive_wool() : 0; }

    std::shared_ptr<Userinfo::GetUserInvtDetailRsp> data;
    /// The server's second in which it was told.
    std::int64_t lastTime = 0;
    std::map<std::int64_t, Order> exchange_histroys;
    std::int64_t history_last_id = 0;

  private:
    void load(std::function<void()> finish);
    std::vector<Order> takeIn(const UserCoin::WoolExchangeMoneyOrderListResp& page);

    nyFramework::Timers timers_;
    OneCall binding_, collecting_;
};
