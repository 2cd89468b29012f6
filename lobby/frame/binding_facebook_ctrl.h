#pragma once

#include <functional>

#include "protocol/account/sso.pb.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// Lets the player log in to his social account and ties the game's account to it. `finish` does not run when he gives
/// up, nor when the client starts anew as another player.
void logInAndBind(Sso::LoginMethodType type, std::function<void(bool bound)> finish);

/// Offers to tie the account to a social one, and shows what the player gets for it.
class BindingFacebookCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "BindingFacebookCtrl";

    void Init() override;

  private:
    void showRewards();
    void bindButton(const char* name, Sso::LoginMethodType type);
};

}  // namespace HotFixProject::Controller
