/*
 * Connects the shop, payment and advert code to the start-up steps and to the links through which
 * other code calls it. The calls are only stored here and run when their step, hook or notice
 * comes, so this has to run before the start-up steps do.
 */
#include "economy/sdk/sdk_steps.h"

#include "account/account_link.h"
#include "core/startup/payment_link.h"
#include "core/startup/startup_steps.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/sdk/app_lovin.h"
#include "economy/sdk/coffer.h"
#include "economy/sdk/first_pay_part.h"
#include "economy/sdk/invitation_link.h"
#include "economy/sdk/pm_mgr.h"

void registerSdkSteps() {
    PaymentLink::instance().InitCoffer = SDK::Coffer::InitCoffer;
    // Looks at the list at each call, so goods that arrive after registration count too.
    PaymentLink::instance().hasGoods = [] { return !SDK::Coffer::goodsList.empty(); };

    AccountLink::instance().showBindingReward = [](const Sso::BindAccountRsp& reply, int boxId) {
        HotFixProject::Controller::showRewards(reply.reward_list(), boxId);
    };

    StartupSteps& steps = StartupSteps::instance();
    steps.fill("SDKInit", [] {
        SDK::Coffer::Init();
        SDK::PMMgr::Init();
        SDK::Firebase::Init();
        SDK::AppLovin::Init();
    });
    steps.fill("SDK::AppLovin::InitSdk", SDK::AppLovin::InitSdk);
    steps.fill("GetFirstOrder",
               [](const StartupSteps::Report& report) { FirstPayPart::ins().GetFirstOrderState(report); });
    PushRoutes::instance().onNotice(Proto::SysNotify::ActivityNty, [](const PushRoutes::Notice& notice) {
        FirstPayPart::ins().OnServieceMeg(notice);
    });
}
