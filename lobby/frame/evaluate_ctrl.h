#pragma once

#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// Asks the player how he likes the game. Five stars lead to its page in the store. Once he has closed it, it never
/// asks again.
class EvaluateCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "EvaluateCtrl";

    void Init() override;
    void Open() override;

  private:
    void CloseUI();
    /// Lights the stars up to this one, counted from 1; 0 for none.
    void light(int stars);
    void ClickSubmitEvent();
    void setTappable(bool tappable);

    int stars_ = 0;
};

}  // namespace HotFixProject::Controller
