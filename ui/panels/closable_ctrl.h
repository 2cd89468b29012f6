#pragma once

#include "engine/base/signal.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// A panel that the Escape key closes too.
class ClosableCtrl : public BasePanelCtrl {
  public:
    void Open() override;
    void Close() override;

  protected:
    /// What the key does.
    virtual void Escape() { Close(); }

  private:
    engine::Hearing keys_;
};

}  // namespace HotFixProject::Controller
