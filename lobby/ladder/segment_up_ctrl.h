#pragma once

#include <memory>

#include "ui/look/ny_spineer.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// Celebrates the player's tier, and leads him to the reward that waits there.
class SegmentUpCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "SegmentUpCtrl";

    void Init() override;
    void Open() override;
    void Close() override;

  private:
    void celebrate();
    void Btn_Close();

    std::unique_ptr<ny_spineer> spinner_;
};

}  // namespace HotFixProject::Controller
