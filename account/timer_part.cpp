/*
 * Keeps the server's clock between answers by adding the local time that has passed, and starts
 * what is due by it. Each answer to update_time sets the clock and has init look for due listeners
 * at intervals; AddTimeListener fills the map that runDue empties. GetUpdataDataTime watches for a
 * new day with a timer of its own.
 */
#include "account/timer_part.h"

#include <memory>

#include "core/hub/frame_hub.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "net/clients/game_season.h"
#include "net/rpc/ask_until.h"

using nyFramework::ny_update;

namespace {

constexpr float DayCheckSeconds = 5;

}  // namespace

TimerPart& TimerPart::ins() {
    static TimerPart part;
    return part;
}

void TimerPart::init() {
    ny_update::doInterval(
        *this, [this](int) { runDue(); }, 1);
}

void TimerPart::update_time(std::function<void()> done) {
    // An error's empty timestamp would set the clock back to its beginning, and every expiry with it.
    const auto tellsTime = [](const auto& reply) {
        // An answer with an error code is still taken when it carries a time; one with neither
        // success nor time is asked for again.
        return reply && (reply->rsp_head().code() == 0 || reply->timestamp() != 0);
    };
    const auto take = [done = std::move(done)](const auto& reply) {
        // This and the local ticks belong together: SERVICE_TIME adds the ticks passed since, so
        // setting one alone would shift the clock.
        service_time = reply->timestamp();
        client_ticks = engine::utcTicks();
        ins().init();
        if (done) done();
    };
    askUntil(GClientGameSeason::GetSeverTime, {}, {"GatNetTime", 1}, tellsTime, take);
}

std::int64_t TimerPart::SERVICE_TIME() {
    // A tick is 100 ns: 30,000,000 ticks after the answer add 3,000,000,000 ns, which is 3
    // seconds.
    return service_time + (engine::utcTicks() - client_ticks) * NanosecondsPerTick;
}

std::int64_t TimerPart::getServerAllDay() {
    // Whole days only: second 86399 is still day 0, second 86400 begins day 1.
    const std::int64_t days = SERVICE_TIME_SECOND() / DAY_SECONDS;
    Loger::Debug("时间戳总天数:" + std::to_string(days));
    return days;
}

std::int64_t TimerPart::getServerAllMinute() {
    const std::int64_t minutes = SERVICE_TIME_SECOND() / 60;
    Loger::Debug("时间戳总分钟数:" + std::to_string(minutes));
    return minutes;
}

void TimerPart::AddTimeListener(const std::string& key, std::int64_t time, std::function<void()> action) {
    // A moment already reached never enters the map; the action is left to the hub, with a delay
    // of 1.
    if (SERVICE_TIME_SECOND() >= time) return ny_update::doLater(*this, std::move(action), 1);
    timeListener[time][key] = std::move(action);
}

void TimerPart::runDue() {
    // The map is sorted by time, so the first entry is the earliest. The loop also catches up on
    // seconds that were skipped when an answer moved the clock forward.
    while (!timeListener.empty() && timeListener.begin()->first <= SERVICE_TIME_SECOND()) {
        // Taken out first: an action may add others.
        const auto due = timeListener.extract(timeListener.begin());
        for (const auto& [key, action] : due.mapped()) guarded("time listener", key, action);
    }
}

void TimerPart::GetUpdataDataTime() {
    ny_update::RemoveInterval("updatatime");
    // Shared, because `check` is copied into the timers and the copies must agree on the last day
    // seen.
    const auto lastDay = std::make_shared<std::int64_t>(getServerAllDay());
    getServerAllMinute();
    const auto check = [lastDay](int) {
        const std::int64_t day = getServerAllDay();
        // A clock that was set back raises nothing and leaves the mark where it is. A jump from
        // day 10 to day 13 raises one event, not three.
        if (day <= *lastDay) return;
        *lastDay = day;
        PartMgr::Event(PartEvent::UPDATA_TIME);
    };
    ny_update::ClearLater("laterupdatatime");
    ny_update::doLater(
        "laterupdatatime", [check] { ny_update::doInterval("updatatime", check, DayCheckSeconds); }, DayCheckSeconds);
}
