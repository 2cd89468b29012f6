#pragma once

#include "lobby/closable_ctrl.h"
#include "protocol/account/sso.pb.h"

namespace HotFixProject::Controller {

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
