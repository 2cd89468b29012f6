#include "progress/sign_in_part.h"

#include <string>
#include <utility>

#include "account/account_link.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "net/clients/activity.h"

namespace {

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
    GClientActivity::GetDailyCheckInList(
        {}, [this, func = std::move(func)](const std::shared_ptr<Activity::GetDailyCheckInListRsp>& reply) {
            if (!succeeded(reply, NoHead::IsSuccess))
                return nyFramework::ny_update::doLater(
                    "LoadSignInData", [this, func] { LoadSignInData(func); }, RetrySeconds);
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
    if (SigninID <= days || days == 0) return SigninID;
    return SigninID % days == 0 ? days : SigninID % days;
}

void SignInPart::SignInDaily(int, std::function<void(bool)> finish) {
    GClientActivity::DailyCheckIn(
        {}, [this, finish = std::move(finish)](const std::shared_ptr<Activity::DailyCheckInRsp>& reply) {
            const bool taken = succeeded(reply, NoHead::IsSuccess);
            finish(taken);
            if (taken) {
                SigninID = SigninID < LastDay ? SigninID + 1 : 1;
                SignedIn(true);
            } else {
                toastFailure(reply);
            }
            // The gift may have been booked all the same.
            if (!reply) {
                LoadSignInData();
                UserPart::RefreshUserInfo();
            }
            log();
        });
}
