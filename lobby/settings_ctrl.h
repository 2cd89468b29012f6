/*
 * Declares the controller of the settings panel, which owns the panel's view and takes lifecycle
 * calls and the ShowLanguages message through the overrides of its base.
 */
#pragma once

#include <memory>

#include "ui/base_panel_ctrl.h"
#include "ui/settings_panel.h"

namespace HotFixProject::Controller {

/// The settings above the lobby.
class SettingsCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "SettingsCtrl";
    enum Message { ShowLanguages = 1 };

    void Init() override;
    void OnMessage(int msgId, const engine::Data& msg) override;
    void Open() override;
    void Close() override;
    void Destroy() override;

  private:
    // Empty until a view is put in.
    std::unique_ptr<SettingsPanel> view_;
};

}  // namespace HotFixProject::Controller
