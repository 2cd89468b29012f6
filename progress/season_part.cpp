/*
 * Keeps the record of the current season, notices when the season ends and fetches its prize.
 * Init() sends two requests and, once both are answered, starts a watch that compares the server's
 * time with seasontime. When the end has passed, or after a reconnect, reload() goes through
 * Init() again and raises CHANGE_SEASON if seasonId has changed. The loaded record and CHANGE_EXP
 * both lead to setHighest(), so a change of the highest tier is noticed either way.
 */
#include "progress/season_part.h"

#include <memory>
#include <string>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "economy/rewards/goods_ctrl.h"
#include "net/clients/game_season.h"
#include "net/rpc/reply_head.h"
#include "progress/guide_progress.h"
#include "progress/segment_part.h"
#include "ui/panels/pop_manager.h"

using nyFramework::ny_update;

namespace {

// The delayed start and the interval share this name, and Init() ends both by it.
constexpr const char* Watch = "next_season";
constexpr float WatchSeconds = 5;
constexpr int Taken = 2;

}  // namespace

SeasonPart& SeasonPart::ins() {
    static SeasonPart part;
    return part;
}

void SeasonPart::InitData() {
    AddPartListner(PartEvent::CHANGE_EXP);
    AddPartListner(PartEvent::NET_RECONNECT);
}

void SeasonPart::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e == PartEvent::CHANGE_EXP) ChageExp(UserPart::EXP());
    if (e == PartEvent::NET_RECONNECT) reload();
}

// --- loading ---------------------------------------------------------------------------------------------------------

void SeasonPart::Init(Done finish) {
    // A reload comes through here as well, often out of the watch itself. A watch left running
    // could begin another reload while this one still waits for its answers.
    ny_update::RemoveInterval(Watch);
    ny_update::ClearLater(Watch);

    // Both requests hold a copy of this callback, so the counter and the result are shared through
    // pointers. The first answer brings `missing` from 2 to 1 and returns; the second brings it to
    // 0 and goes on, in whichever order they come. One failure is enough to make `complete` false.
    const auto answered = [this, finish = std::move(finish), missing = std::make_shared<int>(2),
                           complete = std::make_shared<bool>(true)](bool success) {
        *complete &= success;
        if (--*missing > 0) return;
        // Also after a failure: nobody else would notice the season's end.
        on_init();
        finish(*complete);
    };
    GClientGameSeason::GetGameSeasonRcd({}, [=, this](const std::shared_ptr<Season::GetGameSeasonRcdRsp>& reply) {
        const bool success = succeeded(reply, NoHead::IsSuccess);
        // After a failure the former record stays as it was.
        if (success) take(reply->season_record());
        answered(success);
    });
    GClientGameSeason::UserGetLatestGameSeason(
        {}, [=, this](const std::shared_ptr<Season::GetLatestGameSeasonRsp>& reply) {
            if (reply) {
                NextStart = reply->next_season_start();
                seasontime = TimerPart::secondsToTime(static_cast<double>(NextStart));
                Loger::Debug("===================================赛季结束时间：" + std::to_string(seasontime));
            }
            answered(reply != nullptr);
        });
}

void SeasonPart::take(const Season::GameSeasonRcd& record) {
    seasonId = record.season_id();
    isReceived = record.is_received() == Taken;
    lastExp = record.last_highest_exp();
    lastestCoin = record.latest_coin_balance();
    LatestCharm = record.latest_charm();
    LatestWealth = record.latest_wealth();
    // Comes last, so that a listener of the event it may raise finds the other fields renewed. It
    // bypasses ChageExp(), because a loaded record may also lower the value.
    setHighest(record.latest_highest_exp());
    const auto tier = DataManager::GetSegment(lastExp);
    Loger::Debug("=============rsp.SeasonRecord.LastHighestExp:" + std::to_string(lastExp) +
                 ",segmentid:" + std::to_string(tier ? tier->ID : 0));
}

void SeasonPart::on_init() {
    // The wait also spaces out repeated loads: if the server still names an end that has passed,
    // the next question comes no sooner than five seconds after the answers.
    ny_update::doLater(
        Watch,
        [this] {
            const auto look = [this](int) {
                // A failed request leaves seasontime unchanged, so an end that has passed leads to
                // another try.
                if (TimerPart::SERVICE_TIME() < seasontime) return;
                Loger::Debug("============= 检测赛季结束 =================");
                reload();
            };
            ny_update::doInterval(Watch, look, WatchSeconds);
        },
        WatchSeconds);
}

void SeasonPart::reload() {
    // The number is remembered before the requests go out. The callback also runs after a failure,
    // and comparing the numbers keeps it from announcing a season that was never loaded.
    Init([this, before = seasonId](bool) {
        if (seasonId == before) return;
        PartMgr::Event(PartEvent::CHANGE_SEASON);
        UserPart::RefreshUserInfo();
    });
}

// --- experience ------------------------------------------------------------------------------------------------------

void SeasonPart::ChageExp(int exp) {
    // With a highest value of 1200, a drop to 1150 changes nothing, while 1250 becomes the new
    // highest.
    if (exp > latestExp) setHighest(exp);
}

void SeasonPart::setHighest(int exp) {
    const SegmentPart& tiers = SegmentPart::ins();
    // Has to be read before latestExp is overwritten; otherwise both readings would be equal and
    // the event would never be raised.
    const int before = tiers.HeightSegment();
    latestExp = exp;
    if (tiers.HeightSegment() != before) PartMgr::Event(PartEvent::CHANGE_SEGMENT_HIGHEST);
}

// --- the end of a season ---------------------------------------------------------------------------------------------

void SeasonPart::CheckReawrd() {
    const bool known = DataManager::GetConfig<Config::data_13_SeasonReward>(seasonId, false) != nullptr;
    // Before the last step of the tutorial nothing is shown; the prize keeps waiting for a later
    // call.
    if (prizeWaits() && known && GuideProgress::GuideStep >= GuideProgress::LastStep)
        PopManager::ins().ShowPop("SettleSeasonCtrl", 4);
}

void SeasonPart::ReciveReward(int boxid, Done func) {
    GClientGameSeason::ReceiveGameSeasonReward(
        {}, [this, boxid, func](const std::shared_ptr<Season::ReceiveGameSeasonRewardRsp>& reply) {
            if (succeeded(reply, NoHead::IsSuccess)) {
                // Set before `func` runs, so that the caller already finds the prize marked as
                // taken.
                isReceived = true;
                func(true);
                return HotFixProject::Controller::showRewards(reply->reward_list(), boxid);
            }
            // It may have been given some time ago.
            toastFailureAndReadAgain(reply);
            // The reloaded record decides: `func` gets true when no prize waits any more, even
            // though this request itself did not succeed.
            Init([this, func](bool) { func(!prizeWaits()); });
        });
}

void SeasonPart::GetSeasonRank(std::function<void(std::shared_ptr<const Ranks>)> func) {
    GClientGameSeason::GetGameSeasonRcd({}, [func](const std::shared_ptr<Season::GetGameSeasonRcdRsp>& reply) {
        using List = std::shared_ptr<const Ranks>;
        // The list lies inside the reply and keeps it alive. After a failure the pointer is null,
        // which the caller has to check.
        func(succeeded(reply, NoHead::IsSuccess) ? List(reply, &reply->rank_list()) : List());
    });
}

DataManager::Row<Config::data_13_SeasonReward> SeasonPart::rewards() const {
    const int count = static_cast<int>(DataManager::GetConfigs<Config::data_13_SeasonReward>().size());
    // Also keeps the remainder below from dividing by zero.
    if (count == 0) return nullptr;
    // Seasons beyond the table begin it anew, with rows numbered from 1. With 10 rows, season 7
    // takes row 7 and season 13 takes row 3; season 20 leaves a remainder of 0 and takes row 10.
    const int turn = seasonId % count;
    return DataManager::GetConfig<Config::data_13_SeasonReward>(seasonId <= count ? seasonId : turn ? turn : count);
}
