#include "economy/sdk/sdk_steps.h"

#include "core/startup/payment_link.h"
#include "core/startup/startup_steps.h"
#include "economy/sdk/app_lovin.h"
#include "economy/sdk/coffer.h"
#include "economy/sdk/invitation_link.h"
#include "economy/sdk/pm_mgr.h"

void registerSdkSteps() {
    PaymentLink::instance().InitCoffer = SDK::Coffer::InitCoffer;
    PaymentLink::instance().hasGoods = [] { return !SDK::Coffer::goodsList.empty(); };

    StartupSteps& steps = StartupSteps::instance();
    steps.fill("SDKInit", [] {
        SDK::Coffer::Init();
        SDK::PMMgr::Init();
        SDK::Firebase::Init();
        SDK::AppLovin::Init();
    });
    steps.fill("SDK::AppLovin::InitSdk", SDK::AppLovin::InitSdk);
}
