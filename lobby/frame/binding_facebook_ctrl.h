#pragma once

#include "protocol/account/sso.pb.h"
#include "ui/panels/closable_ctrl.h"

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
