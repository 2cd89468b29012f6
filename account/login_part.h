#pragma once

#include <functional>

#include "core/content/content_ids.h"
#include "core/hub/part_base.h"
#include "net/rpc/one_call.h"
#include "protocol/account/sso.pb.h"

/// Signs the device in. It never asks for a name or a password: the server knows the device's account.
class LoginPart final : public PartBase {
  public:
    using Finish = std::function<void(bool)>;
    static constexpr int LoggedOutText = 1477_text;
    /// Items and counts that the player gets for binding his account.
    static constexpr int BindingRewardRow = 11005_define;

    static LoginPart& ins();

    /// What the server is told of the device.
    static Sso::TerminalInfo guestInfo();

    /// As whoever the device belongs to.
    void SignInGuest(Finish finish);
    /// Once more, for fresh tokens and balances. When the server names another player than the running one, the client
    /// starts anew, and `finish` gets false.
    void SignIn(Finish finish = {});
    /// Takes the picture of the social account.
    void UserAvatarUpdata(Sso::LoginMethodType type, std::function<void()> finish);
    /// Ties the account to the social one that was just logged in to. `finish` does not run when the server moves the
    /// player to another account: the client then starts anew.
    void BindAccount(Sso::LoginMethodType type, Finish finish);
    /// Another device has taken the account over.
    void LogOut();
    /// The reward box for binding; 0 for none.
    static int Boxid();

    Sso::LoginMethodType loginType = Sso::LmtGuest;
    /// Since then nothing leads away from the notice.
    bool loggedOut = false;

  private:
    /// `changed`: as another player than before.
    void signIn(std::function<void(bool applied, bool changed)> finish);
    static void migrate();

    OneCall binding_;
};
