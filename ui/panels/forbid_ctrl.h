#pragma once

#include "engine/elements/text.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// A notice that nothing leads away from, as when the account is used on another device.
class ForbidCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "ForbidCtrl";
    enum Message { Text = 1, TextId = 2 };

    void Init() override { text_ = control<engine::Text>("Text"); }
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    engine::Ref<engine::Text> text_;
};

}  // namespace HotFixProject::Controller
