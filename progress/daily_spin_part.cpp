/*
 * Keeps the number of free spins in step with the server. After InitDailyData(), each UPDATA_TIME
 * event asks for it again; the reply goes through tell() to DailySpinNumber(), which raises an
 * event if the number is a new one.
 */
#include "progress/daily_spin_part.h"

#include <utility>

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "net/clients/activity.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"

namespace {

constexpr int PriceRow = 10001_define;
constexpr float TurnSeconds = 3, RetrySeconds = 1;

}  // namespace

DailySpinPart& DailySpinPart::ins() {
    static DailySpinPart part;
    return part;
}

void DailySpinPart::InitDailyData() {
    AddPartListner(PartEvent::UPDATA_TIME);
    Whirltime = TurnSeconds;
}

void DailySpinPart::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e == PartEvent::UPDATA_TIME) GetDailyTimeInfo();
}

void DailySpinPart::GetDailyTimeInfo(std::function<void()> finsh) {
    askUntil(GClientActivity::GetUserTurntableStatus, {}, {"LoaddailySpinData", RetrySeconds},
             succeeded(NoHead::IsSuccess),
             [this, finsh = std::move(finsh)](const std::shared_ptr<Activity::GetUserTurntableStatusRsp>& reply) {
                 tell(reply->free_times());
                 if (finsh) finsh();
             });
}

void DailySpinPart::tell(int free) {
    // Counts also when the number stays the same, so a fresh answer can be noticed where no event
    // is raised.
    ++told_;
    DailySpinNumber(free);
}

void DailySpinPart::DailySpinNumber(int value) {
    // The new number is stored before the event goes out, so listeners already read it.
    if (std::exchange(number_, value) != value) PartMgr::Event(PartEvent::CHANGE_DAILYSPIN);
}

DailySpinPart::Price DailySpinPart::Cost() {
    const auto row = DataManager::GetConfig<Config::data_00_define>(PriceRow);
    const Config::Lists prices = row ? DataManager::arrylist(row->Value) : Config::Lists();
    // A value of {{2, 50}} gives currency 2 and amount 50; a missing row or a shorter list gives
    // zeros.
    if (prices.empty() || prices[0].size() < 2) return {};
    return {prices[0][0], prices[0][1]};
}
