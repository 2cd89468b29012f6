#pragma once

#include "ui/look/tweens.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The turning ball of wool, over everything while the player has to wait.
class LoadingCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "LoadingCtrl";

    void Init() override;
    void Destroy() override;

  private:
    std::shared_ptr<tweenRotate> turning_;
};

}  // namespace HotFixProject::Controller
