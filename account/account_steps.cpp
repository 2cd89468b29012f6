#include "account/account_steps.h"

#include "account/login_part.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/frame_hub.h"
#include "core/loger.h"
#include "core/resource_manager.h"
#include "core/startup_steps.h"
#include "net/network_manager.h"
#include "net/push_routes.h"
#include "net/session_link.h"

using nyFramework::ny_update;
using Report = StartupSteps::Report;

namespace {

constexpr float LongestHeadSeconds = 5;

void signIn(const Report& report) {
    Loger::Debug("========== 登录 =========");
    LoginPart::ins().SignInGuest([report](bool success) {
        if (!success)
            return ny_update::doLater(
                "GameInit", [report] { signIn(report); }, 1);
        HotFixProject::Manager::NetworkManager::Init();
        report(true);
    });
}

/// Makes sure that the player's picture can be loaded, but waits for it no longer than a moment.
void getUserHead(const Report& report) {
    Loger::Debug("====== 更新facebook头像==========");
    ny_update::doLater(
        "GetUserHead", [report] { report(true); }, LongestHeadSeconds);
    const std::string avatar = UserPart::userinfo ? UserPart::userinfo->basic_info().avatar() : "";
    if (avatar.empty()) return report(true);
    Manager::ResourceManager::LoadWebSprite(avatar, [report](const engine::SpritePtr&) { report(true); });
}

}  // namespace

void registerAccountSteps() {
    SessionLink::instance().SignIn = [](std::function<void(bool)> finish) {
        LoginPart::ins().SignIn(std::move(finish));
    };
    PushRoutes::instance().onNotice(Proto::SysNotify::UserInfoUpdateNty, 2,
                                    [](const PushRoutes::Notice&) { LoginPart::ins().LogOut(); });

    StartupSteps& steps = StartupSteps::instance();
    steps.fill("SignIn", signIn);
    steps.fill("InitRenamerCount", [](const Report& report) { UserPart::InitRnamerInfo([report] { report(true); }); });
    steps.fill("UpdateServiceTime", [](const Report& report) {
        TimerPart::update_time([report] {
            TimerPart::GetUpdataDataTime();
            report(true);
        });
    });
    steps.fill("GetUserHead", getUserHead);
    steps.fill("checkPay", [](const Report& report) { UserPart::RefreshUserInfo([report](bool) { report(true); }); });
}
