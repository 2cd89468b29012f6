/// The daily sign-in, the wheel, the tutorial's progress and the first purchase.
#include <nlohmann/json.hpp>

#include "localserver/players/accounts.h"
#include "localserver/players/days.h"
#include "localserver/players/rewards.h"
#include "localserver/services/services.h"
#include "protocol/economy/activity.pb.h"

namespace localserver {
namespace {

// Raising this lets every player spin more often without a ticket: freeSpins() subtracts the day's
// count from it.
constexpr int free_spins_a_day = 1;
// Compared as a lower bound in noviceRecordUpdate() and used there as the row number in the
// guide's table, so both change together.
constexpr int tutorial_match_won = 9;  // the step whose reward the clients show
constexpr int tutorial_stars = 3;

// The default of -1 stands for a player who has never signed in; it equals no day's number, so he
// may sign in at once.
bool signedInToday(World& world, std::int64_t uid) {
    return note(world, uid, "check-in date", -1) == today(world);
}

RetCode getDailyCheckInList(World& world, std::int64_t uid, const Activity::GetDailyCheckInListReq&,
                            Activity::GetDailyCheckInListRsp& reply) {
    reply.set_last_checkin_day_index(static_cast<std::int32_t>(note(world, uid, "check-in day")));
    reply.set_have_checkin_today(signedInToday(world, uid));
    return CommonRsp::Success;
}

RetCode dailyCheckIn(World& world, std::int64_t uid, const Activity::DailyCheckInReq&,
                     Activity::DailyCheckInRsp& reply) {
    if (signedInToday(world, uid)) return CommonRsp::CommonErrorCheckinTodayReveiced;
    const auto days = static_cast<std::int64_t>(world.tables.rows("03_Sigin").size());
    // Days run from 1 to the number of rows and then start over: with 7 rows, a stored 0 gives 1,
    // 6 gives 7, and 7 gives 1 again. A missed day does not set the player back, since only the
    // stored day counts here and not the date. The table must have rows, or the remainder would
    // divide by zero.
    const std::int64_t day = note(world, uid, "check-in day") % days + 1;
    setNote(world, uid, "check-in day", day);
    // This date is what turns away a second sign-in today; the day above only says which reward
    // comes next.
    setNote(world, uid, "check-in date", today(world));
    // The row is used without a check, so the table's numbers must run from 1 to its size without
    // a gap.
    reward(world, uid, world.tables.row("03_Sigin", day)->at("award"), *reply.mutable_reward_items());
    reply.set_cur_checkin_day(static_cast<std::int32_t>(day));
    // The first millisecond of tomorrow: with 86400 seconds in a day, day 20000 gives 20001 *
    // 86400 * 1000 = 1728086400000.
    reply.set_next_receive_time_ms((today(world) + 1) * day_seconds * 1000);
    return CommonRsp::Success;
}

RetCode noviceRecordGet(World& world, std::int64_t uid, const Activity::NoviceRecordGetReq&,
                        Activity::NoviceRecordGetRsp& reply) {
    reply.set_status(static_cast<std::int32_t>(note(world, uid, "tutorial")));
    return CommonRsp::Success;
}

/// The match of the tutorial is played on the client alone; its reward is booked when its last step begins.
RetCode noviceRecordUpdate(World& world, std::int64_t uid, const Activity::NoviceRecordUpdateReq& request,
                           Activity::NoviceRecordUpdateRsp&) {
    // The step is stored as the client names it, even when it is lower than the one before.
    setNote(world, uid, "tutorial", request.status());
    // Any step from 9 on earns the reward, so a client that skips 9 still gets it. The separate
    // note keeps it to one time: 8 is only stored, 9 pays, and 10 or a repeated 9 finds the note
    // set.
    if (request.status() < tutorial_match_won || note(world, uid, "tutorial rewarded")) return CommonRsp::Success;
    setNote(world, uid, "tutorial rewarded", 1);
    // reward() needs a list to write to, but this reply has no place for one, so it is dropped at
    // the end.
    RewardList list;
    // Without this row in the table the player still gets the stars below.
    if (const Tables::Json* step = world.tables.row("12_Guide", tutorial_match_won))
        reward(world, uid, step->at("rewrad"), list);
    reward(world, uid, Item::stars, tutorial_stars, list);
    return CommonRsp::Success;
}

std::int64_t freeSpins(World& world, std::int64_t uid) {
    // Before the first spin of the day this is 1 - 0 = 1, afterwards 0. The lower bound keeps a
    // count above the allowance from eating into the tickets that spinsLeft() adds.
    return std::max<std::int64_t>(free_spins_a_day - dailyCount(world, uid, "spins"), 0);
}

// Tickets count like free spins for the clients: one free spin and two tickets make 3.
std::int32_t spinsLeft(World& world, std::int64_t uid) {
    return static_cast<std::int32_t>(freeSpins(world, uid) + itemsOf(world, uid, Item::spin_tickets));
}

// UtsFree also covers spins paid with a ticket; UtsNormal means that the next one costs the price
// in the table.
Activity::UserTurntableStatus spinStatus(World& world, std::int64_t uid) {
    return spinsLeft(world, uid) > 0 ? Activity::UtsFree : Activity::UtsNormal;
}

RetCode getUserTurntableStatus(World& world, std::int64_t uid, const Activity::GetUserTurntableStatusReq&,
                               Activity::GetUserTurntableStatusRsp& reply) {
    reply.set_status(spinStatus(world, uid));
    reply.set_free_times(spinsLeft(world, uid));
    return CommonRsp::Success;
}

// The client's status chooses how to pay, and it is checked here against what the player really
// has. With UtsNormal the price is charged even if a free spin is left.
RetCode payForSpin(World& world, std::int64_t uid, Activity::UserTurntableStatus status) {
    if (status == Activity::UtsNormal) {
        const std::vector<int> price = world.tables.define(10001).at(0);
        return pay(world, uid, price.at(0), price.at(1));
    }
    if (status != Activity::UtsFree) return CommonRsp::RequestReject;
    // The free spin goes first because it lapses with the day, while a ticket is only taken once
    // none is left.
    if (freeSpins(world, uid) > 0) {
        countToday(world, uid, "spins");
        return CommonRsp::Success;
    }
    return takeItems(world, uid, Item::spin_tickets, 1) ? CommonRsp::Success
                                                        : CommonRsp::CommonErrorLotteryDrawNotTimes;
}

RetCode createTurntableEvent(World& world, std::int64_t uid, const Activity::CreateTurntableEventReq& request,
                             Activity::CreateTurntableEventRsp& reply) {
    // Success is zero, so only a failure enters the branch, and nothing is drawn or given before
    // the spin is paid.
    if (const RetCode code = payForSpin(world, uid, request.status())) return code;
    const Tables::Json& sectors = world.tables.rows("05_SpinReward");
    std::vector<int> chances;
    // The chances must stay in the order of the sectors, since the position drawn from them picks
    // the sector. They are weights and need not add up to 100: with 1, 3 and 4 the last sector
    // wins in 4 of 8 spins.
    for (const Tables::Json& sector : sectors) chances.push_back(sector.at("Base"));
    const Tables::Json& won =
        sectors.at(std::discrete_distribution<size_t>(chances.begin(), chances.end())(world.random));

    // Without a ticket that this spin wins: the client adds that one itself.
    reply.set_free_times(spinsLeft(world, uid));
    Activity::TurntableReward& entry = *reply.add_turntable_reward_list();
    entry.set_turntable_id(won.at("ID"));
    reward(world, uid, won.at("reward"), *entry.mutable_reward_list());
    // Read after both the payment and the reward, so the client sees the final sums.
    const Common::BalanceInfo balance = balanceOf(world, uid);
    reply.set_current_gold(balance.user_coin());
    reply.set_current_diamond(balance.user_diamond());
    // Unlike free_times above, this counts a ticket just won: after the last ticket wins another
    // one, free_times is 0 and the status is still UtsFree.
    reply.set_status(spinStatus(world, uid));
    return CommonRsp::Success;
}

RetCode getFirstOrderActivity(World& world, std::int64_t uid, const Activity::GetFirstOrderActivityReq&,
                              Activity::GetFirstOrderActivityRsp& reply) {
    reply.set_received_reward(note(world, uid, "first purchase") != 0);
    return CommonRsp::Success;
}

}  // namespace

// The handlers are local to this file, so a new one can be called only after it is added here
// under its name.
void addActivity(Rpcs& rpcs) {
    rpcs.service("activity.ActivityService")
        .add("GetDailyCheckInList", getDailyCheckInList)
        .add("DailyCheckIn", dailyCheckIn)
        .add("NoviceRecordGet", noviceRecordGet)
        .add("NoviceRecordUpdate", noviceRecordUpdate)
        .add("GetUserTurntableStatus", getUserTurntableStatus)
        .add("CreateTurntableEvent", createTurntableEvent)
        .add("GetFirstOrderActivity", getFirstOrderActivity);
}

}  // namespace localserver
