/*
 * Holds the number of the last day taken and whether today's gift is gone, and works out from
 * these two how each day's gift is shown. Both values are replaced by the server's on loading and
 * whenever UPDATA_TIME arrives; after a successful sign-in they are moved on here without asking
 * again. SigninID is set before SignedIn() in both paths, because the latter may raise an event
 * whose listeners read the two together.
 */
#include "progress/sign_in_part.h"

#include <array>
#include <chrono>
#include <cstdio>
#include <string>
#include <utility>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "core/content/data_manager.h"
#include "core/tools/loger.h"
#include "economy/rewards/goods_ctrl.h"
#include "net/clients/activity.h"
#include "net/rpc/ask_until.h"
#include "progress/gift_box.h"

namespace {

// giftOf() and SignInDaily() start over after this day, ShowSignInDay() after the table's last
// row, so the table needs the same number of rows.
constexpr int LastDay = 7;
constexpr float RetrySeconds = 1;

}  // namespace

SignInPart& SignInPart::ins() {
    static SignInPart part;
    return part;
}

void SignInPart::InitData() {
    AddPartListner(PartEvent::UPDATA_TIME);
}

void SignInPart::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e == PartEvent::UPDATA_TIME) LoadSignInData();
}

void SignInPart::LoadSignInData(std::function<void()> func) {
    askUntil(GClientActivity::GetDailyCheckInList, {}, {"LoadSignInData", RetrySeconds}, succeeded(NoHead::IsSuccess),
             [this, func = std::move(func)](const std::shared_ptr<Activity::GetDailyCheckInListRsp>& reply) {
                 SigninID = reply->last_checkin_day_index();
                 SignedIn(reply->have_checkin_today());
                 log();
                 if (func) func();
             });
}

void SignInPart::SignedIn(bool value) {
    if (std::exchange(signedIn_, value) != value) PartMgr::Event(PartEvent::CHANGE_SIGNINSTATE);
}

void SignInPart::log() const {
    Loger::Debug("=================签到了几天：" + std::to_string(SigninID) + "，是否签到：" +
                 (signedIn_ ? "true" : "false"));
}

int SignInPart::ShowSignInDay() const {
    const int days = static_cast<int>(DataManager::GetConfigs<Config::data_03_Sigin>().size());
    // An empty table returns the number as it is, which also avoids dividing by zero.
    if (SigninID <= days || days == 0) return SigninID;
    // With seven rows, 9 becomes 2, while 14 becomes 7 and not 0.
    return SigninID % days == 0 ? days : SigninID % days;
}

SignInPart::Gift SignInPart::giftOf(int place, int id) const {
    const int day = ShowSignInDay();
    // After the last day the first one follows, for which all others are still to come.
    if (day == LastDay) return id != 1 ? Gift::Locked : signedIn_ ? Gift::Next : Gift::Open;
    // Places count from 0, so the place equal to the days taken is the next gift. After three
    // days, places 0 to 2 are taken and place 3, the fourth day, is open. Once that is taken, days
    // 1 to 4 are taken and day 5 is next.
    if (!signedIn_) return place < day ? Gift::Taken : place == day ? Gift::Open : Gift::Locked;
    if (id <= day) return Gift::Taken;
    return id == SigninID + 1 ? Gift::Next : Gift::Locked;
}

std::string SignInPart::untilNextGift() {
    using namespace std::chrono;
    const auto now = TimerPart::SNow();
    // Counts to 23:59:59, not to midnight: at 22:00:00 the result is 01:59:59.
    const auto lastSecond = floor<days>(now) + days(1) - 1s;
    // Within the day's last second the difference turns negative; abs keeps it a fraction of a
    // second, which is shown as 00:00:00.
    const hh_mm_ss left(floor<seconds>(abs(lastSecond - now) + 1ms));
    std::array<char, 32> text{};
    std::snprintf(text.data(), text.size(), "%02d:%02d:%02d", static_cast<int>(left.hours().count()),
                  static_cast<int>(left.minutes().count()), static_cast<int>(left.seconds().count()));
    return text.data();
}

void SignInPart::SignInDaily(int dataid, std::function<void(bool)> finish) {
    const auto answered = [this, dataid,
                           finish = std::move(finish)](const std::shared_ptr<Activity::DailyCheckInRsp>& reply) {
        if (succeeded(reply, NoHead::IsSuccess)) {
            // Runs before the rewards are shown and before the day moves on, so `finish` still
            // finds the old SigninID here. It is called unchecked and must not be empty.
            finish(true);
            const auto day = DataManager::GetConfig<Config::data_03_Sigin>(dataid);
            HotFixProject::Controller::showRewards(reply->reward_items(), day ? boxAmong(day->award) : -1);
            // After the seventh day this gift is the first of a new round, hence 1 and not 0.
            SigninID = SigninID < LastDay ? SigninID + 1 : 1;
            SignedIn(true);
            return log();
        }
        toastFailureAndReadAgain(reply);
        // The caller hears of the failure once the server's record has been loaded, and can draw
        // from it straight away.
        LoadSignInData([finish] { finish(false); });
    };
    GClientActivity::DailyCheckIn({}, answered);
}
