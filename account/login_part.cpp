/*
 * Signs the device in, ties its account to a social one and starts the client anew when the
 * account changes. SignInGuest and SignIn share signIn, which compares the player's uid before and
 * after the answer; only SignIn acts on a difference. BindAccount signs in again after a success,
 * unless the server has moved the player, which leads straight to migrate. Social tokens come from
 * the last login on the phone, so that login has to be over before a token is sent.
 */
#include "account/login_part.h"

#include "account/account_link.h"
#include "account/card_changes.h"
#include "account/events/apps_flyer.h"
#include "account/social_login.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/resources/app_const.h"
#include "core/resources/audio_manager.h"
#include "core/resources/build_info.h"
#include "core/startup/app_link.h"
#include "core/tools/loger.h"
#include "engine/files/preferences.h"
#include "net/clients/sso.h"
#include "net/rpc/reply_head.h"
#include "net/server_choice.h"
#include "net/socket/cmd_to_proto.h"
#include "net/socket/network_manager.h"

using HotFixProject::Manager::NetworkManager;

namespace {

// Empty for a type without a social account, and as long as the phone has sent no token.
std::string tokenOf(Sso::LoginMethodType type) {
    const SDK::SocialLogin* account = SDK::socialLoginOf(type);
    return account ? account->token : "";
}

}  // namespace

LoginPart& LoginPart::ins() {
    static LoginPart part;
    return part;
}

Sso::TerminalInfo LoginPart::guestInfo() {
    Sso::TerminalInfo info;
    info.set_os(AppConst::deviceType());
    info.set_did(AppConst::deviceID());
    info.set_sys_local(AppConst::OS());
    info.set_app_lang(AppConst::lang());
    info.set_app_version(AppConst::APP_VERSION);
    info.set_country_code(AConst::Locale);
    info.set_net_type(Sso::NtWifi);
    info.set_mac_address(AConst::GetMacAddress());
    return info;
}

void LoginPart::SignInGuest(Finish finish) {
    loginType = Sso::LmtGuest;
    loggedOut = false;
    // A change of player is passed over here and does not start the client anew, as it does in
    // SignIn.
    signIn([finish = std::move(finish)](bool applied, bool) {
        if (finish) finish(applied);
    });
}

void LoginPart::SignIn(Finish finish) {
    signIn([finish = std::move(finish)](bool applied, bool changed) {
        // The server has moved the device to another account, and the answer that said so was lost.
        if (changed) migrate();
        // An answer that was applied, but for another player, counts as a failure: the caller must
        // not go on with what it knew of the old one. By then migrate has already begun.
        if (finish) finish(applied && !changed);
    });
}

void LoginPart::signIn(std::function<void(bool applied, bool changed)> finish) {
    Sso::SignInRequest request;
    // Stays guest even when loginType names a social account; the terminal info says which device
    // is asking.
    request.set_login_method(Sso::LmtGuest);
    *request.mutable_terminal_info() = guestInfo();
    GClientSso::SignIn(std::move(request), [=, this](const std::shared_ptr<Sso::SignInResponse>& reply) {
        // Taken before InitUser, which may put another player in its place.
        const std::int64_t before = UserPart::Uid;
        const bool applied = reply && UserPart::InitUser(reply);
        if (applied) Loger::Debug("账号类型: " + CmdToProto::nameOf<Sso::LoginMethodType>(loginType));
        // A uid of 0 means that nobody was signed in, so the first sign-in is no change: 0 to 7
        // gives false, 7 to 7 false, 7 to 9 true.
        finish(applied, before != 0 && UserPart::Uid != before);
    });
}

void LoginPart::UserAvatarUpdata(Sso::LoginMethodType type, std::function<void()> finish) {
    Sso::UserAvatarUpdateReq request;
    request.set_token(tokenOf(type));
    GClientSso::UserAvatarUpdate(std::move(request), [finish](const std::shared_ptr<Sso::UserAvatarUpdateRsp>& reply) {
        if (succeeded(reply, NoHead::IsSuccess)) UserPart::SetAvatar(reply->avatar());
        // Runs after a failure too, because the start-up step for the picture waits for it.
        if (finish) finish();
    });
}

void LoginPart::BindAccount(Sso::LoginMethodType type, Finish finish) {
    // Without a turn nothing is sent and finish does not run. The callback below keeps a copy of
    // the turn, so it lives until the answer has been dealt with.
    const OneCall::Turn turn = binding_.begin();
    if (!turn) return;
    Loger::Debug("绑定facebook");
    Sso::BindAccountReq request;
    request.set_login_method(type);
    request.set_token(tokenOf(type));
    *request.mutable_terminal_info() = guestInfo();
    const auto answered = [this, type, finish, turn,
                           heads = CardChanges::heads](const std::shared_ptr<Sso::BindAccountRsp>& reply) {
        if (!succeeded(reply, NoHead::IsSuccess)) {
            toastFailureAndReadAgain(reply);
            if (finish) finish(false);
            return;
        }
        loginType = type;
        type == Sso::LmtGoogle ? SDK::AppsFlyer::BingGoogle() : SDK::AppsFlyer::BingFacebook();
        // Leaves before the reward and before finish, since the running player is about to be
        // replaced.
        if (reply->migration() > 0) return migrate();
        // The head shows the social account's picture as soon as the new tokens are there, unless the player has
        // chosen another one meanwhile.
        SignIn([heads](bool) {
            // With heads at 3 when the request was made, a choice during the wait makes it 4, and
            // the picture he chose stays.
            if (CardChanges::heads == heads) UserPart::SetGameDoll(0);
        });
        Loger::Debug("绑定成功！");
        // Does not wait for the sign-in above, whose answer comes later.
        AccountLink::instance().showBindingReward(*reply, Boxid());
        if (finish) finish(true);
    };
    GClientSso::BindAccount(std::move(request), answered);
}

void LoginPart::migrate() {
    AppLink::instance().loading(true);
    AccountLink::instance().leaveVoices();
    engine::Preferences::removeAll();
    // The language is the player's, whatever account he plays with.
    TextManaage::SetLanguage(TextManaage::CurLan);
    ServerChoice::Init();
    Manager::AudioManager::InitSetAudio();
    // The loading screen raised at the top comes down when the start is through, after the others
    // have heard of the new login.
    AppLink::instance().GameInit(1, [] {
        PartMgr::Event(PartEvent::UPDATA_LOGIN);
        AppLink::instance().loading(false);
    });
}

void LoginPart::LogOut() {
    loggedOut = true;
    AccountLink::instance().leaveVoices();
    NetworkManager::Clear();
    // Clears the network a second time when the notice is seen, which also ends what was opened in
    // between.
    AccountLink::instance().showLoggedOut([] { NetworkManager::Clear(); });
}

int LoginPart::Boxid() {
    // A missing row gives 0, and so does a reward without an item of type "gift". If there are
    // several, the last one wins.
    const auto row = DataManager::GetConfig<Config::data_00_define>(BindingRewardRow);
    int box = 0;
    if (!row) return box;
    for (const auto& reward : DataManager::arrylist(row->Value)) {
        // The first number of an entry is the item's id. An empty entry has none, and front() must
        // not be called on it.
        const auto item = reward.empty() ? nullptr : DataManager::GetConfig<Config::data_00_All>(reward.front());
        if (item && item->Type == "gift") box = item->ID;
    }
    return box;
}
