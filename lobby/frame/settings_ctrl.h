#pragma once

#include <memory>

#include "ui/panels/closable_ctrl.h"
#include "ui/panels/settings_panel.h"

namespace HotFixProject::Controller {

/// The settings above the lobby, where the player can also keep his progress in a social account.
class SettingsCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "SettingsCtrl";
    enum Message { ShowLanguages = 1 };

    void Init() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    void bindAccountRow();
    /// The offer is there until the account is connected.
    void check_facebook();

    std::unique_ptr<SettingsPanel> view_;
};

}  // namespace HotFixProject::Controller
