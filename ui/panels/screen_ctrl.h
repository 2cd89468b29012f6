#pragma once

#include <memory>

#include "ui/panels/closable_ctrl.h"
#include "ui/panels/panel_up_menu.h"

namespace HotFixProject::Controller {

/// A screen of its own above the lobby, with the balances and the way back in its bar "UpMenu".
class ScreenCtrl : public ClosableCtrl {
  public:
    void Init() override;
    void Destroy() override;

  private:
    std::unique_ptr<BalanceBar> balances_;
};

}  // namespace HotFixProject::Controller
