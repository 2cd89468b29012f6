#pragma once

#include <functional>
#include <memory>

#include "core/content/content_ids.h"
#include "net/rpc/reply_head.h"
#include "protocol/account/sso.pb.h"

/// What the account asks of the modules above, which fill this in.
struct AccountLink {
    static AccountLink& instance() {
        static AccountLink link;
        return link;
    }

    /// A short notice, by a text's number or by a server's code.
    std::function<void(int textId)> toast = [](int) {};
    std::function<void(int code)> toastOfCode = [](int) {};
    /// The account was taken over by another device: LoginPart::LoggedOutText says so. `shown` runs when the player
    /// sees it.
    std::function<void(std::function<void()> shown)> showLoggedOut = [](const auto&) {};
    /// The player is signed out, or another one from now on: nobody hears him any more, nor he them.
    std::function<void()> leaveVoices = [] {};
    /// What the player gets for binding his account, with the reward box that it comes in.
    std::function<void(const Sso::BindAccountRsp& reply, int boxId)> showBindingReward = [](const auto&, int) {};
    /// Reads all that the player is and owns from the server, after a call without an answer that may have changed it.
    std::function<void()> readOwned = [] {};
};

/// Tells the player why a call has failed: nobody answered, or the server refused.
template <class Reply>
void toastFailure(const std::shared_ptr<Reply>& reply) {
    if (const int code = reply ? codeOf(*reply, NoHead::IsFailure) : -1; code > 0)
        AccountLink::instance().toastOfCode(code);
    else
        AccountLink::instance().toast(48_text);
}

/// The same after a call that changes what the player owns: nobody may have answered although it is done, so the true
/// state is read.
template <class Reply>
void toastFailureAndReadAgain(const std::shared_ptr<Reply>& reply) {
    toastFailure(reply);
    if (isUnknown(reply)) AccountLink::instance().readOwned();
}
