/*
 * Keeps whether the player has had the first-purchase present, and decides when two popups may
 * appear. The flag reward is set from the server's state in GetFirstOrderState or by the push in
 * OnServieceMeg, and both raise CHANGE_FIRSTPAY afterwards. OpenFirstPayPanel relies on that flag,
 * so the state has to be fetched before its answer can count.
 */
#include "economy/sdk/first_pay_part.h"

#include "account/account_link.h"
#include "account/events/apps_flyer.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/hub/part_mgr.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "economy/owned/read_again.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/sdk/first_pay_ctrl.h"
#include "engine/files/preferences.h"
#include "net/clients/activity.h"
#include "net/rpc/ask_until.h"
#include "protocol/socket/sys_classify_activity_nty.pb.h"
#include "ui/panels/pop_manager.h"

using engine::Preferences;

FirstPayPart& FirstPayPart::ins() {
    static FirstPayPart part;
    return part;
}

// The callback hears only true, and only once a successful reply is in; a failure is not reported
// to it.
void FirstPayPart::GetFirstOrderState(std::function<void(bool)> func) {
    const auto answered = [this, func](const std::shared_ptr<Activity::GetFirstOrderActivityRsp>& reply) {
        reward = reply->received_reward();
        PartMgr::Event(PartEvent::CHANGE_FIRSTPAY);
        Loger::Debug("===================首冲===============");
        if (func) func(true);
    };
    askUntil(GClientActivity::GetFirstOrderActivity, {}, {"LoadFristPayState", 1}, succeeded(NoHead::IsFailure),
             answered);
}

void FirstPayPart::OnServieceMeg(const PushRoutes::Notice& msg) {
    if (msg.classify() != Proto::SysClassifyActivityNty::SncFirstOrderReward) return;
    SDK::AppsFlyer::GetFirstPay();
    const auto present = decode<Activity::GetFirstOrderRewardRsp>(msg.content());
    if (!succeeded(present, NoHead::IsFailure)) return toastFailure(present);
    reward = true;
    PartMgr::Event(PartEvent::CHANGE_FIRSTPAY);
    using HotFixProject::Controller::FirstPayCtrl;
    if (HotFixProject::Manager::UIManager::Instance().CheckOpen<FirstPayCtrl>()) PopManager::ins().ClosePop();
    // Who was away while he bought hears of it late, and may have read some of it meanwhile.
    const auto box = std::make_shared<RewardBox>(present->reward_items());
    // Must happen before the window takes anything: otherwise the box could add amounts that
    // readOwnedAgain brings as well.
    box->leaveToOthers();
    HotFixProject::Controller::showRewards(box);
    readOwnedAgain();
}

bool FirstPayPart::OpenFirstPayPanel() const {
    constexpr const char* LastShown = "firstpaypanelopen";
    constexpr std::int64_t BetweenSeconds = 86400;
    if (reward) return false;
    const std::string shownTo = std::to_string(UserPart::Uid) + "_FristPay";
    // A player who was never shown the offer needs one match played, and the device's last showing
    // does not hold him back.
    if (Preferences::integer(shownTo) == 0) {
        if (UserPart::userinfo->extend_info().game_status().game_played() <= 0) return false;
    } else if (const auto last = toNumber<std::int64_t>(Preferences::text(LastShown));
               last && !TimerPart::CheckTime(TimerPart::timeToSeconds(*last), BetweenSeconds)) {
        // The wait of 86400 seconds is 24 hours. A stored time that is missing or no number skips
        // it, and the offer is due.
        return false;
    }
    // The time is the device's, the first showing the player's.
    Preferences::set(LastShown, std::to_string(TimerPart::SERVICE_TIME()));
    Preferences::set(shownTo, 1);
    return true;
}

// Writes nothing, so unlike the offer it stays true at each call until the preference rises above
// 0. 18 stars are enough, 17 are not.
bool FirstPayPart::OpenEvaluatePanel() const {
    constexpr int EnoughStars = 18;
    return Preferences::integer(openevaluatepanel) <= 0 && UserPart::STAR() >= EnoughStars;
}
