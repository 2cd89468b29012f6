#pragma once

#include <memory>

#include "ui/panels/closable_ctrl.h"
#include "ui/panels/settings_panel.h"

namespace HotFixProject::Controller {

/// The settings above the lobby.
class SettingsCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "SettingsCtrl";
    enum Message { ShowLanguages = 1 };

    void Init() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    std::unique_ptr<SettingsPanel> view_;
};

}  // namespace HotFixProject::Controller
