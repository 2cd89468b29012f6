/*
 * Plugs the account code into start-up, into the session and into the server's pushes.
 * registerAccountSteps only hands out functions; they run later, when a step, a push or a sign-in
 * calls for them. A step that waits for an answer reports true when it has it, and failures along
 * the way do not stop the start. The sign-in and the renamer count share signingIn and
 * onceSignedIn, so that the second one's question goes out after a sign-in that is under way.
 */
#include "account/account_steps.h"

#include <functional>
#include <utility>

#include "account/events/apps_flyer.h"
#include "account/login_part.h"
#include "account/social_login.h"
#include "account/social_part.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/resources/resource_manager.h"
#include "core/startup/startup_steps.h"
#include "core/tools/loger.h"
#include "net/socket/network_manager.h"
#include "net/socket/push_routes.h"
#include "net/socket/session_link.h"
#include "protocol/socket/sys_classify_user_friends.pb.h"
#include "protocol/socket/sys_classify_user_info_update.pb.h"

using nyFramework::ny_update;
using Report = StartupSteps::Report;

namespace {

// The most that getUserHead holds up the start, whatever becomes of the picture.
constexpr float LongestHeadSeconds = 5;
constexpr int PurchaseSound = 13_sound;

// Stays true over failed attempts and the pauses between them, until one succeeds.
bool signingIn = false;
// Room for one waiting question: a later one takes its place.
std::function<void()> onceSignedIn;

void signIn(const Report& report) {
    Loger::Debug("========== 登录 =========");
    signingIn = true;
    // A failure is not reported. The same function runs again after a pause with the same report,
    // so this step ends with a success or not at all.
    LoginPart::ins().SignInGuest([report](bool success) {
        if (!success)
            return ny_update::doLater(
                "GameInit", [report] { signIn(report); }, 1);
        // Cleared before the waiting question runs, so that whatever is asked from here on goes
        // out directly.
        signingIn = false;
        SDK::AppsFlyer::Login();
        HotFixProject::Manager::NetworkManager::Init();
        // The exchange empties the slot before the call, so a later sign-in does not ask the same
        // question again.
        if (const auto waiting = std::exchange(onceSignedIn, nullptr)) waiting();
        report(true);
    });
}

/// Starts together with the sign-in, but a question that overtook its answer would come from nobody, or from the
/// account before.
void initRenamerCount(const Report& report) {
    const auto ask = [report] { UserPart::InitRnamerInfo([report] { report(true); }); };
    // Counts on signIn having been started before: until then signingIn is false and the question
    // would go out at once.
    if (signingIn)
        onceSignedIn = ask;
    else
        ask();
}

/// Makes sure that the player's picture can be loaded, but waits for it no longer than a moment. Social accounts give
/// their pictures new addresses now and then.
void getUserHead(const Report& report) {
    Loger::Debug("====== 更新facebook头像==========");
    // Nothing here cancels this timer, so report may run once more after the picture has reported.
    ny_update::doLater(
        "GetUserHead", [report] { report(true); }, LongestHeadSeconds);
    // A fresh login brings a new token, the server takes the picture's new address with it, and
    // the user is read again. Guests have no social account and skip all this.
    const auto logInAgain = [report] {
        const Sso::LoginMethodType type = LoginPart::ins().loginType;
        SDK::SocialLogin* account = SDK::socialLoginOf(type);
        if (!account) return report(true);
        account->Login([=](bool success) {
            if (!success) return report(true);
            LoginPart::ins().UserAvatarUpdata(type, [=] { UserPart::RefreshUserInfo([=](bool) { report(true); }); });
        });
    };
    const std::string avatar = UserPart::userinfo ? UserPart::userinfo->basic_info().avatar() : "";
    // Also the way out when no user is loaded yet: there is no picture to try.
    if (avatar.empty()) return report(true);
    Manager::ResourceManager::LoadWebSprite(avatar, [=](const engine::SpritePtr& picture) {
        if (picture)
            report(true);
        else
            logInAgain();
    });
}

}  // namespace

void registerAccountSteps() {
    SessionLink::instance().SignIn = [](std::function<void(bool)> finish) {
        LoginPart::ins().SignIn(std::move(finish));
    };
    PushRoutes& routes = PushRoutes::instance();
    routes.onNotice(Proto::SysNotify::UserInfoUpdateNty, Proto::SysClassifyUserInfoUpdate::UiucAccount,
                    [](const PushRoutes::Notice& notice) {
                        Loger::Debug("signed in elsewhere: " + std::to_string(notice.classify()));
                        LoginPart::ins().LogOut();
                    });
    routes.onNotice(Proto::SysNotify::PayNty, [](const PushRoutes::Notice& notice) {
        SDK::AppsFlyer::PayEvent(*decode<Common::DeliveryMsg>(notice.content()));
        // The sound waits for the refresh to end, but plays whether or not it succeeded.
        UserPart::RefreshUserInfo([](bool) { DataManager::PlaySound(PurchaseSound); });
    });
    // A friend has followed back, or does not follow any more: the heart between the two comes and goes at once.
    routes.onNotice(Proto::SysNotify::UserFriends, [](const PushRoutes::Notice& notice) {
        const std::int64_t uid = decode<Proto::SysClassifyUserFriends::FriendUserInfo>(notice.content())->uid();
        // Players outside the list are not asked about.
        if (SocialPart::ins().findFriend(uid)) SocialPart::ins().LookUserInfo(uid, [](const auto&) {});
    });

    StartupSteps& steps = StartupSteps::instance();
    // Has to come before any social login, whose answer arrives through the listener that Init
    // adds.
    steps.fill("SDKInit", [] {
        Loger::Debug("========== 初始化SDK监听 =========");
        SDK::FaceBook.Init();
        SDK::Google.Init();
        SDK::AppsFlyer::Init();
    });
    steps.fill("SignIn", signIn);
    steps.fill("InitRenamerCount", initRenamerCount);
    steps.fill("UpdateServiceTime", [](const Report& report) {
        TimerPart::update_time([report] {
            TimerPart::GetUpdataDataTime();
            report(true);
        });
    });
    steps.fill("GetUserHead", getUserHead);
    steps.fill("SocialInfo",
               [](const Report& report) { SocialPart::ins().GetFriendsInfo([report] { report(true); }); });
    // A failed refresh lets the start go on as well.
    steps.fill("checkPay", [](const Report& report) { UserPart::RefreshUserInfo([report](bool) { report(true); }); });
}
