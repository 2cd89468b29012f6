#pragma once

#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// A panel that the Escape key closes too.
class ClosableCtrl : public BasePanelCtrl {
  public:
    void Open() override;
    void Close() override;
    void Destroy() override;

  protected:
    /// What the key does.
    virtual void Escape() { Close(); }
};

}  // namespace HotFixProject::Controller
