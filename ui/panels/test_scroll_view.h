#pragma once

#include <memory>

#include "ui/lists/ny_scrollview.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// Shows rows of any height, to try the list out.
class testScrollView final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "testScrollView";

    void Init() override;

  private:
    std::unique_ptr<ny_Scrollview> sView;
};

}  // namespace HotFixProject::Controller
