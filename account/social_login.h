#pragma once

#include <functional>
#include <string>

#include "protocol/account/sso.pb.h"

namespace SDK {

/// The player's account in a social network. The phone logs in to it; only its answers are known here.
class SocialLogin {
  public:
    using Finish = std::function<void(bool success)>;

    /// `idField` is the answer's field that is empty when the player gave up.
    SocialLogin(std::string key, std::string idField) : key_(std::move(key)), idField_(std::move(idField)) {}

    /// Listens to the phone from now on.
    void Init();
    /// A phone that never answers leaves it at that.
    void Login(Finish finish);

    /// Of the last answer that had one.
    std::string token;

  private:
    std::string key_, idField_, id_;
    Finish login_finish_;
};

inline SocialLogin FaceBook{"facebook", "userid"}, Google{"google", "id"};

/// None for the other ways of signing in.
SocialLogin* socialLoginOf(Sso::LoginMethodType type);

/// Whether the player is signed in by such an account.
bool isFacebook();
bool isGoogle();

}  // namespace SDK
